#include "kernel/cancel.hpp"

#include <vector>

#include "kernel/loop.hpp"

namespace ladle {
namespace {

/// The links belong to the tokens and not to the source, which may be the first to go: a local one ends with its task,
/// and that is woken by the very cancellation that it should pass on.
struct LinkedState : detail::CancelState {
  std::vector<CancelToken> parents;  // kept, since they may be linked in their turn
  Subscriptions links;
};

}  // namespace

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

CancelSource::CancelSource(std::initializer_list<CancelToken> parents) {
  auto linked = std::make_shared<LinkedState>();
  linked->parents = parents;
  for (const CancelToken& parent : parents) {
    linked->links += parent.onCancelled([state = std::weak_ptr(linked)] {
      if (auto mine = state.lock()) mine->cancel();
    });
  }
  state_ = std::move(linked);
}

void CancelSource::cancel() {
  auto keep = state_;  // a resumed waiter may destroy this source
  keep->cancel();
}

void CancelSource::cancelAfter(double seconds, TimeKind kind) {
  timer_ = Loop::current().after(seconds, [state = state_] { state->cancel(); }, kind);
}

}  // namespace ladle
