/*
 * Checks what a world's standing, read for one moment, says about its offline earnings, its
 * customer rate and the tables and staff that are ready. The fixture holds the data objects, a
 * test changes them in place, and Read() then builds a fresh standing from them for a fixed time,
 * so no result depends on the wall clock. A last test, without the fixture, checks which world
 * follows another once the worlds of events are left out.
 */
#include "game/world_map/world_standing.hpp"

#include <gmock/gmock.h>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/json.hpp"

namespace ladle::world {
namespace {

using namespace std::chrono_literals;

struct Standing : testing::Test {
  Standing() { economy->trucks.truckMaxWorkTimeHourPerLevel = {2, 4}; }
  WorldStanding Read() {
    return WorldStanding::Of("Left", {nullptr, economy, nullptr, std::make_shared<VisualData>(), state, shared}, 8, now)
        .value();
  }
  static UnlockTimeData Timer(std::string key, Utc end) { return {std::move(key), "", "", end, {}}; }

  // The time goes through a TimeStamp and back, as a saved time does, so that the limits of one
  // second below compare like with like.
  const Utc now = TimeStamp(Utc(500'000h)).DateTime();
  std::shared_ptr<EconomicData> economy = std::make_shared<EconomicData>();
  std::shared_ptr<PersistentStateData> state = std::make_shared<PersistentStateData>();
  std::shared_ptr<PersistentUniverseStateData> shared = std::make_shared<PersistentUniverseStateData>();
};

TEST_F(Standing, EarnsForTheHoursOfItsTruckOrItsManager) {
  EXPECT_FALSE(Read().IsFull(now)) << "never saved";
  // A saved time that can't be read counts like none at all: the world isn't full.
  state->stateTimeStamp.savedString = "no date";
  EXPECT_FALSE(Read().IsFull(now));

  // The first entry of the truck's hours, 2, and this extra hour make 3. A save 3 hours old is
  // just at the limit, and one second later it is past it.
  state->persistentOfflineEarningTruckData.earnedExtraHours = 1;
  state->stateTimeStamp = Utc(now - 3h);
  EXPECT_FALSE(Read().IsFull(now));
  EXPECT_TRUE(Read().IsFull(now + 1s));

  // The manager of another world doesn't count, though her time still runs, and a timer that ends
  // exactly now is over.
  shared->persistentUnlockTimeData = {Timer("Other_QuorManager", now + 1h), Timer("Left_QuorManager", now)};
  EXPECT_FALSE(Read().hasManager) << "her time is up";
  shared->persistentUnlockTimeData[1].completionTime = Utc(now + 1s);
  EXPECT_TRUE(Read().hasManager);
  // Her timer has 9 hours left, but the limit is the 8 that Read() hands to Of, in place of the
  // truck's 3.
  shared->persistentUnlockTimeData[1].completionTime = Utc(now + 9h);
  EXPECT_EQ(Read().maxHours, 8);
}

TEST_F(Standing, TakesItsRateFromLevelAndNearestMood) {
  economy->customers.spawnPerMinByLevel = {6, 8, 10, 12};
  // Without coefficients for the mood the rate is 0, even though the levels have theirs.
  EXPECT_EQ(Read().customerRate, 0);
  ASSERT_THAT(fromJson(economy->customerSatisfactionData,
                       R"({"customerSpawnSpeedCoefficients": {"keys": [0.25, 0.75], "values": [0.8, 1.2]}})"),
              testing::IsEmpty());
  // Levels count from 1 and are clamped to the list: level 3 has 10 customers a minute, level 0
  // has 6 and level 9 has 12. The nearest key of the mood gives the factor. 0.5 lies halfway and
  // takes the lower key, so 10 * 0.8 = 8, while 0.6 is nearer to 0.75, so 10 * 1.2 = 12.
  for (auto [level, mood, rate] : {std::tuple{3, 0.5f, 8.f}, {3, 0.6f, 12.f}, {0, 0.f, 4.8f}, {9, 1.f, 14.4f}}) {
    state->level = level;
    state->persistentCustomerSatisfactionData.satisfaction = mood;
    EXPECT_FLOAT_EQ(Read().customerRate, rate) << level << " " << mood;
  }
}

TEST_F(Standing, CountsTablesAndStaffThatAreReady) {
  // 1@3 ends exactly now and is ready, 2@4 has a second to go, and the sauce is done but is
  // neither table nor staff. 4@5 is ready without a timer.
  state->persistentUnlockTimeData = {Timer("1@3", now), Timer("2@4", now + 1s), Timer("Sauce3@2", now - 1h)};
  state->readyToUnlockHashedIdentifiers.Add("4@5");
  EXPECT_THAT(Read().unlockables, testing::ElementsAre(UnlockType::Table, UnlockType::Chef));
}

TEST(WorldOrder, LeavesOutTheWorldsOfEvents) {
  UniverseData universe;
  for (const char* world : {"First", "Fair", "Second", "Beach"})
    universe.allWorldIdentifiers.emplace_back().identifier = world;
  for (const char* world : {"Fair", "Beach"}) universe.eventWorldData.emplace_back().worldId = world;
  // Fair, at index 1, is skipped as an event's world, which leaves Second at index 2.
  EXPECT_EQ(WorldAfter(universe, "First"), &universe.allWorldIdentifiers[2]);
  // Only an event's world comes after Second. Fair has an ordinary world after it, but gets no
  // successor because it belongs to an event itself.
  for (const char* world : {"Second", "Fair", "Beach", "Unlisted"}) EXPECT_FALSE(WorldAfter(universe, world)) << world;
}

}  // namespace
}  // namespace ladle::world
