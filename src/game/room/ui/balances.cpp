#include "game/room/ui/balances.hpp"

#include "engine/ui/gauge.hpp"
#include "engine/ui/label.hpp"
#include "game/world_core/level_accessor.hpp"

namespace ladle::room {

FIELDS(CurrencyCounterView, currency_, amount_)
FIELDS(LevelCounterView, progress_, experience_, number_)

void CurrencyCounterView::Inject(world::EconomyContextAccessor* economy,
                                 world::CurrencyDefinitionAccessor* definitions) {
  economy_ = economy;
  definitions_ = definitions;
}

void CurrencyCounterView::created() {
  if (!economy_) return;
  auto& balance = economy_->Get(definitions_->GetDefinedCurrency(currency_));
  listening_ = balance.RegisterToDataChange(
      [this](const world::CurrencyChangedEvent& event) { amount_->setText(event.CurrentAmount.GetReadableName()); });
}

void LevelCounterView::Inject(world::LevelAccessor* level) {
  level_ = level;
}

void LevelCounterView::created() {
  if (!level_) return;
  listening_ = level_->RegisterToDataChange([this] { Show(); });
  Show();
}

void LevelCounterView::Show() {
  number_->setText(std::to_string(level_->Level()));
  experience_->setText(std::to_string(level_->ExperienceInLevel()) + "/" + std::to_string(level_->ExperienceOfLevel()));
  progress_->glideTo(level_->ProgressInLevel(), 0.4);
}

}  // namespace ladle::room
