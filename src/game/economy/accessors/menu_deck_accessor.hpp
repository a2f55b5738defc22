#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/numbers/big_num.hpp"
#include "game/data/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// The menu: the few recipes that guests can order now.
class MenuDeckAccessor final {
 public:
  INJECTED(MenuDeckAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                              IMenuDeckController& controller, RecipeContextAccessor& recipes, SignalBus& signals));

  const std::vector<std::string>& RecipesAtDeck() const;
  int RequestDifferentCategoryAmountInDeck() const;
  int CountCategories(const std::vector<std::string>& menu) const;
  /// He wants two dishes that can still be improved.
  bool CheckIfEnoughRecipeForGourmet() const;
  /// The new recipe takes the old one's place.
  void RequestDeckChange(const std::string& newIdentifier, const std::string& oldIdentifier);

  /// Calls back at once, and whenever the menu has changed.
  Subscription RegisterToDeckChange(std::function<void()> callback) {
    return Register(deckChanged_, std::move(callback), InstantCall::Yes);
  }

 private:
  const EconomicData& economicData_;
  const PersistentStateData& state_;
  IMenuDeckController& controller_;
  RecipeContextAccessor& recipes_;
  mutable std::optional<int> categories_;  // counted when first asked for after a change
  Event<> deckChanged_;
  Subscription listening_;
};

/// The more kinds of dishes there are on the menu, the more guests pay for each.
class PassiveBoostAccessor final {
 public:
  INJECTED(PassiveBoostAccessor,
           (const EconomicData& economicData, RecipeContextAccessor& recipes, const MenuDeckAccessor& menu));

  bool SynergyBoostEnabled() const;
  /// Does not ask whether it is enabled. It is 1 until there are enough recipes to choose from.
  float SynergyBoostMultiplier() const { return MultiplierFor(menu_.RequestDifferentCategoryAmountInDeck()); }
  /// What guests would pay for one of each dish, if that were the menu.
  zeph::BigNum WorthOf(const std::vector<std::string>& menu) const;

 private:
  float MultiplierFor(int kinds) const;

  const PassiveBoostEconomicData& data_;
  RecipeContextAccessor& recipes_;
  const MenuDeckAccessor& menu_;
};

}  // namespace ladle::world::inline accessors
