#pragma once
#include <string>

#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/production/signs/iconed_world_ui_base.hpp"

namespace ladle::world {

/// A mood: it is there at once, for two seconds, and shakes unless it is a happy one.
class ReactionWorldUI : public IconedWorldUIBase {
 protected:
  DESCRIBED(ReactionWorldUI);
  Tween OpeningAnim() override { return CustomerScaleUpTween(); }
  Tween OpenAnim() override { return NegativeShakeTween(2); }
  Tween ClosingAnim() override { return CustomerScaleDownTween(); }
};

class PositiveIconedWorldUI final : public ReactionWorldUI {
  DESCRIBED(PositiveIconedWorldUI);
  Tween OpenAnim() override { return PositivePulseTween(2); }
};

class NeutralIconedWorldUI final : public ReactionWorldUI {
  DESCRIBED(NeutralIconedWorldUI);
};

class NegativeIconedWorldUI final : public ReactionWorldUI {
 public:
  using ReactionWorldUI::ShowIcon;
  /// With the dish that cannot be had.
  void ShowIcon(const std::string& recipeId);

 private:
  DESCRIBED(NegativeIconedWorldUI);
  Ref<zeph::AssetIcon> foodSprite_;
  RecipeContextAccessor* recipes_ = nullptr;
  WANTS(NegativeIconedWorldUI, recipes_);
};

/// How a guest, or the inspector, liked it.
class CustomerWorldUIShower final : public Component {
 public:
  void ShowSuccessful() { orderIsGetUI_->ShowIcon(); }
  void ShowNeutral() { neutralUI_->ShowIcon(); }
  void ShowFailed() { orderDeniedUI_->ShowIcon(); }

 private:
  DESCRIBED(CustomerWorldUIShower);
  Ref<NegativeIconedWorldUI> orderDeniedUI_;
  Ref<PositiveIconedWorldUI> orderIsGetUI_;
  Ref<NeutralIconedWorldUI> neutralUI_;
};

}  // namespace ladle::world
