#include "game/screens/offline/truck_ui_view.hpp"

#include "engine/ui/graphics/label.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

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
