/*
 * Keeps waiting launches sorted by rank and starts them from the front in a single loop.
 * AddToQueue starts that loop when none is running, and it ends when the list is empty or the
 * queue is disposed.
 */
#include "game/presentation/flights/flight_queue.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/presentation/flights/flight_mono.hpp"
#include "game/presentation/flights/flight_over_target_animator.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(FlightQueueSettings, flightTargetTypePriorityList, usePriorityList, waitForCurrentSequenceToComplete, delay)

FlightQueue::FlightQueue(FlightQueueSettings settings, zeph::IZephLogger& logger)
    : settings_(std::move(settings)), logger_(logger) {}

/// Those that are not listed share the last.
std::size_t FlightQueue::RankOf(FlightTargetType type) const {
  auto& list = settings_.flightTargetTypePriorityList;
  // In a list of three the first type ranks 0 and an unlisted one 3. Without the list all rank 0.
  return settings_.usePriorityList ? std::size_t(std::ranges::find(list, type) - list.begin()) : 0;
}

void FlightQueue::AddToQueue(FlightMonoFlightWrapper request) {
  auto yields = [&](auto& other) { return RankOf(other.request.flightTargetType) >= RankOf(request.flightTargetType); };
  // Goes before the first of equal or later rank: a new 1 among 0, 1, 2 lands second. The counter
  // is noted now, as the launcher may be gone by its turn.
  sortedFlights_.insert(std::ranges::find_if(sortedFlights_, yields), {request, request.flightMono->Announced()});
  if (!std::exchange(isRunning_, true)) StartFlightQueue().forget();
}

Task<> FlightQueue::StartFlightQueue() {
  while (!sortedFlights_.empty() && !disposeCts_.isCancelled()) {
    Waiting next = std::move(sortedFlights_.front());
    sortedFlights_.pop_front();
    if (settings_.waitForCurrentSequenceToComplete)
      co_await Start(std::move(next));
    else
      Start(std::move(next)).forget();
    // Dispose ends this wait early, and the loop's condition then stops it.
    co_await seconds(settings_.delay, disposeCts_.token()).quietly();
  }
  isRunning_ = false;
}

Task<> FlightQueue::Start(Waiting next) {
  // Refers into next, which the coroutine holds by value across the await.
  const FlightMonoFlightWrapper& request = next.request;
  try {
    if (FlightMono* launcher = request.flightMono.get()) {
      co_await launcher->StartFlightWithData(request.count, request.ends);
      co_return;
    }
  } catch (const OperationCancelled&) {  // the launcher has gone meanwhile
  } catch (const std::exception& failure) {
    logger_.E("Exception at FlightQueue.StartFlightQueue: {0}", {failure.what()});
  }
  if (next.announced) next.announced->Withdraw();
}

}  // namespace ladle::world::inline ui
