#pragma once
#include <optional>
#include <string>

#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/presentation/flights/flight_settings.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

/// Launches one kind of flight, to targets in its own world. It only shows: what flies must be paid first. It works on
/// a closed screen too, and each launch keeps the settings and places that it began with.
class FlightMono final : public Component {
 public:
  static constexpr int mostElements = 50;  // of one launch; more are left out

  INJECT(FlightMono, (FlightController & controller, const CurrencyFlightData& data, FlightQueue& queue,
                      zeph::IZephLogger& logger, Named<std::string*, "RegistratorGlobalIdentity"> identity));

  // These tell the counter what is coming and wait for their turn. Where there is no counter they throw, and nothing
  // flies.
  void QueueFlight(int count, zeph::BigNum currencyValue);
  void QueueFlight(int count, FlightEnds ends, zeph::BigNum currencyValue);
  /// Only tells the counter.
  void EconomyViewUIUpdate(int count, zeph::BigNum currencyValue);

  /// Without the queue. It ends when all has landed; a failure is logged.
  Task<> StartFlightWithData(int count, std::optional<FlightEnds> ends = std::nullopt);
  /// At once, to the counter that its settings assign: for a screen that has one of its own.
  void FlyToAssigned(int count, zeph::BigNum currencyValue, Rectangle* start);

  /// What is changed here holds for later launches.
  FlightSettings& Settings() { return flightSettings_; }
  /// Who was last told what is coming.
  Ref<FlightOverTargetAnimator> Announced() const { return announced_; }

 private:
  DESCRIBED(FlightMono);
  FlightSettings Resolve() const;
  Task<> StartFlight(int count, FlightSettings settings, bool movesEnds);
  template <class T>
  T& Registered(const std::string& key) const;
  FlightOverTargetAnimator& AnimatorOf(std::optional<FlightTargetType> type, const std::string& key = "") const;

  FlightSettings flightSettings_;

  FlightController* flightController_ = nullptr;
  const CurrencyFlightData* currencyFlightData_ = nullptr;
  FlightQueue* flightQueue_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  std::string world_;
  Ref<FlightOverTargetAnimator> announced_;
};

}  // namespace ladle::world::inline ui
