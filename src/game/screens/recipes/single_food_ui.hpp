#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/audio/forward.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "game/screens/recipes/recipe_ui_data.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"

namespace ladle::world::inline accessors {
class BoostContextAccessor;
}

namespace ladle::world::inline ui {

class HapticPlayer;
class ProductGuide;
class TwoSidedRotateable;
class UnlockCountdown;
class UpgradeButton;

/// One row of the recipe menu: a locked or an unlocked recipe on its front, and on its back the same while it waits for
/// a slot of the deck. It shows snapshots and asks their source for every change. Its object bears the recipe's name.
class SingleFoodUI final : public Component, public zeph::IDynamicRegistryIdentityProvider {
 public:
  // For the list
  void Bind(const RecipeUIData& data);
  /// The same recipe as it is now.
  void Refresh(const RecipeUIData& data);
  /// It shows none any longer.
  void Exit();
  std::string GetIdentifier() override { return data_.RecipeIdentifier; }
  Rectangle& GetThresholdRewardFlightStartTransform() const;

  /// For tutorials: until it shows another recipe, it neither buys nor leads anywhere.
  void LockObjects(bool lockObj) { objectsLocked_ = lockObj; }

  // The deck
  void UseRecipe();
  /// Turns back.
  void CloseUseState();
  MenuFoodIcon& UseIcon() const;

  // For its buttons
  void UnlockPressed();
  void GoToProductLine(int index);
  void OnIconClicked();
  void OnLockedIconClicked();
  void OnRewardsClicked();
  void OnOrderPriceClicked();

 private:
  DESCRIBED(SingleFoodUI);
  void created() override;
  void disabled() override;
  RecipeContextViewUI& Menu() const;

  // single_food_ui.cpp
  void SetUpInformation();
  void ShowLocked();
  void NameTheDishBefore();
  void ShowUnlocked();
  void Say(const std::string& key, TextArguments values = {}, TextArguments keys = {});
  void TurnTo(float degrees);
  void ShowTurn(float degrees);

  // single_food_actions.cpp
  bool TakesTaps() const { return data_.Source && interactable_ && !objectsLocked_; }
  void UpgradeRecipe(bool isRepeated);
  void OfferGemsForUpgrade();
  void ReportUpgrade(const CurrencyValue& cost, int level);
  void ReportUnlock(const CurrencyValue& cost);
  void CelebrateUpgrade(int levelBefore);
  void SetMissingText();
  bool SayWhatComesBefore(const ProductLineAccessor& line);
  Task<> WaitForTurn(CancelToken token);

  Ref<Object> lockedState_, unlockedState_, useState_;
  Ref<Box> backgroundFrame_;
  Ref<Object> onDeckFrame_, useButton_, useDummyButton_, maxButton_;
  Ref<Label> productLabel_, comesAfter_;
  Ref<MenuFoodIcon> icon_, lockedIcon_, useIcon_;
  Ref<RecipeIngredientsUI> ingredients_;
  Ref<RecipeProgressUI> progress_;
  Ref<UnlockCountdown> timer_;
  Ref<MoneyButton> lockedStateMoneyButton_;
  Ref<UpgradeButton> upgradeButton_;
  Ref<FloatingText> floatingText_;
  Ref<TwoSidedRotateable> twoSidedRotateable_;
  Ref<zeph::ZephAudioPlayer> upgradeHappenedAudioPlayer_, thresholdSurpassedAudioPlayer_, unlockHappenedAudioPlayer_;
  Ref<zeph::ZephAudioPlayer> refusedAudioPlayer_;
  Ref<HapticPlayer> haptic_;
  Colour lockedColor_, normalColor_;
  float turnDuration_ = 0.3f;

  RecipeContextAccessor* recipes_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  const BoostContextAccessor* boosts_ = nullptr;
  ProductLineContextAccessor* lines_ = nullptr;
  ProductGuide* guide_ = nullptr;
  SignalBus* signals_ = nullptr;
  RecipeUIData data_;
  bool objectsLocked_ = false;
  bool interactable_ = true;  // not while it waits for a slot
  int note_ = 0;              // climbs while the upgrade button is held
  float turn_ = 0;
  Tween turning_;
  CancelSource using_;
  Subscriptions listening_;
  WANTS(SingleFoodUI, recipes_, economy_, boosts_, lines_, guide_, signals_);
};

}  // namespace ladle::world::inline ui
