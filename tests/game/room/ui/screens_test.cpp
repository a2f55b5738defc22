/*
 * Checks the product panel from opening to closing, and the message shown when a purchase is
 * refused. Both tests tap or report as the game would and then read the screen.
 */
#include <gmock/gmock.h>

#include "game/world_core/exceptions.hpp"
#include "kernel/console.hpp"
#include "support/running_game.hpp"

using namespace ladle;

namespace {

TEST(Screens, ProductsSlideInAreBoughtAndSlideOut) {
  RunningGame game({.tutorials = Tutorials::Off});
  game.Tap("Pantry");
  EXPECT_FALSE(game.Sees("Pantry")) << "the panel covers it";
  EXPECT_EQ(game.Text("List/0/Level"), "Lv 3");
  game.Tap("List/0/Buy");
  EXPECT_EQ(game.Text("List/0/Level"), "Lv 4");
  game.Tap("Panel/Close");
  EXPECT_FALSE(game.Sees("Panel/Close"));
  EXPECT_TRUE(game.Sees("Pantry"));
}

TEST(Screens, TellWhyNothingWasBought) {
  RunningGame game;
  // An ordinary error must stay off the screen; only a Refusal is told to the player.
  console::report(std::make_exception_ptr(std::runtime_error("a fault")), "testing");
  EXPECT_FALSE(game.Shows("Refusal"));
  console::report(std::make_exception_ptr(world::Refusal(game, world::Refusal::Reason::TooExpensive)), "testing");
  EXPECT_EQ(game.Text("Refusal/Text"), "Not enough coins");
  game.Do("run 2");
  EXPECT_FALSE(game.Shows("Refusal"));
  // Collects the faults that this test has reported on purpose.
  game.TakeFaults();
}

}  // namespace
