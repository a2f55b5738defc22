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

}  // namespace ladle
