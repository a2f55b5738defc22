#include "kernel/task.hpp"

#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/service_failure.hpp"

namespace ladle::detail {
namespace {

bool isLateAnswer(const std::exception_ptr& failure, const Lifetime* owner) noexcept {
  try {
    std::rethrow_exception(failure);
  } catch (const ServiceFailure& answer) {
    return answer.isOf(owner);
  } catch (...) {
    return false;
  }
}

void reportUnobserved(const std::exception_ptr& failure, const Lifetime* owner) noexcept {
  if (isLateAnswer(failure, owner)) return;
  console::report(failure, "running a task");
  if (Loop::exists()) Loop::current().failures()(failure);
}

}  // namespace

void* Frame::allocate(std::size_t size, const Lifetime& owner) {
  if (owner.isEnding()) throw OperationCancelled{};
  return ::operator new(size);
}

Frame::Frame(const Lifetime& owner) : owner_(&owner) {
  standBefore(owner.tasks_);
  enter();
}

Frame::~Frame() {
  leave();
  if (!holder_) return;
  holder_->frame_ = nullptr;
  if (awaiter_) awaiter_->cancelSoon();  // its owner ended while somebody else's task waits for it
}

void Frame::enter() {
  if (!std::exchange(isRunning_, true)) ++owner_->running_;
}
void Frame::leave() {
  if (std::exchange(isRunning_, false)) --owner_->running_;
}

void Frame::resume() {
  enter();
  handle_.resume();
}

std::coroutine_handle<> Frame::finish() noexcept {
  leave();
  if (awaiter_) return awaiter_->takeUp();
  unlink();  // the result belongs to the holder now, also when the owner ends before it is asked for
  if (!holder_) {
    if (failure_) reportUnobserved(failure_, owner_);
    destroy();
  }
  return std::noop_coroutine();
}

bool Suspension::begin(Frame& frame) {
  frame_ = &frame;
  const auto& source = token_.state_;
  if (source && source->isCancelled) {
    isCancelled_ = true;
    return false;
  }
  frame.leave();
  if (source) {
    tie_.wait = this;
    tie_.standBefore(source->waiting);
  }
  return true;
}

std::coroutine_handle<> Suspension::takeUp() {
  unlink();
  tie_.unlink();
  frame_->enter();
  return frame_->handle_;
}

/// An owner that is marked goes at the frame's end, and so may much of what his task would look at: it stays where it
/// is, and goes with him.
void Suspension::go() {
  if (frame_->owner_->isEnding()) return unlink();
  takeUp().resume();
}

void Suspension::cancelSoon() {
  isCancelled_ = true;
  tie_.unlink();
  if (Loop::exists()) Loop::current().watch(*this);
}

void Suspension::Tie::cancelled() {
  wait->isCancelled_ = true;
  wait->takeUp().resume();
}

bool Suspension::settle() {
  if (failure_) std::rethrow_exception(std::exchange(failure_, nullptr));
  if (!isCancelled_) return true;
  // A loop that only ever waits quietly would never end, so each coroutine is told once; then it is thrown out.
  if (quiet_ == Quiet::No) throw OperationCancelled{};
  if (token_.isCancelled()) {
    if (frame_->answered_.lock() == token_.state_) throw OperationCancelled{};
    frame_->answered_ = token_.state_;
  }
  return false;
}

TaskHold::TaskHold(TaskHold&& other) noexcept : frame_(std::exchange(other.frame_, nullptr)) {
  if (frame_) frame_->holder_ = this;
}

TaskHold::~TaskHold() {
  if (!frame_) return;
  frame_->holder_ = nullptr;
  Suspension* awaiter = std::exchange(frame_->awaiter_, nullptr);
  if (frame_->handle_.done()) {
    if (frame_->failure_) reportUnobserved(frame_->failure_, frame_->owner_);
    frame_->destroy();
  } else if (awaiter && awaiter->frame_->owner_ == frame_->owner_) {
    frame_->destroy();  // the awaiting task is being destroyed; what another object does for it would run on
  }
}

Frame& TaskHold::finished() {
  if (!frame_) throw OperationCancelled{};
  if (frame_->failure_) std::rethrow_exception(std::exchange(frame_->failure_, nullptr));
  return *frame_;
}

}  // namespace ladle::detail
