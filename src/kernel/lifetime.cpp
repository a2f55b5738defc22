/*
 * Ends objects that run tasks or are weakly referred to. Marking comes first, so that weak
 * references are empty before frames are destroyed and the token is cancelled. The destructor then
 * insists that no task is left waiting.
 */
#include "kernel/lifetime.hpp"

#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>

#include "kernel/loop.hpp"
#include "kernel/task.hpp"

namespace ladle {

CancelToken Lifetime::token() const {
  if (!over_) {
    over_ = std::make_shared<detail::CancelState>();
    // A token first asked for after the tasks have gone is cancelled from the start, as
    // endLifetime's own cancel may be over.
    over_->isCancelled = isEnding_ && tasks_.isAlone();
  }
  return CancelToken(over_);
}

const std::shared_ptr<detail::Anchor>& Lifetime::anchor() const {
  if (!anchor_) anchor_ = std::make_shared<detail::Anchor>(!isEnding_);
  return anchor_;
}

Lifetime::~Lifetime() {
  if (!tasks_.isAlone()) {
    std::fputs("An object was destroyed while its tasks were waiting: its owner must end it first (see Owned<T>)\n",
               stderr);
    std::abort();
  }
  if (anchor_) anchor_->isHere = false;
}

void markEnding(Lifetime& object) {
  object.isEnding_ = true;
  if (object.anchor_) object.anchor_->isHere = false;
}

void endLifetime(Lifetime& object) {
  markEnding(object);
  if (object.isBusy()) {
    std::fputs("An object was ended from inside its own task: it has to wait for the frame's end\n", stderr);
    std::abort();
  }
  while (!object.tasks_.isAlone()) static_cast<detail::Frame&>(*object.tasks_.next()).destroy();
  // The copy keeps the state alive while cancel() runs.
  if (auto over = object.over_) over->cancel();
}

void detail::failEmptyRef(std::string_view type, bool wasSet) {
  throw std::logic_error("a Ref<" + std::string(type) + "> is used, but " +
                         (wasSet ? "what it referred to has gone" : "it was never set"));
}

// Weak references empty at once, even when a running task puts the destruction off until the
// frame's end.
void detail::endSoon(Lifetime& lifetime, void* object, void (*destroy)(void*)) {
  markEnding(lifetime);
  if (!lifetime.isBusy()) {
    endLifetime(lifetime);
    return destroy(object);
  }
  Loop::current().atFrameEnd([&lifetime, object, destroy] {
    endLifetime(lifetime);
    destroy(object);
  });
}

}  // namespace ladle
