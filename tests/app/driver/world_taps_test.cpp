/*
 * Checks in a running game that a drag moves a table out of sight, and that a world hands out a
 * single click manager.
 */
#include <gtest/gtest.h>

#include "game/world_core/taps/world_click_manager.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace ladle::world;

TEST(WorldTaps, WhatLiesOffTheScreenCannotBeTouched) {
  RunningGame game;
  const std::string table = "TablePoints/0/Table";
  EXPECT_TRUE(game.Sees(table));
  game.Do("drag 200 900 1000 900 0.5");
  game.Do("run 1");
  EXPECT_FALSE(game.Sees(table));
}

TEST(WorldTaps, EveryWorldHasItsFilter) {
  RunningGame game;
  // Equal addresses show that the interface, the class and its const form lead to one object.
  EXPECT_EQ(&game.Get<IWorldClickableFilterer>(), &game.Get<WorldClickManager>());
  EXPECT_EQ(&game.Get<const WorldClickManager>(), &game.Get<WorldClickManager>())
      << "as things in the world ask for it";
}
