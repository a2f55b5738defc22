#pragma once
#include <optional>

#include "engine/scene/component.hpp"
#include "foundation/audio/forward.hpp"
#include "game/data/forward.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::inline ab_tests {
class SimpleABTestImporter;
}

namespace ladle::world::inline ui {

class HoldRepeater;

/// Shows the price of an upgrade, and tells its row what a finger on it wants. One that stays buys again and again,
/// also as new coins come in; only a tap asks for gems.
class UpgradeButton final : public Component {
 public:
  INJECT(UpgradeButton, (EconomyContextAccessor & economy, const SimpleABTestImporter& switches));

  /// During a sale the price is the lowered one, and the multiplier what it was lowered by.
  void Show(const CurrencyValue& price, bool isAffordable, std::optional<float> saleMultiplier);
  /// Until the next finger.
  void LetGo();

  /// To be paid with coins. It tells whether the same finger has bought just before.
  Event<bool>& UpgradeWanted() { return upgradeWanted_; }
  /// The coins are too few, and gems may make up for them.
  Event<>& GemsWanted() { return gemsWanted_; }

 private:
  DESCRIBED(UpgradeButton);
  enum class Hold { None, Buying, OutOfCoins };
  void created() override;
  void OnClicked();
  void OnRepeated();
  void Refuse();

  Ref<MoneyButton> moneyButton_;
  Ref<HoldRepeater> repeater_;
  Ref<zeph::ZephAudioPlayer> refusedAudioPlayer_;

  EconomyContextAccessor* economy_ = nullptr;
  bool hcUpgradeEnabled_ = false, isAffordable_ = false;
  Hold hold_ = Hold::None;
  Subscriptions listening_;
  Event<bool> upgradeWanted_;
  Event<> gemsWanted_;
};

}  // namespace ladle::world::inline ui
