/*
 * Gathers running tweens and live cancel sources, and ends them all together on demand.
 */
#include "foundation/scenes/general_completer.hpp"

#include <utility>

#include "kernel/console.hpp"

namespace ladle::zeph::inline util {

void GeneralCompleter::Add(Tween tween) {
  std::erase_if(tweens_, [](const Tween& old) { return !old.isAlive(); });
  if (tween.isPlaying()) tweens_.push_back(std::move(tween));
}

void GeneralCompleter::Add(std::shared_ptr<CancelSource> source) {
  if (!source->isCancelled()) sources_.push_back(std::move(source));
}

void GeneralCompleter::CompleteAll() {
  // Both lists are emptied first, so whatever a tween's end adds here lands in fresh lists and
  // waits for the next call.
  auto tweens = std::exchange(tweens_, {});
  auto sources = std::exchange(sources_, {});
  try {
    for (Tween& tween : tweens) tween.complete();
  } catch (...) {
    console::report(std::current_exception(), "completing tweens");
  }
  for (auto& source : sources) source->cancel();
}

}  // namespace ladle::zeph::inline util
