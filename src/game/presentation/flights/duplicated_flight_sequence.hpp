#pragma once
#include <span>
#include <vector>

#include "game/presentation/flights/flight.hpp"

namespace ladle::world::inline ui {

/// So many flights like one, in two streams that run side by side: one by one, and in bursts.
class DuplicatedFlightSequence final : public Lifetime {
 public:
  DuplicatedFlightSequence(FlightController& controller, Owned<Flight> baseFlight, const EmissionSettings& data);
  /// How many of all go one by one; the others go in bursts.
  static int RestrictFlightObjectCount(const EmissionSettings& data);

  /// Once. The token lands what is in the air, and the rest never leaves. A sequence of none is complete at once.
  void Start(CancelToken token = {});
  Task<> StartAsync(CancelToken token = {});
  /// Throws what kept a flight from starting.
  Task<> GetAwaiter(CancelToken token = {});
  /// As the token would.
  void ForceComplete() { cts_.cancel(); }

  Subscription RegisterToComplete(std::function<void()> callback) { return onComplete_.add(std::move(callback)); }

 private:
  using Flights = std::span<const Owned<Flight>>;
  /// How many leave together, and the pause after them.
  struct Beat {
    int flights;
    float pause;
  };
  void Hook(Flight& flight);
  Task<> Stream(Flights flights, std::function<Beat()> next);
  Beat NextBurst();

  Ref<FlightController> controller_;
  EmissionSettings data_;
  std::vector<Owned<Flight>> flights_;  // those of the emission first
  std::size_t landed_ = 0;
  bool started_ = false;
  std::exception_ptr failure_;
  CancelSource cts_;
  Subscriptions listening_;
  Event<> onComplete_;
};

}  // namespace ladle::world::inline ui
