#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui/graphics/box.hpp"
#include "foundation/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/sequencing/skeleton_controller.hpp"

namespace ladle::world::inline ui {

/// What an UnlockButton sells.
struct UnlockOffer {
  std::string currencyIdentifier, currencyName;  // the name of its icon
  zeph::BigNum cost, budget;
  bool overrideAsNotUnlockable = false;
};

/// Makes the Button and Box beside it one that unlocks. Where gems are lacking it cannot be pressed.
class UnlockButton final : public Component {
 public:
  enum class UnlockButtonState { NeedSetup, Available, NoMoney };

  void Initialize(Box::Style available, Box::Style noMoney, std::string hcIdentifier);
  void Setup(const UnlockOffer& offer);
  /// It is hidden while it needs a set-up.
  void UpdateButtonState(UnlockButtonState state);
  Event<>& OnAvailableButtonClicked() { return available_; }
  Event<>& OnNoMoneyButtonClicked() { return noMoney_; }

 private:
  DESCRIBED(UnlockButton);
  void created() override;

  Ref<Label> costText_;
  Box::Style availableStyle_ = Box::Style::Buy, noMoneyStyle_ = Box::Style::TooDear;
  std::string hcIdentifier_ = "HC";
  UnlockButtonState buttonState_ = UnlockButtonState::Available;
  Subscription listening_;
  Event<> available_, noMoney_;
};

/// A product that something needs, and whether the player has it.
class PrerequisiteUI final : public Component {
 public:
  /// Nothing changes while it shows one.
  void Activate(const ProductAccessor& accessor);
  void Deactivate();

 private:
  DESCRIBED(PrerequisiteUI);
  Ref<zeph::AssetIcon> icon_;
  Ref<Object> tick_, cross_;
  bool activated_ = false;
};

class RecipeCurrencyRewardElement final : public Component {
 public:
  void Activate(const CurrencyValue& rewardAmount);
  void Deactivate();

 private:
  DESCRIBED(RecipeCurrencyRewardElement);
  Ref<Label> currencyAmount_;
  bool activated_ = false;
};

/// Moves while it is on.
class PurchaseLoadingUI final : public Component {
  DESCRIBED(PurchaseLoadingUI);
  void enabled() override;
  void disabled() override;

  Ref<SkeletonUIController> spineUIController_;
};

/// Calls for a claim: a gleam sweeps from one place to another again and again, and a word swells.
class ProgressBarClaimTweenHandler final : public Component {
 public:
  void AnimateHighlights();
  void ClearHighlightAnim();

 private:
  DESCRIBED(ProgressBarClaimTweenHandler);
  void Sweep(float round);

  Ref<Object> claimText_;
  Ref<CanvasGroup> highlight_;
  Ref<Rectangle> highlightStart_, highlightEnd_;  // by their anchors, so that the way grows with its parent
  float claimTextScaleAmount_ = 1.1f, claimTextScaleDuration_ = 0.4f, highlightAnimDuration_ = 1.2f;
  Ease claimTextScaleEase_ = Ease::InOutSine, highlightMoveEase_ = Ease::InOutSine, highlightFadeEase_ = Ease::OutQuad;

  Tween sweeping_, swelling_;
};

}  // namespace ladle::world::inline ui
