#pragma once
#include <memory>
#include <vector>

#include "engine/scene/object.hpp"
#include "game/service_sim/forward.hpp"
#include "game/service_sim/kitchen/forward.hpp"
#include "game/service_sim/staff/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

/// Places for one person each.
class StandingPlaces {
 public:
  StandingPlaces() = default;
  explicit StandingPlaces(const std::vector<Object*>& places);

  /// The place of that number if it is free, else the first free one; none when all are taken.
  Object* Take(int preferred = -1);
  void GiveBack(const Object* place);

 private:
  struct Place {
    Ref<Object> object;
    bool isFree = true;
  };
  std::vector<Place> places_;
};

/// The staff's corner: it knows where waiters appear, wait and dance, and hands food to cooks who stand idle.
class WaiterTable final : public Component {
 public:
  INJECT(WaiterTable, (OrderManager & orders, Named<std::vector<Object*>, "WaiterPoints"> spawnPoints,
                       Named<std::vector<Object*>, "WaiterWaitingPoints"> waitingPoints,
                       Named<std::vector<Object*>, "DancePoints"> dancePoints));

  /// Each waiter has his own.
  Object& SpawnPoint(int waiterId) const { return *spawnPoints_.at(waiterId); }
  StandingPlaces& WaitingPoints() { return waitingPoints_; }
  StandingPlaces& DancePoints() { return dancePoints_; }

  void RegisterCook(Cook& cook);
  /// For a cook who asks by himself; none when there is nothing to cook.
  std::shared_ptr<Food> GetFoodToCook();
  void ProcessOrderQueue();

 private:
  DESCRIBED(WaiterTable);

  Ref<OrderManager> orders_;
  std::vector<Ref<Object>> spawnPoints_;
  StandingPlaces waitingPoints_, dancePoints_;
  std::vector<Ref<Cook>> cooks_;
};

}  // namespace ladle::world
