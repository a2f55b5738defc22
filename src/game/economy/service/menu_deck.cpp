/*
 * Keeps the list of recipes on the menu deck in the saved state. MenuDeckController changes the
 * list and announces additions and replacements. MenuDeckSystem decides when recipes join by
 * themselves: at the start for those already unlocked, later through the unlock callbacks.
 */
#include "game/economy/service/menu_deck.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

MenuDeckController::MenuDeckController(const EconomicData& economicData, PersistentStateData& state, SignalBus& signals,
                                       zeph::IZephLogger& logger)
    : economicData_(economicData), state_(state), signals_(signals), logger_(logger) {}

void MenuDeckController::AddToMenuDeck(const std::string& newIdentifier) {
  // Comes before the limit check, so adding a recipe that is already there stays silent even on a
  // full deck.
  if (std::ranges::count(state_.recipesAtDeck, newIdentifier)) return;
  if (state_.recipesAtDeck.size() >= MAX_RECIPES_AT_DECK)
    return logger_.W("MenuDeckController.AddToMenuDeck: Trying to add to recipes at deck but deck hit the limit");
  state_.recipesAtDeck.push_back(newIdentifier);
  // Fired after the list has changed, so listeners read the new deck.
  signals_.fire(MenuDeckChangedEvent());
  logger_.I("MenuDeckController: Added " + newIdentifier + " to Deck.");
}

// The new recipe takes over the place of the old one, so the order and size of the deck stay the
// same and no limit check is needed.
void MenuDeckController::ChangeMenuDeck(const std::string& newIdentifier, const std::string& oldIdentifier) {
  auto& deck = state_.recipesAtDeck;
  auto place = std::find(deck.begin(), deck.end(), oldIdentifier);
  if (place == deck.end())
    return logger_.W("MenuDeckController.ChangeMenuDeck: Trying to replace a recipe that is not on the Deck.");
  *place = newIdentifier;
  signals_.fire(MenuDeckChangedEvent());
  logger_.I("MenuDeckController: Changed " + oldIdentifier + " to " + newIdentifier + " at Deck.");
}

// Drops recipes that the economic data does not know, without firing an event. It belongs before
// MenuDeckSystem::Initialize, where leftover entries would count towards the deck's size.
void MenuDeckController::FixData() {
  std::erase_if(state_.recipesAtDeck,
                [this](const std::string& recipe) { return !Find(economicData_.recipes, recipe); });
}

MenuDeckSystem::MenuDeckSystem(const PersistentStateData& state, RecipeContextAccessor& recipes,
                               IMenuDeckController& controller)
    : state_(state), controller_(controller) {
  auto& all = recipes.GetAllRecipeIdentifiers();
  // Takes no more recipes than the deck can hold, in the order of the identifiers. The pointers
  // lead to accessors owned elsewhere, which must stay in place while this system lives.
  for (std::size_t i = 0; i < std::min(all.size(), MAX_RECIPES_AT_DECK); ++i) recipes_.push_back(&recipes.Get(all[i]));
}

void MenuDeckSystem::Initialize() {
  std::vector<std::string> unlocked;
  // Sorts the recipes first: locked ones wait for their unlock callback, and unlocked ones are
  // collected so that their full number is known below.
  for (RecipeAccessor* recipe : recipes_) {
    if (recipe->IsUnlocked())
      unlocked.push_back(recipe->Identifier());
    else
      listening_ += recipe->RegisterToUnlockHappened(
          [this](const std::string& identifier) { controller_.AddToMenuDeck(identifier); });
  }
  // A reference, so the size is read afresh after each addition.
  auto& deck = state_.recipesAtDeck;
  // Fills up only a deck that is shorter than the list of unlocked recipes. With three unlocked
  // and one of them on the deck, the other two are added; a deck that already holds three is left
  // as it is.
  for (auto& recipe : unlocked)
    if (deck.size() < unlocked.size() && !std::ranges::count(deck, recipe)) controller_.AddToMenuDeck(recipe);
}

}  // namespace ladle::world
