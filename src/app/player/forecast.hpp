#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "game/data/values/currency_value.hpp"
#include "game/economy/forward.hpp"

namespace ladle::player {

class Player;

inline double amountOf(const CurrencyValue& value) {
  return value.Amount().ToFloat();
}

/// What a restaurant would earn, as far as one can tell from its size. Change a copy to see what a purchase brings.
struct Forecast {
  struct Dish {
    const world::RecipeAccessor* recipe;
    double price;
  };

  /// Of the player's restaurant as it is.
  explicit Forecast(const Player& player);

  /// A minute. The scarcest thing decides, but the others are felt as well.
  double income() const;
  /// With another dish on the menu, in the place of the one that is missed least.
  Forecast with(const Dish& dish) const;

  double guests = 0, tables = 0, waiters = 0, cooks = 0, eatingTime = 0;
  std::map<std::string, double> production;  // a minute
  std::vector<Dish> menu;
  std::vector<double> synergy;  // for two kinds of dishes, for three, ...
  /// Each wants some dish on the menu. To leave one unmet is as bad as to earn a good deal less.
  std::vector<std::function<bool(const Dish&)>> demands;
};

}  // namespace ladle::player
