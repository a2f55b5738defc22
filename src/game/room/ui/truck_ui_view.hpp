#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::room {

/// Shows the truck that sells while the game is closed. Without a world it stays as its prefab says.
class TruckUIView final : public Component {
 public:
  INJECT(TruckUIView, (world::OfflineEarningAccessor * truck, world::EconomyContextAccessor* economy));

 private:
  DESCRIBED(TruckUIView);
  void enabled() override;
  void disabled() override { listening_.clear(); }
  void Show();

  Ref<Label> levelText_, incomePerHourText_;
  world::OfflineEarningAccessor* truck_ = nullptr;
  world::EconomyContextAccessor* economy_ = nullptr;
  Subscriptions listening_;
};

}  // namespace ladle::room
