/*
 * Starts whole games and compares what stands in the world with their state: the dishes on the
 * menu display follow the deck, and a tap on the truck opens the canvas of its earnings. Slots of
 * the display count from 1, those of the deck from 0.
 */
#include <gtest/gtest.h>

#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "support/bought_restaurant.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

TEST(MenuDisplay, FollowsTheMenuAndLeavesTheOthersInTheirPlaces) {
  RunningGame game({.tutorials = Tutorials::Off});
  game.Do("run 1");
  EXPECT_TRUE(game.Shows("MenuDisplay/1/burger"));

  BuyEverything(game.driver().world());
  game.Restart();
  game.Do("run 1");
  auto& menu = game.Get<MenuDeckAccessor>();
  std::vector<std::string> deck = menu.RecipesAtDeck();
  ASSERT_EQ(deck.size(), 4u);
  std::string spare;
  for (RecipeAccessor* recipe : game.Get<RecipeContextAccessor>().GetAllUnlockedRecipes())
    if (!recipe->IsOnDeck()) spare = recipe->Identifier();

  // Back and forth before anything has loaded
  menu.RequestDeckChange(spare, deck[1]);
  // No time runs between the three requests, so nothing has settled when the next one comes. The
  // last must win: spare stands in slot 2 and deck[1] is gone.
  menu.RequestDeckChange(deck[1], spare);
  menu.RequestDeckChange(spare, deck[1]);
  game.Do("run 1");
  EXPECT_FALSE(game.Shows("MenuDisplay/2/" + deck[1]));
  deck[1] = spare;
  for (std::size_t slot = 0; slot < deck.size(); ++slot)
    EXPECT_TRUE(game.Shows("MenuDisplay/" + std::to_string(slot + 1) + "/" + deck[slot])) << slot;
}

TEST(Truck, ATapShowsWhatItEarns) {
  RunningGame game({.tutorials = Tutorials::Off});
  game.Do("drag 900 600 500 600 0.5");
  game.Do("run 1");
  game.Tap("earning-truck");
  EXPECT_TRUE(game.Get<IUICanvasManager>().IsCanvasOpen("OfflineEarning"));
}

}  // namespace
}  // namespace ladle::world
