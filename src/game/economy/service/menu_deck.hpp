#pragma once
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/interfaces/controllers/menu_deck_controller.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

/// The menu has room for so many recipes.
inline constexpr std::size_t MAX_RECIPES_AT_DECK = 4;

inline namespace controllers {

class MenuDeckController final : public IMenuDeckController, public universe::IWorldDataFixer {
 public:
  INJECTED(MenuDeckController, (const EconomicData& economicData, PersistentStateData& state, SignalBus& signals,
                                zeph::IZephLogger& logger));

  void AddToMenuDeck(const std::string& newIdentifier) override;
  void ChangeMenuDeck(const std::string& newIdentifier, const std::string& oldIdentifier) override;
  /// Takes off what the content has no more.
  void FixData() override;

 private:
  const EconomicData& economicData_;
  PersistentStateData& state_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
};

}  // namespace controllers

inline namespace systems {

/// Puts the restaurant's first recipes on the menu as they are unlocked. For the others the player decides.
class MenuDeckSystem final : public IInitializable {
 public:
  INJECTED(MenuDeckSystem,
           (const PersistentStateData& state, RecipeContextAccessor& recipes, IMenuDeckController& controller));
  void Initialize() override;

 private:
  const PersistentStateData& state_;
  IMenuDeckController& controller_;
  std::vector<RecipeAccessor*> recipes_;
  Subscriptions listening_;
};

}  // namespace systems

}  // namespace ladle::world
