#include "kernel/cancel.hpp"

#include "kernel/loop.hpp"

namespace ladle {
void detail::CancelState::cancel() {
  if (std::exchange(isCancelled, true)) return;
  while (!waiting.isAlone()) {
    auto& first = static_cast<Cancellable&>(*waiting.next());
    first.unlink();
    first.cancelled();
  }
  callbacks();
}

Subscription CancelToken::onCancelled(std::function<void()> callback) const {
  if (isCancelled()) callback();
  if (!state_ || state_->isCancelled) return {};
  return state_->callbacks.add(std::move(callback));
}

CancelSource::CancelSource() : state_(std::make_shared<detail::CancelState>()) {}

CancelSource::CancelSource(std::initializer_list<CancelToken> parents) : CancelSource() {
  for (const CancelToken& parent : parents) {
    parents_ += parent.onCancelled([state = std::weak_ptr(state_)] {
      if (auto mine = state.lock()) mine->cancel();
    });
  }
}

void CancelSource::cancel() {
  auto keep = state_;  // a resumed waiter may destroy this source
  keep->cancel();
}

void CancelSource::cancelAfter(double seconds, TimeKind kind) {
  timer_ = Loop::current().after(seconds, [state = state_] { state->cancel(); }, kind);
}

}  // namespace ladle
