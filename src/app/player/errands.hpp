#pragma once
#include <string>

#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"

namespace ladle::world::inline events {
enum class UnlockableType;
}

// The ways to what can be bought, from wherever the player is. The screen stays open. He must have the coins for an
// upgrade; what he lacks for anything else he pays in gems.
namespace ladle::player {

class Player;

void upgrade(Player& player, const world::RecipeAccessor& recipe);
void unlock(Player& player, const world::RecipeAccessor& recipe);
void putOnMenu(Player& player, const world::RecipeAccessor& recipe, int place);

void upgrade(Player& player, const world::ProductAccessor& product);
void unlock(Player& player, const world::ProductAccessor& product);

/// Whether the restaurant shows a plus for one more of that kind.
bool isOffered(Player& player, world::UnlockableType kind);
/// `what` is its name among the purchases.
void buyAtPlus(Player& player, world::UnlockableType kind, const std::string& what);

/// False while there is no way into the shop.
bool openShop(Player& player);

/// It is paid for, and its timer runs or it waits for a tap.
bool isOnItsWay(Player& player, world::UnlockType type, const std::string& identifier);

}  // namespace ladle::player
