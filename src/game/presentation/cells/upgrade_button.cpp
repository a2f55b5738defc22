#include "game/presentation/cells/upgrade_button.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/ab_tests/simple_ab_test_importer.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/presentation/widgets/hold_repeater.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/world_core/economy_accessor.hpp"

namespace ladle::world::inline ui {

FIELDS(UpgradeButton, moneyButton_, repeater_, refusedAudioPlayer_)

void UpgradeButton::Inject(EconomyContextAccessor& economy, const SimpleABTestImporter& switches) {
  constexpr const char* key = SimpleABTestImporter::ENABLE_HC_STRING;
  economy_ = &economy;
  hcUpgradeEnabled_ = switches.HasABTestValue(key) && switches.GetABTestValue(key).truth();
}

void UpgradeButton::created() {
  Button& button = *Ref(object().get<Button>());
  listening_ += button.held().add([this](bool) { hold_ = Hold::None; });
  listening_ += button.clicked().add([this] { OnClicked(); });
  listening_ += repeater_->Repeated().add([this] { OnRepeated(); });
}

void UpgradeButton::Show(const CurrencyValue& price, bool isAffordable, std::optional<float> saleMultiplier) {
  isAffordable_ = isAffordable;
  Means means{isAffordable, hcUpgradeEnabled_};
  moneyButton_->SetPrice(price.Amount(), means, economy_->Get(price.Identifier()).IconAddress());
  if (saleMultiplier) moneyButton_->SetDiscountPrice(price.Amount(), -DiscountPercent(*saleMultiplier), means);
}

void UpgradeButton::LetGo() {
  repeater_->Stop();
}

void UpgradeButton::OnClicked() {
  if (repeater_->HasRepeated()) return;
  if (isAffordable_) return upgradeWanted_(false);
  hcUpgradeEnabled_ ? gemsWanted_() : Refuse();
}

void UpgradeButton::OnRepeated() {
  Hold before = std::exchange(hold_, isAffordable_ ? Hold::Buying : Hold::OutOfCoins);
  if (isAffordable_) return upgradeWanted_(before == Hold::Buying);
  if (before != Hold::OutOfCoins) Refuse();
}

void UpgradeButton::Refuse() {
  moneyButton_->ActivateCantUseText("Not Enough Money");
  refusedAudioPlayer_->Play();
}

}  // namespace ladle::world::inline ui
