#pragma once
#include <memory>
#include <type_traits>
#include <utility>

#include "kernel/completion.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline util {

/// Hands the end of a task on to a Completion. The loop holds it meanwhile.
template <class T>
class TaskRelay final : public Lifetime {
 public:
  static void Follow(Task<T> task, Completion<T> end, CancelToken token) {
    std::shared_ptr<TaskRelay> relay = makeOwned<TaskRelay>();
    relay->Run(std::move(task), std::move(end), std::move(token), Loop::current().keep(relay)).forget();
  }

 private:
  Task<> Run(Task<T> task, Completion<T> end, CancelToken token, Subscription keeping) {
    Subscription kept = std::move(keeping);
    std::exception_ptr failure;
    try {
      if constexpr (std::is_void_v<T>) {
        co_await std::move(task);
        token.throwIfCancelled();
        end.set();
      } else {
        T result = co_await std::move(task);
        token.throwIfCancelled();
        end.set(std::move(result));
      }
    } catch (...) {
      failure = std::current_exception();
    }
    if (failure) end.fail(failure);
  }
};

template <class Result>
struct WorkResult {
  using Type = Result;
};
template <class T>
struct WorkResult<Task<T>> {
  using Type = T;
};

namespace ZephTask {

/// Goes straight on when the condition holds already, also with a cancelled token. Otherwise asks once a frame.
template <class Predicate>
Wait<Predicate> WaitUntil(Predicate predicate, CancelToken token = {}) {
  return when(std::move(predicate), std::move(token));
}

/// Runs the work on the main thread: at once when called there, from another thread in the next update. Whoever awaits
/// its end, with or without a result, goes on on the main thread. Cancelled before, it never runs. What it throws
/// reaches a caller on the main thread; else it is logged. Work that answers with a task ends when that does.
template <class Work>
auto RunOnMainThread(Work work, CancelToken token = {}) {
  using Answer = std::invoke_result_t<Work&>;
  using Result = typename WorkResult<Answer>::Type;
  Completion<Result> end;
  auto run = [end, work = std::move(work), token = std::move(token)]() mutable {
    try {
      token.throwIfCancelled();
      if constexpr (!std::is_same_v<Answer, Result>)
        TaskRelay<Result>::Follow(work(), end, token);
      else if constexpr (std::is_void_v<Result>)
        work(), end.set();
      else
        end.set(work());
    } catch (...) {
      end.fail(std::current_exception());
      throw;
    }
  };
  Loop::isHere() ? run() : Loop::post(std::move(run));
  return end;
}

}  // namespace ZephTask

}  // namespace ladle::zeph::inline util
