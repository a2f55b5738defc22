#pragma once
#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "foundation/audio/forward.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/agents/forward.hpp"
#include "game/data/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/service_sim/cashier_accessor.hpp"
#include "game/service_sim/orders/order.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "services/config/remote_config.hpp"

namespace ladle::world {

/// The cash desk. What was eaten is credited at once; its tip waits in the jar until the player taps the desk.
class Cashier final : public ClickableMono {
 public:
  INJECT(Cashier, (EconomyContextAccessor & economy, RecipeContextAccessor& recipes, CashierAccessor& tips,
                   IRemoteConfig* config));

  /// Empty entries are skipped.
  void CashOrder(const FoodList& boughtFoods);
  /// The tip is always that of the single price.
  void VIPCashOrder(const FoodList& boughtFoods, bool doublePriceForSoloVIP);
  zeph::BigNum TotalTip() const { return tips_->TotalTip(); }

 private:
  DESCRIBED(Cashier);
  void started() override;
  void OnObjectClicked() override;
  void Cash(const CurrencyValue& price, float times);
  void UpdateText();

  Ref<AnimatorManager> animatorManager_;
  Ref<Label> cashierText_;
  Ref<Object> tipSign_;  // holds the text; seen while there is a tip
  Ref<Object> confettiExplosion_, cashDeskTransform_;
  Ref<zeph::ZephAudioSource> tipCollectAudioSource_;

  EconomyContextAccessor* economy_ = nullptr;
  RecipeContextAccessor* recipes_ = nullptr;
  CashierAccessor* tips_ = nullptr;
  IRemoteConfig* config_ = nullptr;
  bool isTipLimited_ = false;
  Tween punch_;
};

}  // namespace ladle::world
