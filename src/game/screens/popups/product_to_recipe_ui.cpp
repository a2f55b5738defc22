/*
 * Lists the dishes that use one product, in a panel whose height follows the grid within limits.
 * Opening remembers the product, replaces the cells of the previous opening with one for each
 * recipe, and then measures the grid to size the panel. A cell keeps the identifiers of its recipe
 * and product, so that a press can open the menu at that recipe and report both. Presses and the
 * dismissal go out as the same kind of analytics event and differ in their content.
 */
#include <algorithm>
#include <string>
#include <vector>

#include "engine/prefab/prefab.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/scroller.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/recipe_theme_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/popup_data.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

static UIClickAnalyticsEvent Click(std::string content) {
  using namespace zeph::analytics;
  return {JoinEventName(EventCategory::Visual, EventSubCategory::ClickUI, EventName::ProductToRecipe),
          std::move(content)};
}

/// A dish in the popup below. Tutorials find it by its place there.
class ProductToRecipeGridItem final : public Component, public zeph::IDynamicRegistryIdentityProvider {
 public:
  void Setup(const RecipeAccessor& recipe, std::string productIdentifier, int visualIndex);
  void GoToRecipe();
  // The place counts from 0 in the order in which the recipes were listed. Until Setup has run, a
  // cell answers with index 0.
  std::string GetIdentifier() override { return toText(visualIndex_); }

 private:
  DESCRIBED(ProductToRecipeGridItem);
  Ref<Box> card_, window_;
  Ref<ImageView> recipeIcon_;
  Ref<Label> recipeName_;
  Ref<Object> padlock_;

  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  SignalBus* signals_ = nullptr;
  // Copies, so that a later press does not depend on the accessor that Setup was given.
  std::string recipeIdentifier_, productIdentifier_;
  int visualIndex_ = 0;
  WANTS(ProductToRecipeGridItem, canvases_, screens_, signals_);
};

FIELDS(ProductToRecipeGridItem, card_, window_, recipeIcon_, recipeName_, padlock_)
METHODS(ProductToRecipeGridItem, GoToRecipe)

void ProductToRecipeGridItem::Setup(const RecipeAccessor& recipe, std::string productIdentifier, int visualIndex) {
  recipeIdentifier_ = recipe.Identifier();
  productIdentifier_ = std::move(productIdentifier);
  visualIndex_ = visualIndex;
  recipeName_->setKey("World/" + recipe.RecipeName());
  recipeIcon_->setIcon(recipe.IconAddress());
  padlock_->setActive(!recipe.IsUnlocked());
  // Setup changes just what differs from the prefab and does not undo the look of a locked dish.
  // It therefore needs a fresh cell, which is why MakeCells builds new ones and does not reuse the
  // old.
  if (recipe.IsUnlocked()) {
    // The theme's colour is mixed with white for a paler window. A recipe without a theme keeps
    // the fill of the prefab.
    if (const RecipeTheme* theme = recipe.GetTheme()) window_->setFill(mix(theme->color, Colour{1, 1, 1, 1}, 0.3f));
    return;
  }
  card_->setStyle(Box::Style::TooDear);
  // White leaves the colours of the icon as they are; the alpha of 0.45 makes it fade.
  recipeIcon_->setTint({1, 1, 1, 0.45f});
}

void ProductToRecipeGridItem::GoToRecipe() {
  // There is no check for the lock here, so a press on a locked dish leads to the menu as well.
  canvases_->RequestCanvas(screens_->MenuUIIdentifier(), RecipeContextUIData{"ProductPopup", recipeIdentifier_});
  signals_->fire(Click(productIdentifier_ + "-" + recipeIdentifier_));
}

/// Every dish that a product goes into. It is as high as they need, up to some rows; more of them scroll.
class ProductToRecipeUI final : public UICanvasBase<ProductToRecipeUICanvasData> {
  DESCRIBED(ProductToRecipeUI);
  void OnUIOpened(const ProductToRecipeUICanvasData& data) override;
  ProductToRecipeUICanvasData Sample() override { return {products_->Get(0).Identifier()}; }
  void OnDismissed() override;
  void MakeCells(const ProductAccessor& product);

  Ref<Label> title_;
  Ref<ImageView> icon_;
  Ref<Rectangle> panel_, gridLayoutTransform_;
  std::string recipeGridItemPrefab_;
  // The least height must not exceed the most, because std::clamp is undefined otherwise.
  float heightAroundGrid_ = 0, leastGridHeight_ = 0, mostGridHeight_ = 0;

  ProductContextAccessor* products_ = nullptr;
  Prefabs* prefabs_ = nullptr;
  std::string product_;
  std::vector<Ref<Object>> items_;
  WANTS(ProductToRecipeUI, products_, prefabs_);
};

FIELDS_OF(ProductToRecipeUI, CanvasUI, title_, icon_, panel_, gridLayoutTransform_, recipeGridItemPrefab_,
          heightAroundGrid_, leastGridHeight_, mostGridHeight_)

void ProductToRecipeUI::OnUIOpened(const ProductToRecipeUICanvasData& data) {
  // Set before MakeCells, which hands it to the cells; the event at dismissal uses it too.
  product_ = data.ProductIdentifier;
  const ProductAccessor& product = products_->Get(product_);
  title_->setKey("World/" + product.ProductName());
  icon_->setIcon(product.IconAddress());
  MakeCells(product);
  // Takes the grid back to its start, as the previous opening may have left it scrolled.
  gridLayoutTransform_->setAnchoredPosition({0, 0});
  // Measured after the cells are made. With limits of 200 and 500 and 120 around the grid, a grid
  // of 340 gives a panel of 460, while one of 900 is cut to 500 and gives 620; the rest has to be
  // scrolled to.
  float gridHeight = std::clamp(gridLayoutTransform_->size().y, leastGridHeight_, mostGridHeight_);
  panel_->setSizeDelta({panel_->sizeDelta().x, gridHeight + heightAroundGrid_});
}

void ProductToRecipeUI::MakeCells(const ProductAccessor& product) {
  // Empties items_ along with destroying the old cells, so no reference to them stays behind and
  // the places below count from 0 again.
  for (const Ref<Object>& item : std::exchange(items_, {})) item->destroy();
  for (const RecipeAccessor* recipe : product.GetRecipesOfProduct()) {
    Object& item = prefabs_->make(recipeGridItemPrefab_, scene(), &gridLayoutTransform_->object(),
                                  [&](Object& made) { made.setName(recipe->Identifier()); });
    // The size before the cell is added is its place: 0 for the first, 1 for the second. Adding it
    // earlier would shift the identifiers by which tutorials find the cells.
    need<ProductToRecipeGridItem>(item).Setup(*recipe, product_, int(items_.size()));
    items_.emplace_back(&item);
  }
}

void ProductToRecipeUI::OnDismissed() {
  // The "-e" stands where a press on a dish puts the recipe's identifier, which tells a dismissal
  // from a choice.
  Signals().fire(Click(product_ + "-e"));
  RequestClose();
}

}  // namespace ladle::world::inline ui
