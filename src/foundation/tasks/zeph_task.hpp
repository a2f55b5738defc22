#pragma once
#include <type_traits>
#include <utility>

#include "kernel/completion.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline util {

namespace ZephTask {

/// Goes straight on when the condition holds already, also with a cancelled token. Otherwise asks once a frame.
template <class Predicate>
Wait<Predicate> WaitUntil(Predicate predicate, CancelToken token = {}) {
  return when(std::move(predicate), std::move(token));
}

/// Runs the work on the main thread: at once when called there, from another thread in the next update. Whoever awaits
/// its end, with or without a result, goes on on the main thread. Cancelled before, it never runs. What it throws
/// reaches a caller on the main thread; else it is logged.
template <class Work>
auto RunOnMainThread(Work work, CancelToken token = {}) {
  using Result = std::invoke_result_t<Work&>;
  Completion<Result> end;
  auto run = [end, work = std::move(work), token = std::move(token)]() mutable {
    try {
      token.throwIfCancelled();
      if constexpr (std::is_void_v<Result>)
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
