/*
 * Claims missions in a world without a screen and checks what follows: the pay, the signals, the
 * slots that are filled or closed up, and the record that is saved. Missions come in groups of
 * three, and the fourth group goes on into the final missions until the world's reward can be
 * claimed. Start builds the world from its settings, so a test that changes the settings does it
 * before. Skip brings a test to a later point, and Fire and Heard send events and count signals.
 */
#include "game/missions/mission_group_controller.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "kernel/text.hpp"
#include "mission_world.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::ElementsAre;

namespace {
struct MissionClaims : testing::Test, MissionWorld {};
}  // namespace

TEST_F(MissionClaims, AMissionPaysOnceAndOnlyAtItsGoal) {
  Start();
  auto guests = Mission(0);
  // The goal is ten guests, so nine are one too few.
  Fire(CustomerServedEvent{"burger"}, 9);
  EXPECT_FALSE(guests->AttemptComplete());
  Fire(CustomerServedEvent{"burger"});
  EXPECT_TRUE(guests->AttemptComplete());
  EXPECT_FALSE(guests->AttemptComplete());
  EXPECT_EQ(Balance("STAR"), 1);
  EXPECT_EQ(Heard("MissionCompletedWithoutRegeneration"), 1);
  EXPECT_EQ(Heard("MissionInfoAnalyticsEvent"), 1);
  // The other two missions of the group are still open.
  EXPECT_FALSE(Group(0).AttemptCompleteGroup());
}

TEST_F(MissionClaims, AClaimIsSavedSoonButNoSingleDishIs) {
  Start();
  int changes = 0;
  Subscription listening = container.signals().on<IDataChangeSignal>([&] { ++changes; });
  Skip(3);
  // Reads the count and sets it back to 0, so that the dishes below are counted by themselves.
  EXPECT_GT(std::exchange(changes, 0), 0);
  Fire(RecipeCookedEvent{"fries"}, 14);
  EXPECT_EQ(changes, 0);
  // The fifteenth dish raises the one signal that fourteen did not.
  Fire(RecipeCookedEvent{"fries"});
  EXPECT_EQ(changes, 1);
}

TEST_F(MissionClaims, AllComeInTurn) {
  Start();
  // Taken before the second group exists. It refuses to count until then, and the loop sees the
  // group exist after 3, 4 and 5 claims and at no other time.
  MissionGroupAccessor& second = Group(1);
  EXPECT_THROW(second.MissionCount(), AccessorException);
  for (int completed = 1; completed <= allMissions; ++completed) {
    Skip(1);
    // Three claims finish a group, so 7 claims give group 2. The fourth group, number 3, stays
    // active to the end.
    EXPECT_EQ(Record().activeGroup, std::min(completed / 3, 3));
    EXPECT_EQ(second.MissionGroupCurrentlyExists(), completed / 3 == 1);
    // From the twelfth claim on there are four slots, as long as enough missions are left: 4 after
    // 26 claims, 3 after 27, none after 30.
    EXPECT_EQ(int(Slots().size()), completed < 12 ? 3 : std::min(4, allMissions - completed)) << completed;
    EXPECT_EQ(Record().Missions().size(), Slots().size());
    // Compares a count with a truth, so from the twelfth claim on the signal must have come
    // exactly once.
    EXPECT_EQ(Heard("WorldUnlockMissionCompleted"), completed >= 12);
    EXPECT_EQ(Heard("LastMissionComplete"), completed == allMissions);
    if (completed < allMissions) EXPECT_FALSE(Get<MissionContextAccessor>().ClaimWorldCompleteReward());
  }
  EXPECT_EQ(Balance("STAR"), allStars);
  const zeph::BigNum gems = Balance("HC");
  EXPECT_TRUE(Get<MissionContextAccessor>().ClaimWorldCompleteReward());
  EXPECT_FALSE(Get<MissionContextAccessor>().ClaimWorldCompleteReward());
  EXPECT_EQ(Balance("HC"), gems + 50);
}

