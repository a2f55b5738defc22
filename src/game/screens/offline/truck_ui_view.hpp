#pragma once
#include "engine/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// Shows the truck that sells while the game is closed.
class TruckUIView final : public UICanvasBase<> {
  DESCRIBED(TruckUIView);
  void OnUIOpened() override;
  void Show();

  Ref<Label> levelText_, incomePerHourText_;
  OfflineEarningAccessor* truck_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  WANTS(TruckUIView, truck_, economy_);
};

}  // namespace ladle::world::inline ui
