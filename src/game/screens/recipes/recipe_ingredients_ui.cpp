#include "game/screens/recipes/recipe_ingredients_ui.hpp"

#include <algorithm>

#include "engine/ui/label.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/unlock_popup_data.hpp"
#include "game/presentation/cells/ingredient_ui.hpp"
#include "game/screens/recipes/recipe_context_view_ui.hpp"
#include "game/screens/recipes/recipe_ui_data.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(RecipeIngredientsUI, cells_, foundText_, notFoundText_, ingredientDivider_, step_, groupGap_,
       productlinePositionKey_)

namespace {

void PutAt(Rectangle& part, float x) {
  part.setAnchoredPosition({x, part.anchoredPosition().y});
}

}  // namespace

void RecipeIngredientsUI::Inject(ProductContextAccessor& products, ProductLineContextAccessor& lines,
                                 const UnlockReadyAccessor& ready, const UnlockTimerAccessor& timers,
                                 CameraManager* camera, IUICanvasManager& canvases, const CanvasUIsAccessor& screens) {
  products_ = &products;
  lines_ = &lines;
  ready_ = &ready;
  timers_ = &timers;
  camera_ = camera;
  canvases_ = &canvases;
  screens_ = &screens;
}

void RecipeIngredientsUI::Show(const RecipeUIData& data) {
  for (std::size_t i = 0; i < cells_.size(); ++i) cells_[i]->SetVisible(i < data.Ingredients.size());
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
    if ((data.Unlocked || ingredient.IsUnlocked) != isFound) continue;
    IngredientUI& cell = *cells_[i];
    cell.SetActive(isFound);
    cell.SetIcon(data.Unlocked ? ingredient.Icon : ingredient.LockedIcon);
    Ref(cell.object().getBelow<Label>())->setText("×" + std::to_string(ingredient.Amount));
    PutAt(*Rectangle::of(cell.object()), left + step_ / 2);
    left += step_;
  }
  return left;
}

void RecipeIngredientsUI::PointAt(std::size_t ingredient) {
  if (ingredient < cells_.size()) cells_[ingredient]->ActivateCantUnlockAnimation();
}

void RecipeIngredientsUI::GoToProductLine(const std::string& product) {
  constexpr float zoom = 5, speed = 5;
  std::string line = products_->Get(product).BelongingProductLine();
  if (lines_->Get(line).IsUnlocked())
    return canvases_->RequestCanvas(screens_->ProductLineUIIdentifier(),
                                    ProductLineContextData{line, "RecipeIngredient", product});
  int index = lines_->GetProductLineIndex(line);
  // Not locked to it: without the popup nobody would let the camera go again.
  zeph::Registrator* place = zeph::Registrator::Get(replaceAll(productlinePositionKey_, "{idx}", toText(index)));
  if (camera_ && place) camera_->CameraLockActivated(place->object(), zoom, std::nullopt, speed);
  if (IsOnItsWay(line)) return Ref(object().getAbove<RecipeContextViewUI>())->RequestClose();
  canvases_->RequestCanvas(
      screens_->UnlockUIIdentifier(),
      UnlockPopupCanvasData{UnlockableType::ProductLineUnlock, line, index, lines_->Get(line).UnlockPrice()});
}

bool RecipeIngredientsUI::IsOnItsWay(const std::string& line) const {
  std::string key = UnlockableEventKeyGenerator::Generate(UnlockType::ProductLine, line);
  return ready_->HasIdentifier(key) || std::ranges::count(timers_->GetSavedTimers(), key, &EventInfo::Identifier) > 0;
}

}  // namespace ladle::world::inline ui
