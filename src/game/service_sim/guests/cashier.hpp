#pragma once
#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "foundation/audio/forward.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/agents/forward.hpp"
#include "game/data/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/flights/forward.hpp"
#include "game/production/signs/forward.hpp"
#include "game/service_sim/cashier_accessor.hpp"
#include "game/service_sim/orders/order.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "services/config/remote_config.hpp"

namespace ladle::world {

inline namespace accessors {
enum class VipPrice;
}

/// The cash desk. What was eaten is credited at once; its tip waits in the jar until the player taps the desk.
class Cashier final : public ClickableMono {
 public:
  /// Empty entries are skipped. What was paid rises from the payer's place, if there is one.
  void CashOrder(const FoodList& boughtFoods, const Object* payer = nullptr);
  /// The tip is always that of the single price.
  void VIPCashOrder(const FoodList& boughtFoods, bool doublePriceForSoloVIP, const Object& payer);
  zeph::BigNum TotalTip() const { return tips_->TotalTip(); }

 private:
  DESCRIBED(Cashier);
  void started() override;
  void OnObjectClicked() override;
  void Cash(const FoodList& foods, VipPrice vipPrice, float times, const Object* payer);
  void AddTip(zeph::BigNum tip);
  void UpdateText();

  Ref<AnimatorManager> animatorManager_;
  Ref<Label> cashierText_;
  Ref<Object> tipSign_;  // holds the text; seen while there is a tip
  Ref<Object> confettiExplosion_, cashDeskTransform_;
  Ref<RisingAmounts> amounts_;
  Ref<zeph::ZephAudioSource> tipCollectAudioSource_;

  EconomyContextAccessor* economy_ = nullptr;
  RecipeContextAccessor* recipes_ = nullptr;
  CashierAccessor* tips_ = nullptr;
  IRemoteConfig* config_ = nullptr;
  ui::SingleFlightManager* flights_ = nullptr;
  bool isTipLimited_ = false;
  Tween punch_;
  WANTS(Cashier, economy_, recipes_, tips_, maybe(config_), flights_);
};

}  // namespace ladle::world
