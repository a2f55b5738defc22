/*
 * Divides a number of flights between a stream that sends them one by one and a stream of bursts,
 * and runs both side by side. Landings are counted in landed_, and the last one raises
 * onComplete_. Cancelling cts_ ends both streams and lands what has started; flights that never
 * left keep landed_ short, which GetAwaiter reports as a cancellation or as the stored failure.
 */
#include "game/presentation/flights/duplicated_flight_sequence.hpp"

#include <algorithm>
#include <cmath>

#include "game/presentation/flights/flight_controller.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

DuplicatedFlightSequence::DuplicatedFlightSequence(FlightController& controller, Owned<Flight> baseFlight,
                                                   const EmissionSettings& data)
    : controller_(controller), data_(data) {
  // The given flight leads and the others follow it, so the list must hold it before the loop
  // below calls front().
  if (data_.totalFlightObjectCount > 0) flights_.push_back(std::move(baseFlight));
  while (std::ssize(flights_) < data_.totalFlightObjectCount)
    flights_.emplace_back(controller.Create())->Follow(*flights_.front());
  for (auto& flight : flights_) Hook(*flight);
}

int DuplicatedFlightSequence::RestrictFlightObjectCount(const EmissionSettings& data) {
  int all = std::max(data.totalFlightObjectCount, 0);
  int emission = std::max(data.totalEmissionCount, 0), burst = std::max(data.totalBurstFlightCount, 0);
  switch (data.countRestrictType) {
    case CountRestrictType::UseOnlyBurst:
      return 0;
    case CountRestrictType::UseOnlyEmission:
      return all;
    case CountRestrictType::UseBurstAndFillWithEmission:
      return std::max(all - burst, 0);
    case CountRestrictType::UseEmissionAndFillWithBurst:
      return std::min(all, emission);
    case CountRestrictType::UseBothWithRatio:
      break;
  }
  // With 3 for emission, 5 for bursts and 10 in all, 3 / 8 * 10 is 3.75, so 4 go one by one and 6
  // in bursts. The check for 0 also avoids 0 / 0 when both counts are 0.
  return emission == 0 ? 0 : int(std::ceil(float(emission) / float(emission + burst) * float(all)));
}

void DuplicatedFlightSequence::Hook(Flight& flight) {
  listening_ += flight.RegisterToComplete([this] {
    if (++landed_ == flights_.size()) onComplete_();
  });
}

void DuplicatedFlightSequence::Start(CancelToken token) {
  if (std::exchange(started_, true)) return;
  listening_ += token.onCancelled([this] { ForceComplete(); });
  // Without flights no landing would ever raise the event.
  if (flights_.empty()) return onComplete_();
  auto emitted = std::size_t(RestrictFlightObjectCount(data_));
  Stream(Flights(flights_).first(emitted), [this] { return Beat{1, data_.inBetweenEmissionDelay}; }).forget();
  Stream(Flights(flights_).subspan(emitted), [this] { return NextBurst(); }).forget();
}

Task<> DuplicatedFlightSequence::StartAsync(CancelToken token) {
  if (started_) co_return;
  Start(token);
  co_await GetAwaiter(token);
}

Task<> DuplicatedFlightSequence::GetAwaiter(CancelToken token) {
  co_await when([this] { return landed_ == flights_.size() || cts_.isCancelled(); }, token);
  if (failure_) std::rethrow_exception(failure_);
  if (landed_ < flights_.size()) throw OperationCancelled{};
}

Task<> DuplicatedFlightSequence::Stream(Flights flights, std::function<Beat()> next) {
  try {
    while (!flights.empty() && !cts_.isCancelled()) {
      Beat beat = next();
      // At least one flight leaves with each beat, or a burst count of 0 would keep the loop
      // running forever; at most those that are left do.
      auto count = std::min(std::size_t(std::max(beat.flights, 1)), flights.size());
      for (auto& flight : flights.first(count)) flight->Start(cts_.token());
      flights = flights.subspan(count);
      co_await seconds(beat.pause, cts_.token()).quietly();
    }
  } catch (const std::exception&) {
    // The failure is stored before the cancellation, so that whoever the latter wakes finds the
    // cause. It stops the other stream, too.
    failure_ = std::current_exception();
    ForceComplete();
  }
}

DuplicatedFlightSequence::Beat DuplicatedFlightSequence::NextBurst() {
  Random& dice = controller_->Dice();
  Beat beat{data_.flightCountInBurst, data_.delayBetweenBursts};
  // For counts of 2 and 5 the bounds of the draw are 2 and 4. A second count that is not above the
  // first leaves the first as it is.
  if (data_.randomFlightCountInBurst && data_.flightCountInBurst2 > beat.flights)
    beat.flights = dice.between(beat.flights, data_.flightCountInBurst2 - 1);
  if (data_.randomDelayBetweenBursts) beat.pause = dice.between(beat.pause, data_.delayBetweenBursts2);
  return beat;
}

}  // namespace ladle::world::inline ui
