#include <gmock/gmock.h>

#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/world_core/interfaces/controllers/world_unlock_controller.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using namespace ladle::world;
using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Unlocks : testing::Test, TestWorld {
  void Pass(Utc::duration time) {
    auto& clock = static_cast<VirtualClock&>(loop.clock());
    clock.sleep(time);
    loop.run(1);
  }
};

}  // namespace

TEST_F(Unlocks, EndingATimerCostsLessAMinuteTheLongerItIs) {
  economy.unlockTimerData = {30, 2, {5, 60, 240}, {30, 60, 120}};
  Start();
  auto& timers = Get<UnlockTimerAccessor>();
  for (auto [seconds, cost] :
       {std::pair(0, 0), {1, 1}, {90, 3}, {300, 10}, {1000, 22}, {3600, 65}, {7200, 95}, {20000, 201}})
    EXPECT_EQ(timers.GetTimerCompleteCostInHardCurrency(seconds), 2 * cost) << seconds;
}

TEST_F(Unlocks, ATableThatWasWaitedForOpensByATap) {
  economy.tables.tableCount = 2;
  economy.tables.unlockTimes = {{}, {0, 1, 0, 0}};
  state.persistentTablesData.isUnlocked = {true, false};
  Start();
  auto& ready = Get<UnlockReadyAccessor>();
  auto& unlocks = Get<UnlockAccessor>();
  std::vector<std::string> changes;
  auto listening = ready.RegisterToChangeInUnlockReady([&](const std::string& key) { changes.push_back(key); });
  auto& timers = Get<IPersistentTimelineEventManager>();
  timers.RegisterPersistentEvent("1@3", 1h, "1", "Table");
  timers.RegisterPersistentEvent("USWorld_QuorManager", 2h, "USWorld", "OfflineManager", {}, true);
  auto saved = Get<UnlockTimerAccessor>().GetSavedTimers();
  ASSERT_EQ(saved.size(), 2u);
  EXPECT_EQ(saved[0].ProgressionID, "1");
  EXPECT_EQ(saved[0].EventName, "Table");
  EXPECT_FALSE(saved[0].IsUniversal);
  EXPECT_TRUE(saved[1].IsUniversal);
  EXPECT_ANY_THROW(unlocks.AttemptUnlockTable("1"));

  Pass(1h);
  EXPECT_TRUE(ready.HasIdentifier("1@3"));
  EXPECT_FALSE(unlocks.IsTableUnlocked(1));
  EXPECT_ANY_THROW(unlocks.AttemptUnlockTable("one"));
  unlocks.AttemptUnlockTable("1");
  EXPECT_TRUE(unlocks.IsTableUnlocked(1));
  EXPECT_THAT(changes, ElementsAre("1@3", "1@3"));
}

TEST_F(Unlocks, EnoughMissionsOpenTheNextWorld) {
  for (auto* world : {"USWorld", "ITWorld"}) universeData.allWorldIdentifiers.emplace_back().identifier = world;
  missions.missionSystemSettings.unlockWorldMissionAmount = 2;
  state.persistentMissionData.completedMissions.Add("first");
  Start();
  auto& worlds = Get<IWorldUnlockController>();
  auto refusal = [&] {
    try {
      worlds.UnlockNextWorld();
      return std::string();
    } catch (const std::exception& refused) {
      return std::string(refused.what());
    }
  };
  EXPECT_THAT(refusal(), HasSubstr("Attempted to unlock next world however condition is not fulfilled."));
  EXPECT_THAT(universeState.unlockedWorlds, IsEmpty());

  state.persistentMissionData.completedMissions.Add("second");
  EXPECT_EQ(refusal(), "");
  EXPECT_THAT(universeState.unlockedWorlds, ElementsAre("ITWorld"));
  EXPECT_THAT(signals, Contains("WorldUnlockedEvent"));

  identifier.worldIdentifier = "ITWorld";
  EXPECT_THAT(refusal(), HasSubstr("next world of 'ITWorld' but next world doesn't exist in UniverseData."));
  EXPECT_ANY_THROW(worlds.GetIndexOfWorld("itworld"));
}
