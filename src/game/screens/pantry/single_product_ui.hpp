#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "foundation/audio/forward.hpp"
#include "foundation/forward.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/presentation/flights/forward.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "game/screens/pantry/product_ui_data.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"

namespace ladle::world::inline accessors {
class BoostContextAccessor;
}

namespace ladle::world::inline ui {

class HCSpendUI;
class UnlockCountdown;
class UpgradeButton;

/// What a row has of the panel in which it stands.
struct ProductRowContext {
  Ref<HCSpendUI> hcSpendUI;
  Ref<SingleFlightManager> flights;
  int screenSequenceID = 0;
};

/// One product in the pantry, with the button that unlocks or upgrades it. The list gives it another one at any time;
/// it and its buttons are registered under the product that it shows.
class SingleProductUI final : public Component, public zeph::IDynamicRegistryIdentityProvider {
 public:
  /// A product that it shows already changes with motion, any other is there at once.
  void Setup(const ProductUIData& data, const ProductRowContext& context);
  /// It shows none any more.
  void Exit();
  std::string GetIdentifier() override { return data_.ProductIdentifier; }

  void UnlockPressed();
  void OpenProductToRecipeUI();
  /// Says what the reward is for.
  void ActivateUnlockedFloatingText();

 private:
  DESCRIBED(SingleProductUI);
  void created() override;
  void ShowLocked();
  void ShowUnlocked();
  std::string Gain(const std::string& next) const;

  void Unlock(const CurrencyValue& cost, const std::function<void()>& request);
  void Upgrade(const CurrencyValue& cost, const std::function<void()>& request);
  void UpgradeWithCoins();
  void OfferGemsForUpgrade();
  void PayMaxReward();

  Ref<Box> ground_, tile_;
  Ref<Object> lockedState_, unlockedState_, maxMoneyButton_, reward_;
  Ref<Label> lockedProductName_, productLabel_, productLevelLabel_, thresholdText_, slicePerMinText_, stockText_;
  Ref<Label> rewardText_;
  Ref<UnlockCountdown> onItsWay_;  // in place of the button while what was bought takes its time
  Ref<zeph::AssetIcon> lockedProductIcon_, productIcon_;
  Ref<FillBar> fillBar_;
  float rewardWidth_ = 146;  // by which the bar is shorter, or its last steps would lie under the reward
  Ref<MoneyButton> lockedStateMoneyButton_;
  Ref<UpgradeButton> upgradeButton_;
  Ref<FloatingText> unlockedFloatingText_;
  std::string greenTextCode_ = "3F9430", arrow_ = "=>";

  Ref<zeph::ZephAudioPlayer> upgradeHappenedAudioPlayer_, unlockHappenedAudioPlayer_, maxAudioPlayer_;
  Ref<HapticPlayer> haptic_;
  std::vector<Ref<CanvasParticles>> upgradeParticles_;
  Ref<CanvasParticles> maxParticle_;
  std::vector<Ref<Object>> pulsing_;  // at each upgrade
  float upgradeScale_ = 1.12f, upgradeDuration_ = 0.16f;

  ProductContextAccessor* products_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  const BoostContextAccessor* boosts_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  SignalBus* signals_ = nullptr;

  ProductUIData data_;
  ProductRowContext context_;
  Subscriptions listening_;
  WANTS(SingleProductUI, products_, economy_, boosts_, canvases_, screens_, signals_);
};

}  // namespace ladle::world::inline ui
