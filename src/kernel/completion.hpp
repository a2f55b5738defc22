#pragma once
#include <exception>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "kernel/task.hpp"

namespace ladle {

namespace detail {

struct CompletionState {
  Link waiting;
  std::exception_ptr failure;
  bool isSettled = false;
  bool settle(std::exception_ptr reason);
};
template <class T>
struct CompletionResult : CompletionState {
  std::optional<T> value;
};
template <>
struct CompletionResult<void> : CompletionState {};

template <class T, Quiet quiet>
class CompletionAwaiter final : public Suspension {
 public:
  CompletionAwaiter(std::shared_ptr<CompletionResult<T>> state, CancelToken token)
      : Suspension(std::move(token), quiet), state_(std::move(state)) {}
  bool await_ready() const { return state_->isSettled; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> handle) {
    if (!begin(handle.promise())) return false;
    standBefore(state_->waiting);
    return true;
  }
  Answer<T, quiet> await_resume() {
    bool cameThrough = settle();
    if constexpr (quiet == Quiet::Yes) {
      if (!cameThrough) return {};
      try {
        if (state_->failure) std::rethrow_exception(state_->failure);
      } catch (const OperationCancelled&) {
        return {};
      }
    } else if (state_->failure) {
      std::rethrow_exception(state_->failure);
    }
    if constexpr (!std::is_void_v<T>)
      return *state_->value;
    else if constexpr (quiet == Quiet::Yes)
      return true;
  }

 private:
  std::shared_ptr<CompletionResult<T>> state_;
};

template <class T, Quiet quiet>
struct [[nodiscard]] CompletionWait {
  std::shared_ptr<CompletionResult<T>> state;
  CancelToken token;
  CompletionAwaiter<T, quiet> operator co_await() && { return {std::move(state), std::move(token)}; }
  CompletionWait<T, Quiet::Yes> quietly() && { return {std::move(state), std::move(token)}; }
};

}  // namespace detail

/// An end that somebody announces and any number of tasks wait for: they go on inside the announcing call, in the
/// order they came. Copies mean the same end. Only the first announcement counts.
template <class T = void>
class Completion {
 public:
  Completion() : state_(std::make_shared<detail::CompletionResult<T>>()) {}

  template <class... Value>
  bool set(Value&&... value) {
    auto state = state_;
    if (state->isSettled) return false;
    if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<Value>(value)...);
    return state->settle(nullptr);
  }
  bool fail(std::exception_ptr failure) { return std::shared_ptr(state_)->settle(std::move(failure)); }
  /// Those who wait get OperationCancelled.
  bool cancel() { return fail(std::make_exception_ptr(OperationCancelled{})); }

  bool isDone() const { return state_->isSettled; }

  detail::CompletionAwaiter<T, detail::Quiet::No> operator co_await() const { return {state_, CancelToken()}; }
  detail::CompletionWait<T, detail::Quiet::No> endedBy(CancelToken token) const { return {state_, std::move(token)}; }
  detail::CompletionWait<T, detail::Quiet::Yes> quietly() const { return {state_, CancelToken()}; }

 private:
  std::shared_ptr<detail::CompletionResult<T>> state_;
};

/// Ends when all have ended; then the first failure among them is thrown. The owner is whoever awaits it.
Task<> whenAll(const Lifetime& owner, std::vector<Task<>> tasks);

}  // namespace ladle
