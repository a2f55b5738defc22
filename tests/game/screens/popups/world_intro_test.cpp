/*
 * Checks the card that introduces a world and the gift that comes with it, in a game with a second
 * world added to its content. In the first world the card waits for a cue or for a tap on the
 * level; in a later world it greets the player by itself until the gift is taken. The tests go
 * through restarts and a night away, since the gift must be paid once only and no absence may be
 * counted before the player has been there.
 */
#include <gmock/gmock.h>

#include "engine/scene/camera.hpp"
#include "engine/scene/scene.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "support/running_game.hpp"
#include "support/second_world.hpp"

using namespace ladle;
using namespace ladle::world;
using namespace testing;

namespace {

struct WorldIntro : Test {
  // Declared before the game, which reads its path while being built. Members are made in this
  // order and destroyed in reverse, so it also outlives the game.
  SecondWorld second{SecondWorld::Intro::ToCome};
  RunningGame game{{.content = {second.path()}, .tutorials = Tutorials::Off}};

  bool IsOpen() { return game.Get<IUICanvasManager>().IsCanvasOpen("WorldIntro"); }
  void Cue() {
    // Shows the cue object directly, in place of whatever would show it in play. The screen must
    // already be in the scene, as nothing here is checked for null.
    game.Get<Camera>()
        .scene()
        .find("scene/Screens/WorldIntro/Cue")
        ->get<OpenableUIElement>()
        ->SetVisualState(true, 0, true);
  }
};

TEST_F(WorldIntro, WaitsForItsCueInTheFirstWorldAndPaysOnce) {
  game.Do("run 1");
  EXPECT_FALSE(IsOpen());
  zeph::BigNum gems = game.Balance("HC");
  Cue();
  game.Do("run 1");
  EXPECT_THAT(game.Text("WorldIntro"), AllOf(HasSubstr("Sunny Diner"), HasSubstr("Claim")));
  EXPECT_EQ(game.Text("WorldIntro/Panel/Body/Progress/Tables/Bar"), "1/8");
  game.Tap("Body/Open");
  EXPECT_EQ(game.Balance("HC"), gems + 10);

  game.Restart();
  Cue();
  game.Do("run 1");
  // The gift was taken before the restart, so the card comes without it and Open must leave the
  // balance as it is.
  EXPECT_FALSE(game.Shows("WorldIntro/Panel/Body/Gift"));
  game.Tap("Body/Open");
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(game.Balance("HC"), gems + 10);
}

TEST_F(WorldIntro, ATapOnTheLevelShowsTheCardAndItsGiftWithoutAnyTutorial) {
  game.Do("run 1");
  zeph::BigNum gems = game.Balance("HC");
  game.Tap("Level/About");
  game.Tap("WorldInfo/Panel/Close");
  EXPECT_EQ(game.Balance("HC"), gems);
  // The first pass takes the gift and the second finds none, so both expect the same balance, 10
  // above the start.
  for (bool hasGift : {true, false}) {
    game.Tap("Level/About");
    EXPECT_EQ(game.Shows("WorldInfo/Panel/Body/Gift"), hasGift);
    EXPECT_THAT(game.TakeFaults(), IsEmpty());
    game.Tap("Body/Open");
    EXPECT_EQ(game.Balance("HC"), gems + 10);
  }
}

TEST_F(WorldIntro, GreetsInALaterWorldUntilItsGiftIsTaken) {
  auto& worlds = game.Get<WorldUnlockAccessor>();
  // This call alone leaves the next world locked, as the check below shows. The debug call is what
  // unlocks it for the switch.
  worlds.UnlockNextWorld();
  EXPECT_FALSE(worlds.IsNextWorldUnlocked());
  worlds.UnlockSpesificWorldForDebug(worlds.GetNextWorld().identifier);
  worlds.SwitchToNextWorld();
  game.Do("run 8");
  EXPECT_TRUE(IsOpen());
  EXPECT_FALSE(game.Sees("WorldInfo"));

  constexpr double night = 8 * 3600;
  game.Restart(night);
  game.Do("run 1");
  EXPECT_EQ(game.Get<OfflineEarningAccessor>().AwayDuration, 0) << "he was never there";
  EXPECT_THAT(game.Text("WorldIntro"), HasSubstr("Trattoria Mare"));
  zeph::BigNum gems = game.Balance("HC");
  // Invitations are welcome while the card is up, and held back as soon as it has been opened and
  // the gift taken.
  EXPECT_TRUE(game.Get<Invitations>().IsTime());
  game.Tap("Body/Open");
  EXPECT_FALSE(game.Get<Invitations>().IsTime()) << "nothing comes between him and his first look round";
  game.Restart(night);
  EXPECT_FALSE(IsOpen());
  // The duration is in hours: 8 * 3600 seconds away come to 8. This night counts because the
  // player has now been in the world.
  EXPECT_NEAR(game.Get<OfflineEarningAccessor>().AwayDuration, 8, 0.1);
  EXPECT_EQ(game.Balance("HC"), gems + 25);
}

}  // namespace