TEST_F(MissionClaims, ACardHearsOfItsClaimAndOutlivesItsSlot) {
  Start();
  Skip(9);
  auto card = Mission(0);
  EXPECT_TRUE(card->IsSignatureMission());
  std::vector<bool> states;
  Subscription listening = card->BindToCompletionState([&](bool state) { states.push_back(state); });
  // All three slots are brought to their goals before the claim, since the group reports reached
  // goals only while none of its missions falls short.
  for (int slot : {0, 1, 2}) Mission(slot)->QuorMissionBase().DebugSetGolReached();
  EXPECT_TRUE(Group(3).AllMissionsHaveReachedGoals());
  EXPECT_TRUE(card->AttemptComplete());
  // Binding tells the present state at once, which is the false; the claim adds the true.
  EXPECT_THAT(states, ElementsAre(false, true));
  EXPECT_TRUE(card->IsRewardClaimed());
  EXPECT_FALSE(card->AttemptComplete()) << "nor does it claim the one that has taken its place";
  EXPECT_EQ(Mission(0)->MissionIdentifier(), Settings().finalMissions[0].missionIdentifier);
  EXPECT_FALSE(Group(3).AllMissionsHaveReachedGoals());
  EXPECT_EQ(Heard("MissionGroupRewardStateChanged"), 3 + 1);
}

TEST_F(MissionClaims, TwoSlotsThatGoInOneFrameTakeNoOther) {
  Start();
  // Leaves 4 of the 30 missions, so no new one can fill a slot.
  Skip(26);
  auto before = Identifiers();
  auto last = Mission(3);
  std::vector<std::string> moves;
  Subscription listening = container.signals().on<MissionAddressChanged>([&](const MissionAddressChanged& move) {
    moves.push_back(toText(move.PreviousMissionId) + toText(move.NewMissionId) + toText(move.RemainingMissionsAreEven));
  });
  EXPECT_TRUE(Claim(1));
  // Still means the mission that was in slot 2 at the start, because the slots close up in the
  // next frame and not at the claim.
  EXPECT_TRUE(Claim(2));
  loop.frame();
  EXPECT_THAT(Identifiers(), ElementsAre(before[0], before[3]));
  // Each text is old slot, new slot and whether an even number is left. Without slot 1, missions 2
  // and 3 move down and three remain. Then the second claimed one goes from slot 1, and the last
  // moves from 2 to 1.
  EXPECT_THAT(moves, ElementsAre("21False", "32False", "21True"));
  EXPECT_EQ(Mission(1), last);
  EXPECT_EQ(last->CurrentMissionId(), 1);
}

TEST_F(MissionClaims, MisuseChangesNothing) {
  Start();
  const std::string before = toJson(Record());
  auto& groups = Get<MissionGroupController>();
  // In turn: a group with open missions, a slot past the last, a slot below 0, and a group whose
  // turn has not come. The saved text shows that none left a trace.
  EXPECT_THROW(groups.CompleteGroup(0), ControllerException);
  EXPECT_THROW(groups.CompleteMissionSkeleton(0, 3), ControllerException);
  EXPECT_THROW(groups.RemoveMissionSkeleton(0, -1), ControllerException);
  EXPECT_THROW(groups.CreateMissionSkeleton(1, {}), ControllerException);
  EXPECT_THROW(Mission(3), AccessorException);
  EXPECT_THROW(Group(4), AccessorException);
  EXPECT_EQ(toJson(Record()), before);
}

TEST_F(MissionClaims, AnotherMissionStandsInForOneThatCannotBePlayed) {
  auto& first = Settings().overriddenMissionGroups[0].missions;
  first[0].missionJson = "NoMission~{}";
  first[2].missionJson = R"(CookRecipeMission~{"recipeIdentifier":"tea","goalValue":3})";
  Start();
  for (int slot : {0, 2}) {
    EXPECT_EQ(Mission(slot)->MissionIdentifier(), first[std::size_t(slot)].missionIdentifier);
    EXPECT_EQ(Mission(slot)->QuorMissionBase().Kind(), "UpgradeRecipeMission");
  }
}
