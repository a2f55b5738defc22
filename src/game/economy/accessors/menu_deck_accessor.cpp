/*
 * Answers questions about the menu in the save and works out what a varied menu is worth.
 * MenuDeckAccessor reads the recipes from the state, passes requested changes to a controller and
 * hears of changes through MenuDeckChangedEvent, which drops the kept count of categories.
 * PassiveBoostAccessor uses that count, or one made for a proposed menu, to choose a multiplier.
 */
#include "game/economy/accessors/menu_deck_accessor.hpp"

#include <algorithm>
#include <string_view>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/controllers/menu_deck_controller.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

MenuDeckAccessor::MenuDeckAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                   IMenuDeckController& controller, RecipeContextAccessor& recipes, SignalBus& signals)
    : economicData_(economicData),
      state_(state),
      controller_(controller),
      recipes_(recipes),
      listening_(signals.on<MenuDeckChangedEvent>([this] {
        // Dropped before the listeners run, so that a listener who asks for the number gets a new
        // count.
        categories_.reset();
        deckChanged_();
      })) {}

const std::vector<std::string>& MenuDeckAccessor::RecipesAtDeck() const {
  return state_.recipesAtDeck;
}
int MenuDeckAccessor::RequestDifferentCategoryAmountInDeck() const {
  if (!categories_) categories_ = CountCategories(RecipesAtDeck());
  return *categories_;
}
int MenuDeckAccessor::CountCategories(const std::vector<std::string>& menu) const {
  std::vector<std::string_view> found;
  // Recipes missing from the content are passed over and add no category.
  for (auto& identifier : menu)
    if (auto* recipe = Find(economicData_.recipes, identifier))
      if (!std::ranges::count(found, recipe->recipeCategory)) found.push_back(recipe->recipeCategory);
  return int(found.size());
}
bool MenuDeckAccessor::CheckIfEnoughRecipeForGourmet() const {
  return std::ranges::count_if(RecipesAtDeck(), [this](const std::string& identifier) {
           return !recipes_.Get(identifier).ReachedMaxUpgrade();
         }) >= 2;
}
void MenuDeckAccessor::RequestDeckChange(const std::string& newIdentifier, const std::string& oldIdentifier) {
  controller_.ChangeMenuDeck(newIdentifier, oldIdentifier);
}

PassiveBoostAccessor::PassiveBoostAccessor(const EconomicData& economicData, RecipeContextAccessor& recipes,
                                           const MenuDeckAccessor& menu)
    : data_(economicData.passiveBoostData), recipes_(recipes), menu_(menu) {}

bool PassiveBoostAccessor::SynergyBoostEnabled() const {
  return data_.synergyBoostEnabled;
}
zeph::BigNum PassiveBoostAccessor::WorthOf(const std::vector<std::string>& menu) const {
  zeph::BigNum sum;
  for (auto& recipe : menu) sum += recipes_.Get(recipe).GetFinalOrderPriceWithoutBoosts().Amount();
  // Counts the categories of the given menu, not of the present one, so menus can be compared
  // before a change.
  return SynergyBoostEnabled() ? sum * double(MultiplierFor(menu_.CountCategories(menu))) : sum;
}
float PassiveBoostAccessor::MultiplierFor(int kinds) const {
  auto& multipliers = data_.synergyBoostData;
  // The test for fewer than two kinds must come before the cast below, where a negative number
  // would become a huge index. With three multipliers, two kinds take the first and four or more
  // the last; with fewer than three unlocked recipes the result is 1.
  if (kinds < 2 || multipliers.empty() || recipes_.GetUnlockedRecipeAmount() < int(multipliers.size())) return 1;
  return multipliers[std::min(std::size_t(kinds - 2), multipliers.size() - 1)];
}

}  // namespace ladle::world
