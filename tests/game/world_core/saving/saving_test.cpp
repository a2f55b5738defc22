#include <gmock/gmock.h>

#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using namespace ladle::world;
using namespace std::chrono_literals;

namespace {

struct Saving : testing::Test, TestWorld {
  Saving() {
    Start();
    loop.run(40);  // whatever the start has changed is saved
    saver.saves = saver.toServer = 0;
  }
  VirtualClock& clock = static_cast<VirtualClock&>(loop.clock());
  void bigChange() { container.signals().fireAbstract(TableUnlockedEvent{0}); }
  void smallChange() { container.signals().fireAbstract(CurrencyChangedEvent{"SC", 1, 2}); }
};

}  // namespace

TEST_F(Saving, FollowsTheFirstBigChangeHoweverManyCome) {
  const int before = state.progressionCounter, beforeInAll = universeState.progressionCounter;
  bigChange();
  loop.run(4);
  bigChange();
  clock.setUtc(clock.utc() - 24h);  // the player sets his clock back
  loop.run(0.9);
  EXPECT_EQ(saver.saves, 0);
  loop.run(1.2);
  EXPECT_EQ(saver.saves, 1);
  EXPECT_EQ(state.progressionCounter, before + 2);
  EXPECT_EQ(universeState.progressionCounter, beforeInAll + 2);
  loop.run(60);
  EXPECT_EQ(saver.saves, 1);
}

TEST_F(Saving, SmallChangesWaitLonger) {
  bigChange();
  loop.run(7);
  smallChange();
  loop.run(29);
  EXPECT_EQ(saver.saves, 1);
  loop.run(3);
  EXPECT_EQ(saver.saves, 2);
}

/// A new level begins an offer, which is saved, before its reward is noted. With only half of it a power cut would cost
/// the rest for good.
TEST_F(Saving, WaitsForTheWholeChangeInTheMidstOfWhichItIsAskedFor) {
  Get<IDataSaveSystem>().ForceSaveData(false, true).forget();
  EXPECT_EQ(saver.saves, 0);
  loop.frame();
  EXPECT_EQ(saver.saves, 1);
}

TEST_F(Saving, ReachesTheCloudOnceADayAndWhenAWorldHasBeenOpenForLong) {
  auto& system = Get<IDataSaveSystem>();
  auto save = [&] {
    int before = saver.toServer;
    system.ForceSaveData(false, false).forget();
    loop.frame();
    return saver.toServer > before;
  };
  EXPECT_FALSE(save()) << "the save loop had the first one today";
  clock.setZone(14h);  // tomorrow for the player, who has travelled
  EXPECT_TRUE(save());
  EXPECT_FALSE(save());
  clock.sleep(11min);
  clock.tick();
  EXPECT_TRUE(save());
  EXPECT_TRUE(save());
}

TEST_F(Saving, HappensWhenThePlayerLeaves) {
  player.pauses(true);
  EXPECT_EQ(saver.toServer, 1);
  player.pauses(false);
  EXPECT_EQ(saver.saves, 1);
}
