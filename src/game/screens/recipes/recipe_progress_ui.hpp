#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/data/forward.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "game/screens/recipes/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle {
class Bar;
class CanvasParticles;
}  // namespace ladle

namespace ladle::world::inline ui {

/// How far a recipe has come: what guests pay, the way to the next threshold and its reward, and what the upgrade
/// button would make of both.
class RecipeProgressUI final : public Component {
 public:
  /// Another recipe, at once.
  void Bind(const RecipeUIData& data);
  /// The same recipe: the bar glides.
  void Refresh(const RecipeUIData& data);

  void AnimateOrderPrice();
  void AnimateRewardText();
  void CelebrateThreshold();
  Rectangle& RewardPlace() const;

 private:
  DESCRIBED(RecipeProgressUI);
  void Fill(const RecipeUIData& data, bool isInstant);
  void ShowPreview(const RecipeUIData& data);
  std::string RewardText(const RecipeUIData& data) const;
  std::string OrderPriceText(const RecipeUIData& data) const;
  std::string IconOf(const CurrencyValue& value) const;

  Ref<FillBar> progressArea_;
  Ref<Bar> bar_;
  Ref<Label> upgradeableLevelAmount_, nextThresholdText_, rewardText_, orderPriceText_;
  Ref<Object> goal_, star_, maxUpgradePointer_;  // the goal is all that is gone at the last level
  Ref<CanvasParticles> confetti_;
  std::string greenTextColor_;
  float upgradeScale_ = 1.18f;
  float goalWidth_ = 310;  // which the bar takes at the last level

  EconomyContextAccessor* economy_ = nullptr;
  int lastLevel_ = 0, lastThreshold_ = 0;
  WANTS(RecipeProgressUI, economy_);
};

}  // namespace ladle::world::inline ui
