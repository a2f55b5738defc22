#pragma once
#include <list>
#include <optional>
#include <vector>

#include "foundation/forward.hpp"
#include "game/presentation/flights/flight_request.hpp"
#include "game/presentation/flights/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

/// A launch that waits for its turn.
struct FlightMonoFlightWrapper {
  Ref<FlightMono> flightMono;
  int count = 0;
  FlightTargetType flightTargetType = FlightTargetType::HCFlightTarget;  // its rank
  std::optional<FlightEnds> ends{};
};

struct FlightQueueSettings {
  std::vector<FlightTargetType> flightTargetTypePriorityList;  // the most urgent first
  bool usePriorityList = false;
  bool waitForCurrentSequenceToComplete = false;
  float delay = 0;  // seconds between two launches
  DESCRIBED(FlightQueueSettings);
};

/// Starts a world's launches one after the other, so that the display is not flooded: by rank, and among equals the
/// newest first. If one fails, or its launcher is gone, the counter is told that nothing will come.
class FlightQueue final : public Lifetime, public IDisposable {
 public:
  INJECTED(FlightQueue, (FlightQueueSettings settings, zeph::IZephLogger& logger));

  void AddToQueue(FlightMonoFlightWrapper request);
  void Dispose() override { disposeCts_.cancel(); }

 private:
  struct Waiting {
    FlightMonoFlightWrapper request;
    Ref<FlightOverTargetAnimator> announced;
  };
  std::size_t RankOf(FlightTargetType type) const;
  Task<> StartFlightQueue();
  Task<> Start(Waiting next);

  FlightQueueSettings settings_;
  zeph::IZephLogger& logger_;
  std::list<Waiting> sortedFlights_;
  bool isRunning_ = false;
  CancelSource disposeCts_;
};

}  // namespace ladle::world::inline ui
