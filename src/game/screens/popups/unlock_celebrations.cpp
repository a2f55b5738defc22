#include <algorithm>
#include <string>
#include <vector>

#include "engine/scene/need.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/data/values/ingredient.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/service/menu_deck.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/screens/popups/recipe_celebration_system.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

// Both lie over the pantry or the menu, which wait for them. Their frame sees to it that a tap first brings them in,
// and that nothing can be pressed before that or twice.
namespace ladle::world::inline ui {

/// Celebrates the product that was unlocked last, and leads to the first dish that can be made now that it is there.
class SuccessfulProductUnlockedUI final : public UICanvasBase<> {
 public:
  void GoToMenu();

 private:
  DESCRIBED(SuccessfulProductUnlockedUI);
  void OnAwake() override;
  void OnUIOpened() override;
  void OnDismissed() override;

  Ref<Label> productName_, firstUnlockableRecipe_;
  Ref<ImageView> productIcon_, recipeIcon_;
  Ref<Object> recipeParts_;  // not there if something else is still missing for each

  ProductContextAccessor* products_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  std::string product_, recipe_;
  Subscription listening_;
  WANTS(SuccessfulProductUnlockedUI, products_, canvases_, screens_);
};

FIELDS_OF(SuccessfulProductUnlockedUI, CanvasUI, productName_, firstUnlockableRecipe_, productIcon_, recipeIcon_,
          recipeParts_)
METHODS(SuccessfulProductUnlockedUI, GoToMenu)

void SuccessfulProductUnlockedUI::OnAwake() {
  listening_ = Signals().on<ProductUnlockedEvent>(
      [this](const ProductUnlockedEvent& event) { product_ = event.ProductIdentifier; });
}

void SuccessfulProductUnlockedUI::OnUIOpened() {
  const ProductAccessor& product = product_.empty() ? products_->Get(0) : products_->Get(product_);
  productName_->setKey("World/" + product.ProductName());
  productIcon_->setIcon(product.IconAddress());

  const std::vector<RecipeAccessor*> recipes = product.GetRecipesOfProduct();
  const auto possible = std::ranges::find_if(recipes, [](const RecipeAccessor* recipe) {
    return recipe->IngredientDependenciesFulfilled() && recipe->PrerequisitesFulfilled();
  });
  recipeParts_->setActive(possible != recipes.end());
  recipe_.clear();
  if (possible == recipes.end()) return;
  recipe_ = (*possible)->Identifier();
  firstUnlockableRecipe_->setKey("World/" + (*possible)->RecipeName());
  recipeIcon_->setIcon((*possible)->IconAddress());
}

void SuccessfulProductUnlockedUI::OnDismissed() {
  Signals().fire(SuccessfulProductUnlockClosed{});
  RequestClose();
}

void SuccessfulProductUnlockedUI::GoToMenu() {
  canvases_->RequestCanvas(screens_->MenuUIIdentifier(), RecipeContextUIData{"ProductPopup", recipe_});
}

/// Celebrates a recipe, shows what it is made of, and offers it a place on the menu unless it has got one by itself.
class SuccessfulRecipeUnlockedUI final : public UICanvasBase<RecipeUnlockData> {
 public:
  void AddToDeck();

 private:
  DESCRIBED(SuccessfulRecipeUnlockedUI);
  void OnUIOpened(const RecipeUnlockData& data) override;
  RecipeUnlockData Sample() override { return {recipes_->GetSignatureRecipe()}; }
  void ShowIngredients(const std::vector<Ingredient>& ingredients);
  /// The first ones go there by themselves. A later one may have been put there before there was time to celebrate.
  bool HasPlaceOnDeck() const {
    return recipes_->GetRecipeIndex(recipe_) < int(MAX_RECIPES_AT_DECK) || recipes_->Get(recipe_).IsOnDeck();
  }

  Ref<Label> recipeName_, buttonText_;
  Ref<ImageView> icon_;
  std::vector<Ref<Object>> horizontalLayouts_;  // rows of slots, each with an icon and a label
  std::string goToMenuKey_, useInDeckKey_;

  RecipeContextAccessor* recipes_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  std::string recipe_;
  WANTS(SuccessfulRecipeUnlockedUI, recipes_, products_, canvases_, screens_);
};

FIELDS_OF(SuccessfulRecipeUnlockedUI, CanvasUI, recipeName_, buttonText_, icon_, horizontalLayouts_, goToMenuKey_,
          useInDeckKey_)
METHODS(SuccessfulRecipeUnlockedUI, AddToDeck)

void SuccessfulRecipeUnlockedUI::OnUIOpened(const RecipeUnlockData& data) {
  recipe_ = data.RecipeIdentifier;
  const RecipeAccessor& recipe = recipes_->Get(recipe_);
  recipeName_->setKey("World/C_" + recipe.RecipeName());  // more festive than on the menu
  icon_->setIcon(recipe.IconAddress());
  buttonText_->setKey(HasPlaceOnDeck() ? goToMenuKey_ : useInDeckKey_);
  ShowIngredients(recipe.IngredientProducts());
}

void SuccessfulRecipeUnlockedUI::ShowIngredients(const std::vector<Ingredient>& ingredients) {
  auto next = ingredients.begin();
  for (const Ref<Object>& row : horizontalLayouts_) {
    row->setActive(next != ingredients.end());
    for (const Owned<Object>& slot : row->children()) {
      slot->setActive(next != ingredients.end());
      if (next == ingredients.end()) continue;
      need<ImageView>(*slot, "Icon").setIcon(products_->Get(next->productIdentifier).IconAddress());
      need<Label>(*slot, "Text").setText("×" + toText(next->amount));
      ++next;
    }
  }
}

void SuccessfulRecipeUnlockedUI::AddToDeck() {
  RequestClose();
  const std::string& menu = screens_->MenuUIIdentifier();  // one that took time may be unlocked elsewhere
  if (!canvases_->IsCanvasOpen(menu)) canvases_->RequestCanvas(menu, RecipeContextUIData{"Popup", recipe_});
  if (!HasPlaceOnDeck()) Signals().fire(RecipeToDeckRequested{recipe_});
}

}  // namespace ladle::world::inline ui
