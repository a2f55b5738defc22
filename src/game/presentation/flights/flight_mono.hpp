#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/presentation/flights/flight_settings.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

class IFlightItem {
 public:
  virtual ~IFlightItem() = default;
  virtual Task<> StartFlightWithData(int count) = 0;
  virtual Task<> StartFlightWithData(int count, FlightTargetType flightTargetType) = 0;
};

/// Launches one kind of flight, to targets in its own world. It only shows: what flies must be paid first. It works on
/// a closed screen too, and each launch keeps the settings and places that it began with.
class FlightMono final : public Component, public IFlightItem {
 public:
  static constexpr int mostElements = 50;  // of one launch; more are left out

  INJECT(FlightMono, (FlightController & controller, const CurrencyFlightData& data, FlightQueue& queue,
                      zeph::IZephLogger& logger, Named<std::string*, "RegistratorGlobalIdentity"> identity));

  // These tell the counter what is coming and wait for their turn. Where there is no counter they throw, and nothing
  // flies.
  void QueueFlight(int count, zeph::BigNum currencyValue, DestroyOnComplete destroy = DestroyOnComplete::No);
  void QueueFlight(int count, FlightEnds ends, zeph::BigNum currencyValue,
                   DestroyOnComplete destroy = DestroyOnComplete::No);
  /// Only tells the counter.
  void EconomyViewUIUpdate(int count, zeph::BigNum currencyValue);
  /// With the places, looks and counter of another type; nobody is told ahead.
  void QueueFlight(int count, FlightTargetType type, DestroyOnComplete destroy = DestroyOnComplete::No);

  // Without the queue. They end when all has landed; a failure is logged.
  Task<> StartFlightWithData(int count) override;
  Task<> StartFlightWithData(int count, FlightTargetType flightTargetType) override;
  Task<> StartFlightWithData(int count, FlightEnds ends);
  /// At once, to the counter that its settings assign: for a screen that has one of its own.
  void FlyToAssigned(int count, zeph::BigNum currencyValue, Rectangle* start);
  void SetDestroyOnComplete() { destroyOnComplete_ = true; }

  /// What is changed here holds for later launches.
  FlightSettings& Settings() { return flightSettings_; }
  /// Who was last told what is coming.
  Ref<FlightOverTargetAnimator> Announced() const { return announced_; }

 private:
  using Type = std::optional<FlightTargetType>;
  DESCRIBED(FlightMono);
  Task<> Launch(int count, Type type, std::optional<FlightEnds> ends);
  FlightSettings Resolve(Type type) const;
  Task<> StartFlight(int count, FlightSettings settings, bool movesEnds);
  template <class T>
  T& Registered(const std::string& key) const;
  FlightOverTargetAnimator& AnimatorOf(Type type, const std::string& key = "") const;

  FlightSettings flightSettings_;

  FlightController* flightController_ = nullptr;
  const CurrencyFlightData* currencyFlightData_ = nullptr;
  FlightQueue* flightQueue_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  std::string world_;
  Ref<FlightOverTargetAnimator> announced_;
  int inTheAir_ = 0;  // launches
  bool destroyOnComplete_ = false;
};

}  // namespace ladle::world::inline ui
