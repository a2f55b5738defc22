#pragma once
#include <memory>
#include <vector>

#include "engine/motion/tween.hpp"
#include "kernel/cancel.hpp"

namespace ladle::zeph::inline util {

/// What a screen and its parts have set moving, to be finished in one call when the screen closes or is built anew.
class GeneralCompleter {
 public:
  /// Ignores what no longer plays.
  void Add(Tween tween);
  /// Ignores what has been cancelled.
  void Add(std::shared_ptr<CancelSource> source);

  /// Tweens jump to their end, with all that happens there; then the delays are cancelled.
  void CompleteAll();

 private:
  std::vector<Tween> tweens_;
  std::vector<std::shared_ptr<CancelSource>> sources_;
};

/// For use where the tween or source is made: `Add(moveTo(...), completer)`.
template <class Pending>
Pending Add(Pending pending, GeneralCompleter& completer) {
  completer.Add(pending);
  return pending;
}

}  // namespace ladle::zeph::inline util
