#include "game/service_sim/staff/waiter_table.hpp"

#include <algorithm>

#include "game/service_sim/kitchen/order_manager.hpp"
#include "game/service_sim/staff/cook.hpp"

namespace ladle::world {

FIELDS(WaiterTable)

StandingPlaces::StandingPlaces(const std::vector<Object*>& places) {
  for (Object* place : places) places_.push_back({place});
}

Object* StandingPlaces::Take(int preferred) {
  bool isPreferredFree = preferred >= 0 && preferred < std::ssize(places_) && places_[preferred].isFree;
  auto place = isPreferredFree ? places_.begin() + preferred : std::ranges::find(places_, true, &Place::isFree);
  if (place == places_.end()) return nullptr;
  place->isFree = false;
  return place->object.get();
}

void StandingPlaces::GiveBack(const Object* place) {
  for (Place& known : places_)
    if (known.object == place) known.isFree = true;
}

void WaiterTable::Inject(OrderManager& orders, Named<std::vector<Object*>, "WaiterPoints"> spawnPoints,
                         Named<std::vector<Object*>, "WaiterWaitingPoints"> waitingPoints,
                         Named<std::vector<Object*>, "DancePoints"> dancePoints) {
  orders_ = orders;
  spawnPoints_.assign(spawnPoints.value.begin(), spawnPoints.value.end());
  waitingPoints_ = StandingPlaces(waitingPoints.value);
  dancePoints_ = StandingPlaces(dancePoints.value);
  orders.SetNewFoodAvailableCallback([self = Ref(*this)] {
    if (self) self->ProcessOrderQueue();
  });
}

void WaiterTable::RegisterCook(Cook& cook) {
  cooks_.emplace_back(cook);
}

std::shared_ptr<Food> WaiterTable::GetFoodToCook() {
  return orders_->GetNextFoodToCook();
}

void WaiterTable::ProcessOrderQueue() {
  for (auto& cook : cooks_)
    if (cook && cook->IsAvailable() && !cook->IsFoodAssigned() && !cook->AskForNewFood()) return;
}

}  // namespace ladle::world
