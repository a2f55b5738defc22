#pragma once
#include <functional>
#include <vector>

#include "game/data/values/currency_value.hpp"
#include "game/economy/forward.hpp"

namespace ladle::player {

class Player;

/// The next thing to buy on the way to something.
struct Step {
  CurrencyValue price;
  std::function<void()> buy;
  double gems = 0;  // for all of it, where they make up for coins that are missing
};

/// Something that would bring more money.
struct Wish {
  Step first;
  double cost = 0, income = 0;  // of all that it takes, and what the restaurant would earn a minute then
};

/// All that coins could do for the restaurant now.
std::vector<Wish> wishesOf(Player& player);

// All that has to be bought to have it, in this order. None while he has to wait for a level or a timer.
std::vector<Step> stepsTo(Player& player, const world::RecipeAccessor& recipe);
std::vector<Step> stepsTo(Player& player, const world::ProductAccessor& product);
double costOf(const std::vector<Step>& steps);

/// Of the upgrades from the level that it has to that one.
double costUpTo(const world::RecipeAccessor& recipe, int level);
Step upgradeOf(Player& player, const world::RecipeAccessor& recipe);
Step upgradeOf(Player& player, const world::ProductAccessor& product);

}  // namespace ladle::player
