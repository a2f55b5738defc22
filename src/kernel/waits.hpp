#pragma once
#include <utility>

#include "kernel/task.hpp"

/// What a task can wait for, besides other tasks and completions. Each takes a token that may end the wait: then it
/// throws OperationCancelled at once, or answers false where it was asked `quietly()`.
///
///   co_await seconds(0.5);
///   co_await nextFrameWhen([this] { return tray_.isReady(); });
///   if (!co_await endOfFrame(token).quietly()) co_return;
namespace ladle {

namespace detail {

enum class FirstLook : bool { NextFrame, Now };

template <class Condition, Quiet quiet>
class PhaseAwaiter final : public Suspension {
 public:
  PhaseAwaiter(Phase phase, Condition condition, CancelToken token, FirstLook firstLook)
      : Suspension(std::move(token), quiet), condition_(std::move(condition)), phase_(phase), firstLook_(firstLook) {}
  bool await_ready() { return firstLook_ == FirstLook::Now && condition_(); }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> handle) {
    if (!begin(handle.promise())) return false;
    Loop::current().watch(*this, phase_);
    return true;
  }
  Answer<void, quiet> await_resume() { return Answer<void, quiet>(settle()); }

  bool isDue() override {
    try {
      return condition_();
    } catch (...) {
      fail(std::current_exception());
      return true;
    }
  }

 private:
  Condition condition_;
  Phase phase_;
  FirstLook firstLook_;
};

}  // namespace detail

template <class Condition, detail::Quiet quiet = detail::Quiet::No>
struct [[nodiscard]] Wait {
  Phase phase;
  Condition condition;
  CancelToken token;
  detail::FirstLook firstLook = detail::FirstLook::NextFrame;

  detail::PhaseAwaiter<Condition, quiet> operator co_await() && {
    return {phase, std::move(condition), std::move(token), firstLook};
  }
  /// A cancellation is an answer (false) and no exception. It is given once: the next wait of the same task on the
  /// same token throws, so that no loop runs on for ever.
  Wait<Condition, detail::Quiet::Yes> quietly() && {
    return {phase, std::move(condition), std::move(token), firstLook};
  }
};

namespace detail {
struct Always {
  bool operator()() const { return true; }
};
struct TimeCome {
  double due;
  TimeKind kind;
  bool operator()() const;
};
TimeCome inSeconds(double seconds, TimeKind kind);
}  // namespace detail

inline Wait<detail::Always> nextFrame(CancelToken token = {}) {
  return {Phase::Update, {}, std::move(token)};
}
/// Before what was destroyed in this frame goes.
inline Wait<detail::Always> endOfFrame(CancelToken token = {}) {
  return {Phase::EndOfFrame, {}, std::move(token)};
}
inline Wait<detail::Always> fixedStep(CancelToken token = {}) {
  return {Phase::FixedStep, {}, std::move(token)};
}
inline Wait<detail::TimeCome> seconds(double seconds, TimeKind kind, CancelToken token = {}) {
  return {Phase::Update, detail::inSeconds(seconds, kind), std::move(token)};
}
inline Wait<detail::TimeCome> seconds(double time, CancelToken token = {}) {
  return seconds(time, TimeKind::Game, std::move(token));
}

/// Asks the condition once a frame, first in the next one: it always yields.
template <class Condition>
Wait<Condition> nextFrameWhen(Condition condition, CancelToken token = {}) {
  return {Phase::Update, std::move(condition), std::move(token)};
}
/// The same, but asks at once too, and goes straight on when the condition holds already, whatever the token says.
template <class Condition>
Wait<Condition> when(Condition condition, CancelToken token = {}) {
  return {Phase::Update, std::move(condition), std::move(token), detail::FirstLook::Now};
}

}  // namespace ladle
