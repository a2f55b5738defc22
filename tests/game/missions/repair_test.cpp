/*
 * Checks what loading makes of a saved mission record: a sound one must come through unchanged,
 * and a damaged or outdated one must be mended at the least cost to the player. SaveAfter() plays
 * a world and returns its state as JSON. A test then damages the text, the record or the content,
 * loads it into a new MissionWorld and calls Start(), where the mending happens. Some tests save
 * and load once more, to show that a repair holds.
 */
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/text.hpp"
#include "mission_world.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::ElementsAre;

namespace {

/// Of a player who has claimed so many missions, and has cooked some fries since.
std::string SaveAfter(int completed) {
  MissionWorld world;
  world.Start();
  world.Skip(completed);
  // These count only while the mission for 15 fries is open, as after three claims, where it then
  // stands at 7. After four it has been claimed itself.
  world.Fire(RecipeCookedEvent{"fries"}, 7);
  return toJson(world.state);
}

// The second group in the order of its slots, which is the active one after three claims.
const char fries[] = "CookRecipeMission_Easy_fries_15", tomato[] = "UpgradeProductMission_Easy_tomato_6",
           cheeseburger[] = "UnlockRecipeMission_Easy_cheeseburger";

}  // namespace

// The counts cover a new player (0), freshly opened groups (3, 9), groups begun, the claims around
// the opening of the next world at 12, the refilled last group, and a world with nothing left
// (30).
TEST(MissionRepair, ASoundRecordPassesEveryLoadAndPortUnchanged) {
  for (int completed : {0, 1, 3, 7, 9, 11, 12, 13, 20, 27, allMissions}) {
    const std::string save = SaveAfter(completed);
    for (bool isPorted : {false, true}) {
      MissionWorld world(save);
      // Taken before Start(), so that anything Start() alters in the record shows up.
      const std::string before = toJson(world.Record());
      if (isPorted) world.Port();
      world.Start();
      EXPECT_EQ(toJson(world.Record()), before) << completed << isPorted;
    }
  }
}

// The save passes through two loads, first with no missions in the content at all and then with
// them back.
TEST(MissionRepair, ContentThatHasLostItsMissionsForAWhileCostsNobodyHisOwnAndOpensNoWorld) {
  for (int completed : {3, 11, 20}) {
    std::string save = SaveAfter(completed);
    const std::string before = toJson(MissionWorld(save).Record());
    for (bool areLost : {true, false}) {
      MissionWorld world(save);
      if (areLost) world.missions = {};
      world.Port();
      world.Start();
      // Without content no number of claims may earn the next world. With it, only the player with
      // 20 claims has the 12 needed.
      EXPECT_EQ(IsNextWorldEarned(world.missions, world.state), !areLost && completed >= 12);
      save = toJson(world.state);
    }
    EXPECT_EQ(toJson(MissionWorld(save).Record()), before) << completed;
  }
}

// The first load meets a slot without an identifier and fills it with a new mission. The second
// sees changed content and must keep that replacement.
TEST(MissionRepair, ABrokenSlotIsReplacedOnceAndTheOthersKeepTheirProgress) {
  std::string save = SaveAfter(3);
  for (bool isFirstLoad : {true, false}) {
    MissionWorld world(save);
    if (isFirstLoad)
      world.Slots()[1].missionIdentifier.clear();
    else
      world.Port();
    world.Start();
    EXPECT_THAT(world.Identifiers(), ElementsAre(fries, "Mission_34", cheeseburger));
    EXPECT_EQ(world.Record().Missions().size(), 3u);
    EXPECT_EQ(world.Mission(0)->ProgressText(), "7");
    // The two customers served at the end of the first round are in the save, so a 2 here proves
    // that the slot was not replaced again.
    EXPECT_EQ(world.Mission(1)->ProgressText(), isFirstLoad ? "0" : "2");
    world.Fire(CustomerServedEvent{"burger"}, 2);
    save = toJson(world.state);
  }
}

// Each damage hits the live mission while its slot stays sound: an unknown kind, a recipe it
// cannot be played with, and a missing identifier. The slot still names the mission, so it is
// built anew and only its 7 fries are lost.
TEST(MissionRepair, ALiveMissionThatIsLostOrUnplayableBeginsAgain) {
  const std::string save = SaveAfter(3);
  // The quotes are escaped because a mission is saved as JSON text inside the JSON of the save.
  const std::pair<const char*, const char*> damages[] = {
      {"CookRecipeMission~", "Nonsense~"},
      {R"(\"recipeIdentifier\":\"fries\")", R"(\"recipeIdentifier\":\"tea\")"},
      {R"(\"identifier\":\"CookRecipeMission_Easy_fries_15\")", R"(\"identifier\":\"\")"}};
  for (auto [sound, damaged] : damages) {
    MissionWorld world(replaceAll(save, sound, damaged));
    world.Start();
    EXPECT_THAT(world.Identifiers(), ElementsAre(fries, tomato, cheeseburger));
    EXPECT_EQ(world.Mission(0)->ProgressText(), "0") << damaged;
    world.Fire(RecipeCookedEvent{"fries"}, 15);
    EXPECT_TRUE(world.Mission(0)->AttemptComplete());
    // Three stars from the first group and one from this mission.
    EXPECT_EQ(world.Balance("STAR"), 4);
  }
}

