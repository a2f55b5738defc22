#pragma once
#include <condition_variable>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <type_traits>
#include <utility>

#include "kernel/completion.hpp"

namespace ladle {

namespace detail {
/// Runs the work on one of the few pool threads, then `done` in the next update of the loop, if there still is one.
void runInBackground(std::function<void()> work, std::function<void()> done);
}  // namespace detail

/// Runs `work` on another thread: `auto file = co_await inBackground([path] { return readFile(path); });`
/// The task goes on in an update on the main thread, with the result or the failure. If the task ends before, the work
/// still runs to its end, so it must own all that it touches.
template <class Work>
auto inBackground(Work work) {
  using Result = std::invoke_result_t<Work&>;
  struct Job {
    Work work;
    detail::CompletionResult<Result> outcome;
  };
  auto job = std::make_shared<Job>(std::move(work));
  Completion<Result> completion;
  detail::runInBackground(
      [job] {
        try {
          if constexpr (std::is_void_v<Result>)
            job->work();
          else
            job->outcome.value.emplace(job->work());
        } catch (...) {
          job->outcome.failure = std::current_exception();
        }
      },
      [job, completion]() mutable {
        if (job->outcome.failure)
          completion.fail(job->outcome.failure);
        else if constexpr (std::is_void_v<Result>)
          completion.set();
        else
          completion.set(std::move(*job->outcome.value));
      });
  return completion;
}

/// For background work that must not overlap. It is done in the order in which it was given, also when the task that
/// gave it, or this object, has ended meanwhile.
class Lane {
 public:
  template <class Work>
  auto run(Work work) {
    return inBackground([turns = turns_, number = turns_->given++, work = std::move(work)]() mutable {
      std::unique_lock lock(turns->mutex);
      turns->moved.wait(lock, [&] { return turns->done == number; });
      struct Turn {
        Turns& of;
        ~Turn() { ++of.done, of.moved.notify_all(); }
      } turn{*turns};
      return work();
    });
  }

 private:
  struct Turns {
    long given = 0;  // of the main thread
    std::mutex mutex;
    std::condition_variable moved;
    long done = 0;
  };
  std::shared_ptr<Turns> turns_ = std::make_shared<Turns>();
};

}  // namespace ladle
