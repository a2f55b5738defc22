/*
 * Lets a caller switch a cook's sign between progress, refusal and nothing, with a name tag that
 * expanding brings out.
 */
#pragma once
#include <string>

#include "engine/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/production/signs/expandable_world_ui_shower.hpp"
#include "game/production/signs/forward.hpp"

namespace ladle::world {

/// What a cook is making, or cannot make. Tapped, it tells the dish's name too.
class CookWorldUIShower final : public ExpandableWorldUIShower {
 public:
  void ShowSuccessful(float duration, const std::string& recipeId);
  void ShowFailed(const std::string& recipeId);
  // Folds the name tag away without stopping either sign; Hide stops both as well.
  void ResetName();
  void Hide();

 private:
  DESCRIBED(CookWorldUIShower);
  void OnExpand() override;
  void OnShrink(std::string_view closeType) override;
  void ChangeFoodName(const std::string& recipeId);

  // The Show methods stop one of these two signs before starting the other, so that they do not
  // overlap.
  Ref<IconedCircleProgressUIView> iconedCircleProgressUIView_;
  Ref<NegativeIconedWorldUI> orderDeniedUI_;
  Ref<Object> nameTag_;
  Ref<Label> foodText_;
  RecipeContextAccessor* recipes_ = nullptr;
  WANTS(CookWorldUIShower, recipes_);
};

}  // namespace ladle::world
