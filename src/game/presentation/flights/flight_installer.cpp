/*
 * Binds what the flights of a world share, taking the places and settings from the fields that the
 * scene fills in. Install only binds; the pools are filled later, in started(), through the
 * container that Install has kept.
 */
#include "engine/scene/scene_installer.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/presentation/flights/flight_controller.hpp"
#include "game/presentation/flights/flight_queue.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"

namespace ladle::world::inline installers {

/// Stands on the canvas on which things fly.
class FlightInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bindInstance(*flightElementParent_).named("FlightElementParent");
    container.bindInstance<const CurrencyFlightData>(currencyFlightData_);
    container.bindInstance(*flightManager_);
    container.bind<FlightController>().given(pools_);
    // Bound under its interfaces as well, since the queue's loop is stopped through IDisposable.
    container.bind<FlightQueue>().given(queue_).andInterfaces();
    // started() reads this pointer, so Install has to run before it.
    container_ = &container;
  }

 private:
  DESCRIBED(FlightInstaller);
  void started() override { container_->get<FlightController>().FillPools(); }

  Ref<Rectangle> flightElementParent_;
  Ref<SingleFlightManager> flightManager_;
  CurrencyFlightData currencyFlightData_;
  FlightPoolSettings pools_;
  FlightQueueSettings queue_;
  Container* container_ = nullptr;
};

FIELDS(FlightInstaller, flightElementParent_, flightManager_, currencyFlightData_, pools_, queue_)

}  // namespace ladle::world::inline installers
