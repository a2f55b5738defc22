// He serves the dishes that earn most together.
#include <algorithm>

#include "app/player/errands.hpp"
#include "app/player/forecast.hpp"
#include "app/player/player.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"

namespace ladle::player {
namespace {

using namespace world;

class Menu final : public Habit {
  bool act(Player& player) override {
    const Forecast present(player);
    for (const RecipeAccessor* recipe : player.get<RecipeContextAccessor>().GetAllUnlockedRecipes()) {
      if (recipe->IsOnDeck()) continue;
      const Forecast other = present.with({recipe, amountOf(recipe->GetCurrentFinalOrderPrice())});
      if (other.income() <= present.income() * 1.01) continue;
      putOnMenu(player, *recipe,
                int(std::ranges::find(other.menu, recipe, &Forecast::Dish::recipe) - other.menu.begin()));
      return true;
    }
    return false;
  }
};

const Learned<Menu> menu{"menu", Turn::Chore};

}  // namespace
}  // namespace ladle::player
