/*
 * Lets plain test code wait for a coroutine: a small waiter awaits the task and stores its value
 * or exception, while the loop runs frame after frame until one of them is there. The exception is
 * then thrown again in the caller.
 */
#pragma once
#include <chrono>
#include <exception>
#include <optional>
#include <stdexcept>
#include <thread>

#include "kernel/loop.hpp"
#include "kernel/task.hpp"

namespace ladle {

/// Lets frames pass until the task is done, and answers what it answers. Work on other threads gets real time for it.
template <class T>
T finish(Task<T> task) {
  struct Waiter : Lifetime {
    std::optional<T> result;
    std::exception_ptr failure;
    Task<> wait(Task<T> task) {
      try {
        result = co_await std::move(task);
      } catch (...) {
        failure = std::current_exception();
      }
    }
  };
  auto waiter = makeOwned<Waiter>();
  waiter->wait(std::move(task)).forget();
  // The bound keeps a task that never ends from hanging the test. With threads, 100,000 frames of
  // at least 100 microseconds give them ten seconds or more.
  for (int i = 0; i < 100'000 && !waiter->result && !waiter->failure; ++i) {
    Loop::current().frame();
    if (Loop::current().background() == Loop::Background::Threads)
      std::this_thread::sleep_for(std::chrono::microseconds(100));
  }
  if (waiter->failure) std::rethrow_exception(waiter->failure);
  if (!waiter->result) throw std::runtime_error("the task never ends");
  return std::move(*waiter->result);
}

inline void finish(Task<> task) {
  // A task without a value would leave nothing to store, so it is wrapped in one that answers
  // true.
  struct Waiter : Lifetime {
    Task<bool> wait(Task<> task) {
      co_await std::move(task);
      co_return true;
    }
  };
  auto waiter = makeOwned<Waiter>();
  finish(waiter->wait(std::move(task)));
}

}  // namespace ladle
