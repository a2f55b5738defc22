#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/screens/recipes/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

class IngredientUI;

/// The ingredients in a recipe's row, as many as it has cells for. Those of a locked recipe stand in two groups, found
/// and missing.
class RecipeIngredientsUI final : public Component {
 public:
  void Show(const RecipeUIData& data);
  void PointAt(std::size_t ingredient);

 private:
  DESCRIBED(RecipeIngredientsUI);
  float ShowGroup(const RecipeUIData& data, bool isFound, float left);

  std::vector<Ref<IngredientUI>> cells_;
  Ref<Rectangle> foundText_, notFoundText_, ingredientDivider_;
  float step_ = 114, groupGap_ = 22;
};

}  // namespace ladle::world::inline ui
