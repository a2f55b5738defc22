/*
 * Makes flights and sequences that are tied to this controller, and keeps a pool of elements for
 * each prefab address. A pool is made when its address is first asked for; its elements are placed
 * below flightElementParent_, and are switched on and off instead of being built anew.
 */
#include "game/presentation/flights/flight_controller.hpp"

#include <stdexcept>

#include "engine/prefab/prefabs.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/presentation/flights/duplicated_flight_sequence.hpp"

namespace ladle::world::inline ui {

FIELDS(FlightPoolSettings, defaultElement, flightElementPrefabs, initialFlightElementCount)

FlightController::FlightController(Prefabs& prefabs, Named<Rectangle&, "FlightElementParent"> parent,
                                   FlightPoolSettings settings)
    : prefabs_(prefabs), flightElementParent_(parent.value), settings_(std::move(settings)) {}

Owned<Flight> FlightController::Create() {
  return makeOwned<Flight>(*this);
}

Owned<DuplicatedFlightSequence> FlightController::CreateDuplicatedFlightSequence(Owned<Flight> baseFlight,
                                                                                 const EmissionSettings& data) {
  return makeOwned<DuplicatedFlightSequence>(*this, std::move(baseFlight), data);
}

void FlightController::FillPools() {
  AddPrefab(settings_.defaultElement);
  for (const std::string& prefab : settings_.flightElementPrefabs) AddPrefab(prefab);
}

FlightController::ElementPool& FlightController::PoolOf(const std::string& prefab) {
  // An empty name is replaced by the default address before the search, so both ways of asking for
  // the default element share one pool.
  const std::string& address = prefab.empty() ? settings_.defaultElement : prefab;
  if (auto found = elementPools_.find(address); found != elementPools_.end()) return found->second;
  // The address is captured by value because the pool keeps this function after the call, when the
  // caller's string may be gone.
  auto make = [this, address] { return Make(address); };
  auto destroy = [](FlightElement& element) { element.object().destroy(); };
  auto show = [](FlightElement& element) { element.object().setActive(true); };
  auto hide = [](FlightElement& element) { element.object().setActive(false); };
  return elementPools_.try_emplace(address, settings_.initialFlightElementCount, make, destroy, show, hide)
      .first->second;
}

Ref<FlightElement> FlightController::Make(const std::string& prefab) {
  Object& made = prefabs_.make(prefab, flightElementParent_->scene(), &flightElementParent_->object());
  if (auto* element = made.get<FlightElement>()) return element;
  // The new object is already in the scene, so it has to be destroyed before the exception leaves,
  // or it would stay there without an owner.
  made.destroy();
  throw std::invalid_argument(prefab + " has no FlightElement");
}

}  // namespace ladle::world::inline ui
