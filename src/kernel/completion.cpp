#include "kernel/completion.hpp"

namespace ladle {

bool detail::CompletionState::settle(std::exception_ptr reason) {
  if (std::exchange(isSettled, true)) return false;
  failure = std::move(reason);
  while (!waiting.isAlone()) static_cast<Suspension&>(*waiting.next()).go();
  return true;
}

Task<> whenAll(const Lifetime&, std::vector<Task<>> tasks) {
  std::exception_ptr first;
  for (auto& task : tasks) {
    try {
      co_await std::move(task);
    } catch (...) {  // thrown again below, a cancellation too
      if (!first) first = std::current_exception();
    }
  }
  if (first) std::rethrow_exception(first);
}

namespace {

Task<> announce(const Lifetime&, Task<> task, std::size_t index, Completion<std::size_t> first) {
  try {
    co_await std::move(task);
    first.set(index);
  } catch (...) {  // thrown again where the first is awaited
    first.fail(std::current_exception());
  }
}

}  // namespace

Task<std::size_t> whenAny(const Lifetime& owner, std::vector<Task<>> tasks) {
  Completion<std::size_t> first;
  for (std::size_t i = 0; i < tasks.size(); ++i) announce(owner, std::move(tasks[i]), i, first).forget();
  co_return co_await first;
}

}  // namespace ladle
