#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/camera/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/screens/recipes/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

class IngredientUI;

/// The ingredients in a recipe's row, as many as it has cells for. Those of a locked recipe stand in two groups, found
/// and missing. Each leads to where it is made.
class RecipeIngredientsUI final : public Component {
 public:
  INJECT(RecipeIngredientsUI, (ProductContextAccessor & products, ProductLineContextAccessor& lines,
                               const UnlockReadyAccessor& ready, const UnlockTimerAccessor& timers,
                               CameraManager* camera, IUICanvasManager& canvases, const CanvasUIsAccessor& screens));

  void Show(const RecipeUIData& data);
  void PointAt(std::size_t ingredient);
  /// Leaves the menu: for the product's panel, or for its line if that has yet to come.
  void GoToProductLine(const std::string& product);

 private:
  DESCRIBED(RecipeIngredientsUI);
  float ShowGroup(const RecipeUIData& data, bool isFound, float left);
  bool IsOnItsWay(const std::string& line) const;

  std::vector<Ref<IngredientUI>> cells_;
  Ref<Rectangle> foundText_, notFoundText_, ingredientDivider_;
  float step_ = 114, groupGap_ = 22;
  std::string productlinePositionKey_;  // of the registry, with {idx}

  ProductContextAccessor* products_ = nullptr;
  ProductLineContextAccessor* lines_ = nullptr;
  const UnlockReadyAccessor* ready_ = nullptr;
  const UnlockTimerAccessor* timers_ = nullptr;
  CameraManager* camera_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
};

}  // namespace ladle::world::inline ui
