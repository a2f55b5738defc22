// Steps in the lists of the menu, the pantry and the map.
#include <algorithm>

#include "engine/ui/recycling_list.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/screens/recipes/single_food_ui.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/tutorials/nodes/node_tools.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline tutorials {

// The enumerators' names are part of the lookup: FindList joins them with "Scroll", so Menu asks
// for the key MenuScroll. Renaming one here means renaming the registered key too.
enum class ScrollUI { Menu, Product, SagaMap };
ENUM(ScrollUI, Menu, Product, SagaMap)

/// None, with a warning, where there is no such list.
static RecyclingList* FindList(ScrollUI which, zeph::IZephLogger& logger) {
  const std::string key = std::string(enumName(which)) + "Scroll";
  // RegisteredObject throws for a key that nobody has, so this question comes first. A missing
  // list ends in a warning and nullptr, on which both callers do nothing.
  if (!zeph::Registrator::KeyExists(key)) {
    logger.W("No list is registered as '{0}'", {key});
    return nullptr;
  }
  auto* list = RegisteredObject(key).get<RecyclingList>();
  if (!list) logger.W("What is registered as '{0}' is no list", {key});
  return list;
}

class UIScrollTargetNode final : public TutorialFlowNode {
  DESCRIBED(UIScrollTargetNode);
  Task<> ExecuteTutorialNode(CancelToken token) override;
  Task<> EnsureRegistrator(CancelToken token);

  ScrollUI target_ = ScrollUI::Menu;
  int index_ = 0;               // -1 is the last
  float menuItemPosition_ = 0;  // where its top is to stand, as a share of the window
  bool snapToFirstAtStart_ = false, instantScroll_ = false, waitUntilScrollAnimationIsOver_ = false;
  float durationOfScrollAnimation_ = 0;
  bool ensureRegistratorExists_ = false;
  std::string registratorIdentifier_;
  float timeoutForError_ = 0;
};

FIELDS_OF(UIScrollTargetNode, TutorialFlowNode, target_, index_, menuItemPosition_, instantScroll_,
          durationOfScrollAnimation_, waitUntilScrollAnimationIsOver_, ensureRegistratorExists_, registratorIdentifier_,
          timeoutForError_, snapToFirstAtStart_)

Task<> UIScrollTargetNode::ExecuteTutorialNode(CancelToken token) {
  const Ref<RecyclingList> list = FindList(target_, *logger_);
  if (!list) co_return;
  // Negative indexes count back from the end: with 12 items, -1 becomes 11 and -2 becomes 10. The
  // count is taken once, before the waits below.
  const int item = index_ < 0 ? index_ + list->count() : index_;
  if (snapToFirstAtStart_) list->jumpTo(0, {1, 0});
  co_await nextFrame(token);
  if (instantScroll_) {
    list->jumpTo(item, {menuItemPosition_, 0});
  } else {
    list->scrollToItem(item, durationOfScrollAnimation_, {menuItemPosition_, 0});
    // Without this flag the step goes on while the list is still moving, and the time-out of the
    // registrator below then runs alongside the scroll.
    if (waitUntilScrollAnimationIsOver_) co_await nextFrameWhen([&] { return !list->isScrolling(); }, token);
  }
  if (ensureRegistratorExists_) co_await EnsureRegistrator(token);
}

Task<> UIScrollTargetNode::EnsureRegistrator(CancelToken token) {
  // A time-out is logged and not thrown, so ExecuteTutorialNode still completes and the tutorial
  // is not stopped here.
  if (co_await WaitForKey(*this, registratorIdentifier_, timeoutForError_, token)) co_return;
  logger_->E("Waiting for registrator '{0}' timed out after {1} seconds.", {registratorIdentifier_, timeoutForError_});
}

/// A recipe's row that is locked neither buys nor leads anywhere. One that is out of sight is left alone.
class LockScrolledItemNode final : public TutorialActionNode {
  DESCRIBED(LockScrolledItemNode);
  void Act() override {
    const RecyclingList* list = FindList(target_, *logger_);
    if (!list) return;
    const bool isRecipe = target_ == ScrollUI::Menu;
    // The check and the index below must come from the same accessor, or a product's name would be
    // looked up among the recipes.
    if (!(isRecipe ? recipes_->IsRecipeIdentifierValid(identifier_) : products_->IsProductIdentifierValid(identifier_)))
      return logger_->W("The list has no item '{0}' to lock", {identifier_});
    Object* row = list->row(isRecipe ? recipes_->GetRecipeIndex(identifier_) : products_->GetProductIndex(identifier_));
    // There are two quiet ways out: no row for the index, and a row that carries no SingleFoodUI.
    if (auto* food = row ? row->get<SingleFoodUI>() : nullptr) food->LockObjects(lockObjects_);
  }

  ScrollUI target_ = ScrollUI::Menu;
  std::string identifier_;
  bool lockObjects_ = false;

  RecipeContextAccessor* recipes_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  WANTS(LockScrolledItemNode, recipes_, products_);
};
FIELDS_OF(LockScrolledItemNode, TutorialFlowNode, target_, identifier_, lockObjects_)

class IsRecipeOnDeckNode final : public AnswerFrom<RecipeContextAccessor> {
  DESCRIBED(IsRecipeOnDeckNode);
  Value GetValue(std::string_view) override { return source_->Get(identifier_).IsOnDeck(); }

  std::string identifier_;
  zeph::Out result_;
};
FIELDS_OF(IsRecipeOnDeckNode, BaseNode, identifier_, result_)

/// Whether the menu would earn more with this recipe in its first place.
class ImprovesMenuNode final : public TutorialNode {
  DESCRIBED(ImprovesMenuNode);
  Value GetValue(std::string_view) override {
    std::vector<std::string> menu = deck_->RecipesAtDeck();
    // An empty menu has no front to replace, and a recipe already on the deck would be counted
    // twice; both answer false.
    if (menu.empty() || std::ranges::count(menu, identifier_)) return false;
    // The worth must be taken before the front is overwritten. If A and B are worth 30 together
    // and C and B 35, the answer for C is true; at 30 against 30 it is false, because only a
    // strict gain counts. The vector is a copy, so the deck itself stays as it is.
    const zeph::BigNum present = prices_->WorthOf(menu);
    menu.front() = identifier_;
    return prices_->WorthOf(menu) > present;
  }

  std::string identifier_;
  zeph::Out result_;
  const MenuDeckAccessor* deck_ = nullptr;
  const PassiveBoostAccessor* prices_ = nullptr;
  WANTS(ImprovesMenuNode, deck_, prices_);
};
FIELDS_OF(ImprovesMenuNode, BaseNode, identifier_, result_)

}  // namespace ladle::world::inline tutorials
