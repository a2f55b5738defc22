#pragma once
#include "engine/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::room {

/// Shows the truck that sells while the game is closed.
class TruckUIView final : public world::UICanvasBase<> {
 public:
  INJECT(TruckUIView, (world::OfflineEarningAccessor & truck, world::EconomyContextAccessor& economy));

 private:
  DESCRIBED(TruckUIView);
  void OnUIOpened() override;
  void Show();

  Ref<Label> levelText_, incomePerHourText_;
  world::OfflineEarningAccessor* truck_ = nullptr;
  world::EconomyContextAccessor* economy_ = nullptr;
};

}  // namespace ladle::room
