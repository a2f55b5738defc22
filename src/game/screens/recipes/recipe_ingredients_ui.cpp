/*
 * Lays out a recipe's ingredients from left to right, found ones first and missing ones after a
 * gap. Show() calls ShowGroup() once for each group and uses the end of the first to place the
 * second, the divider and the caption. Cells keep the index of their ingredient; only their
 * positions are grouped.
 */
#include "game/screens/recipes/recipe_ingredients_ui.hpp"

#include <algorithm>

#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/presentation/cells/ingredient_ui.hpp"
#include "game/screens/recipes/recipe_ui_data.hpp"

namespace ladle::world::inline ui {

FIELDS(RecipeIngredientsUI, cells_, foundText_, notFoundText_, ingredientDivider_, step_, groupGap_)

namespace {

void PutAt(Rectangle& part, float x) {
  part.setAnchoredPosition({x, part.anchoredPosition().y});
}

}  // namespace

void RecipeIngredientsUI::Show(const RecipeUIData& data) {
  for (std::size_t i = 0; i < cells_.size(); ++i) cells_[i]->SetVisible(i < data.Ingredients.size());
  // With two found and one missing, the found group ends at 228, the missing one starts at 250 and
  // ends at 364, and the divider stands at 239. With none found, the missing group starts at 0.
  float foundEnd = ShowGroup(data, true, 0), missingStart = foundEnd > 0 ? foundEnd + groupGap_ : 0;
  bool hasMissing = ShowGroup(data, false, missingStart) > missingStart;
  foundText_->object().setActive(!data.Unlocked && foundEnd > 0);
  notFoundText_->object().setActive(hasMissing);
  ingredientDivider_->object().setActive(hasMissing && foundEnd > 0);
  PutAt(*notFoundText_, missingStart);
  PutAt(*ingredientDivider_, foundEnd + groupGap_ / 2);
}

/// Answers where the group ends.
float RecipeIngredientsUI::ShowGroup(const RecipeUIData& data, bool isFound, float left) {
  for (std::size_t i = 0; i < std::min(cells_.size(), data.Ingredients.size()); ++i) {
    const IngredientUIData& ingredient = data.Ingredients[i];
    // An unlocked recipe counts all its ingredients as found, so the second pass places nothing
    // and returns its start, which means none are missing.
    if ((data.Unlocked || ingredient.IsUnlocked) != isFound) continue;
    IngredientUI& cell = *cells_[i];
    cell.SetActive(isFound);
    cell.SetIcon(data.Unlocked ? ingredient.Icon : ingredient.LockedIcon);
    Ref(cell.object().getBelow<Label>())->setText("×" + std::to_string(ingredient.Amount));
    // The position is the middle of the step: 57 for the first cell, 171 for the second.
    PutAt(need<Rectangle>(cell.object()), left + step_ / 2);
    left += step_;
  }
  return left;
}

// A recipe may have more ingredients than there are cells; an index beyond them is ignored.
void RecipeIngredientsUI::PointAt(std::size_t ingredient) {
  if (ingredient < cells_.size()) cells_[ingredient]->ActivateCantUnlockAnimation();
}

}  // namespace ladle::world::inline ui
