#include "game/presentation/cells/reward_cells.hpp"

#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/data/universe_data.hpp"
#include "game/presentation/cells/currency_looks.hpp"
#include "game/presentation/panels/shop_info_box.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline ui {

FIELDS(CurrencyRewardVisualizer, textField_, imageField_, glow_)
FIELDS(EventWorldRewardItem, icon_, glow_, title_, descText_, infoBox_, infoButton_, dtKey_, btKey_)
METHODS(EventWorldRewardItem, OpenInfoBox)

void CurrencyRewardVisualizer::SetCurrencyValue(const CurrencyValue& value) {
  SetCurrency(value.Identifier(), value.Amount().GetReadableName());
}

void CurrencyRewardVisualizer::SetCurrency(const std::string& currencyId, std::string text) {
  if (economy_->IsCurrencyIdentifierValid(currencyId)) SetText(std::move(text));
  SetCurrencyIcon(currencyId);
}

void CurrencyRewardVisualizer::SetCurrencyIcon(const std::string& currencyId) {
  if (!economy_->IsCurrencyIdentifierValid(currencyId)) return;
  SetImage(economy_->Get(currencyId).IconAddress());
  if (glow_) glow_->setFill(CurrencyLooks::Of(currencyId).glow);
}

void CurrencyRewardVisualizer::SetImage(std::string icon) {
  imageField_->SetIcon(std::move(icon));
}

void CurrencyRewardVisualizer::SetText(std::string text) {
  if (textField_) textField_->setText(std::move(text));
}

void CurrencyRewardVisualizer::Clear() {
  SetImage("");
  SetText("");
}

void EventWorldRewardItem::SetUp(const EventWorldThresholdRewardData& rewardData) {
  const std::string& currency = rewardData.currencyValue.Identifier();
  icon_->SetIcon(economy_->Get(currency).IconAddress());
  glow_->setFill(CurrencyLooks::Of(currency).glow);
  title_->setText(std::to_string(rewardData.currencyValue.Amount().ToInt()));
  bool isExplained = currency == "DT" || currency == "BT";
  infoButton_->setActive(isExplained);
  if (isExplained) descText_->setKey(currency == "DT" ? dtKey_ : btKey_);
}

void EventWorldRewardItem::OpenInfoBox() {
  infoBox_->Open();
}

}  // namespace ladle::world::inline ui