// The slot itself remembers the claim, so losing the live missions must not open the reward a
// second time.
TEST(MissionRepair, AClaimedSlotStaysClaimedWithoutItsMission) {
  MissionWorld world(SaveAfter(4));
  world.Record().Missions().clear();
  world.Start();
  EXPECT_TRUE(world.Mission(0)->IsRewardClaimed());
  EXPECT_FALSE(world.Claim(0));
}

TEST(MissionRepair, ASaveFromTheMidstOfAClaimNeitherPaysAgainNorLosesAMission) {
  // The signal after which the game is saved and killed, how many missions were claimed before, and the slots after it
  const std::tuple<const char*, int, std::size_t> moments[] = {{"ActiveMissionGroupChanged", 2, 3},
                                                               {"WorldUnlockMissionCompleted", 11, 4},
                                                               {"MissionRegenerated", 11, 4},
                                                               {"MissionFailedToRegenerate", allMissions - 3, 2}};
  // The third claim opens a new group of three, and the twelfth brings the last group to four
  // slots. With 27 claimed only three missions remain, so the next claim finds no successor and
  // leaves two.
  for (auto [moment, completed, slots] : moments) {
    std::string save;
    {
      MissionWorld world(SaveAfter(completed));
      world.Start();
      // The state is written in the middle of the claim, while the signal is being handled. The
      // subscription has to live until Skip() is done.
      Subscription saving = world.container.signals().observe([&](const AnySignal& signal) {
        if (signal.name().ends_with(moment)) save = toJson(world.state);
      });
      world.Skip(1);
    }
    // An empty save would mean a new player, who would also reach the totals below, so a signal
    // that never came has to stop the test here.
    ASSERT_NE(save, "");
    MissionWorld world(save);
    world.Start();
    EXPECT_EQ(world.Slots().size(), slots) << moment;
    // More than can be left, so the world is played to its end and the totals reveal a reward paid
    // twice or a mission lost.
    world.Skip(40);
    EXPECT_EQ(world.Balance("STAR"), allStars) << moment;
    EXPECT_EQ(world.Record().completedMissions.Count(), std::size_t(allMissions)) << moment;
  }
}

// Claiming the last group leaves no group at all, and a load must keep it so instead of generating
// the first one again.
TEST(MissionRepair, AFinishedWorldDoesNotBeginAgain) {
  std::string save;
  {
    MissionWorld world(SaveAfter(allMissions));
    world.Start();
    EXPECT_TRUE(world.Group(3).AttemptCompleteGroup());
    save = toJson(world.state);
  }
  MissionWorld world(save);
  world.Start();
  EXPECT_TRUE(world.Record().generatedMissionGroups.empty());
}

TEST(MissionRepair, TheLastGroupIsToppedUp) {
  MissionWorld world(SaveAfter(13));
  // After 13 claims there are four slots; two are cut off, and loading must append two new ones
  // behind those that remain.
  world.Slots().resize(2);
  world.Start();
  EXPECT_THAT(world.Identifiers(), ElementsAre(testing::_, testing::_, "Mission_45", "Mission_46"));
}

// The content now has another mission in the place of the tomato one. Only that slot changes, and
// the fries beside it keep their 7.
TEST(MissionRepair, AMissionThatTheContentHasDroppedGivesWayToItsSuccessor) {
  MissionWorld world(SaveAfter(3));
  PremadeMission& changed = world.Settings().overriddenMissionGroups[1].missions[1];
  changed.missionIdentifier = "ServeTableMission_Easy_2";
  changed.missionJson = R"(ServeTableMission~{"goalValue":2})";
  world.Port();
  world.Start();
  EXPECT_THAT(world.Identifiers(), ElementsAre(fries, "ServeTableMission_Easy_2", cheeseburger));
  EXPECT_EQ(world.Mission(0)->ProgressText(), "7");
}

// A record of the older version is dropped and the player starts with the first group. If the next
// world is already open, all 30 missions count as completed instead, and the last group is active
// without any slots.
TEST(MissionRepair, AnOlderFormBeginsAnewUnlessItHasOpenedTheNextWorld) {
  const std::string save = SaveAfter(4);
  for (bool hasNextWorld : {false, true}) {
    MissionWorld world(save);
    world.state.persistentMissionVersionData = "v0.01";
    if (hasNextWorld)
      world.universeState.unlockedWorlds.push_back(world.universeData.allWorldIdentifiers[1].identifier);
    world.Port();
    world.Start();
    EXPECT_EQ(world.state.persistentMissionVersionData, "v0.02");
    EXPECT_EQ(world.Record().completedMissions.Count(), hasNextWorld ? std::size_t(allMissions) : 0u);
    EXPECT_EQ(world.Record().activeGroup, hasNextWorld ? 3 : 0);
    EXPECT_EQ(world.Slots().size(), hasNextWorld ? 0u : 3u);
  }
}
