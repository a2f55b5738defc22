#include <gtest/gtest.h>

#include "game/world_core/taps/world_click_manager.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace ladle::world;

TEST(WorldTaps, EveryWorldHasItsFilter) {
  RunningGame game;
  EXPECT_EQ(&game.Get<IWorldClickableFilterer>(), &game.Get<WorldClickManager>());
  EXPECT_EQ(&game.Get<const WorldClickManager>(), &game.Get<WorldClickManager>())
      << "as things in the world ask for it";
}
