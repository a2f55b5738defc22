#include "engine/ui/graphics/label.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/describe.hpp"
#include "kernel/text.hpp"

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

FIELDS_OF(TruckUIView, CanvasUI, levelText_, incomePerHourText_)

/// Whatever the player buys changes what the truck earns, and his balance.
void TruckUIView::OnUIOpened() {
  whileOpen_ += truck_->RegisterToDataChange([this] { Show(); });
  whileOpen_ += economy_->Get(truck_->AccumulatedIncome().Identifier()).RegisterToDataChange([this](auto&) { Show(); });
}

void TruckUIView::Show() {
  levelText_->setKey("Common/productLevel", {{"0", toText(truck_->TruckLevel() + 1)}});
  incomePerHourText_->setKey("Common/perHour", {{"0", truck_->CurrentIncomePerHour().GetReadableName()}});
}

}  // namespace ladle::world::inline ui
