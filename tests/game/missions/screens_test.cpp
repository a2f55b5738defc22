/*
 * Plays the running game by touch and checks the mission screens: the header with its cards, the
 * list, the popup of a single mission, and the way to the next world and the last prize. Console
 * commands bring the game to the wanted stage, taps do what is being tested, and texts, visible
 * items and balances are compared afterwards. TakeFaults() is asked where a screen is at its
 * fullest or has just changed. Where something is paid, the claim is tapped twice and the game
 * restarted, so that a double payment or an unsaved one shows.
 */
#include <set>

#include <gmock/gmock.h>

#include "foundation/scenes/registrator.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/timeline.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "own_missions.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Prefixes to which the rest of a key is appended. Items outside the body of a panel, such as
// Close and Plate, are spelled out in full.
const std::string header = "Header/Missions/", list = "Missions/Panel/Body/", popup = "missionPopupUI/Panel/Body/";

struct MissionScreens : testing::Test {
  void SetUp() override { game.Do("run 0.1"); }
  bool IsOpen(const std::string& screen) { return game.Get<IUICanvasManager>().IsCanvasOpen(screen); }
  /// Past the celebration of the next world, if that comes.
  void Skip(int missions) {
    game.Do("console skip-missions " + toText(missions));
    game.Do("run 0.1");
    // Skipping past the twelfth mission can open a celebration, which would cover what the test
    // touches next. The time after it lets the screens go.
    game.Get<IUICanvasManager>().CloseAllCanvases(true);
    game.Do("run 0.6");
  }
  /// Two touches in one place, whatever lies there at the second.
  void TapTwice(const std::string& key) {
    const JsonNode seen = game.Do("see");
    for (const JsonNode& item : seen["items"].items()) {
      // The first visible item whose key ends this way is taken.
      if (!item["key"].text().ends_with(key)) continue;
      auto rect = item["rect"].items();
      // The rectangle holds the corner and then the size, so an x of 100 and a width of 60 give
      // 130.
      auto middle = [&](std::size_t axis) { return toText(int(rect[axis].number() + rect[axis + 2].number() / 2)); };
      // Both taps use the same coordinates with no "run" between them, so the second hits whatever
      // the first has left there.
      for (int tap = 0; tap < 2; ++tap) game.Do("tap " + middle(0) + " " + middle(1));
      game.Do("run 1");
      return;
    }
    ADD_FAILURE() << key << " cannot be touched";
  }

  // Must be declared before the game, which is given its path: members are built in this order and
  // destroyed in reverse, so the folder outlives the game.
  MissionContent content;
  RunningGame game{{.content = {content.path()}, .tutorials = Tutorials::Off}};
};

}  // namespace

// With tutorials on, the header stays hidden until missions are enabled. The cards then show the
// first group, and the bar counts towards the 12 missions that open the next world.
TEST(MissionHeader, ComesWithTheMissions) {
  const MissionContent content;
  RunningGame game({.content = {content.path()}, .tutorials = Tutorials::On});
  game.Do("run 0.1");
  EXPECT_FALSE(game.Shows(header + "Way"));
  EXPECT_FALSE(game.Shows(header + "Cards/M1"));
  game.Do("console enable-missions");
  game.Do("run 1");
  EXPECT_EQ(game.Text(header + "Way/Progress"), "0/12");
  EXPECT_EQ(game.Text(header + "Cards/M1"), "0/10");
  EXPECT_EQ(game.Text(header + "Cards/M2"), "Level 0/5");
  EXPECT_EQ(game.Text(header + "Cards/M3"), "Unlock");
  EXPECT_FALSE(game.Shows(header + "Cards/M4"));
  // The card can also be found by its bare name, apart from its path.
  EXPECT_EQ(zeph::Registrator::Get("M3")->object().name(), "M3");
}

TEST(MissionHeader, HasRoomForFiveCardsAndAFullBarWhenAllOpenTheNextWorld) {
  MissionData missions = OwnMissions();
  // Five cards at once and a next world that takes all 30 missions, so the header is at its widest
  // and the bar ends at 30/30.
  missions.missionSystemSettings.missionCountOverrideList.at(0).simultaneousMissionCount = 5;
  missions.missionSystemSettings.unlockWorldMissionAmount = allMissions;
  const MissionContent content(missions);
  RunningGame game({.content = {content.path()}, .locale = "de", .tutorials = Tutorials::Off});
  game.Do("console skip-missions 12");
  game.Do("run 1.5");
  EXPECT_TRUE(game.Sees(header + "Cards/M5"));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());

  game.Do("console reach-mission 4");
  game.Tap(header + "Way/List");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap(list + "Cards/M5/Front/Claim");
  // Nine Easy missions at 1 star, then three skipped Mid ones and the one just claimed at 2 each,
  // 17 in all.
  EXPECT_EQ(game.Balance("STAR"), 9 + 4 * 2);
  game.Tap("Missions/Panel/Close");
  // Thirteen are claimed by now, so this claims the remaining 17.
  game.Do("console skip-missions " + toText(allMissions - 13));
  EXPECT_EQ(game.Text(header + "Way/Progress"), toText(allMissions) + "/" + toText(allMissions));
}

TEST_F(MissionScreens, ThePopupFollowsItsMissionAndPaysOnce) {
  game.Tap(header + "Cards/M1");
  EXPECT_TRUE(game.Sees(popup + "Go"));
  EXPECT_FALSE(game.Sees(popup + "Claim"));
  // Reaches the goal of 10 while the popup is open, which has to change from Go to Claim by
  // itself.
  for (int guest = 0; guest < 10; ++guest) game.Get<SignalBus>().fire(CustomerServedEvent{"burger"});
  game.Do("run 0.5");
  EXPECT_EQ(game.Text("missionPopupUI/Panel/Plate"), "Well done!");
  EXPECT_FALSE(game.Sees(popup + "Go"));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());

  TapTwice(popup + "Claim");
  EXPECT_FALSE(IsOpen("missionPopupUI"));
  // The same is expected right after the claim and after a restart. The second pass restarts once
  // more, so the tap below comes in a fresh game as well.
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(game.Balance("STAR"), 1);
    EXPECT_EQ(game.Text(header + "Way/Progress"), "1/12");
    EXPECT_TRUE(game.Shows(header + "Cards/M1/Back"));
    game.Restart();
    game.Do("run 0.5");
  }
  game.Tap(header + "Cards/M1");
  EXPECT_TRUE(IsOpen("Missions")) << "a claimed card leads to the list";
}

// Opening the list twice and closing it once must let the timer run again, so the stops may not
// add up.
TEST_F(MissionScreens, TheListStopsBoostsOnlyWhileItIsOpen) {
  int ticks = 0;
  auto& timeline = game.Get<ITimeline>();
  const int timer = timeline.AddEvent(0.5f, true, [&] { ++ticks; }, {TimerStopPurpose::BoostPopupOpen});
  game.Do("open Missions");
  game.Do("open Missions");
  game.Do("run 1");
  EXPECT_EQ(ticks, 0);
  game.Tap("Missions/Panel/Close");
  EXPECT_GT(ticks, 0);
  // The callback refers to a local variable, while the game lives on in the fixture after this
  // body, so the event has to go first.
  timeline.RemoveEvent(timer);
}

TEST_F(MissionScreens, AllAreClaimedInTheListAndEverythingIsPaidOnce) {
  // The player may own some from the start, so only the gain is compared.
  const zeph::BigNum gems = game.Balance("HC"), tokens = game.Balance("DT");
  game.Tap(header + "Way/List");
  for (int completed = 0; completed < allMissions; ++completed) {
    // The first nine claims go through slots 0 to 2 of three groups. In the last group slot 0 is
    // used each time, as another mission is there after every claim until none is left.
    const int slot = completed < 9 ? completed % 3 : 0;
    game.Do("console reach-mission " + toText(slot));
    game.Do("run 0.05");
    TapTwice(list + "Cards/M" + toText(slot + 1) + "/Front/Claim");
    if (completed < 9 && slot == 2) TapTwice(list + "Group/Row/Claim");
    if (completed == 2) EXPECT_EQ(game.Balance("HC"), gems + 10) << "while the list is open";

    // Up to the eleventh claim three cards show, from the twelfth four, and at the end only as
    // many as remain: with completed at 26, 27 are claimed and three are left.
    const int cards = completed < 11 ? 3 : std::min(4, allMissions - 1 - completed);
    for (int card = 1; card <= 5; ++card)
      ASSERT_EQ(game.Shows(list + "Cards/M" + toText(card)), card <= cards) << completed << " " << card;
    // The row for the group's reward goes with the ninth claim, since the last group has none.
    EXPECT_EQ(game.Shows(list + "Group"), completed < 8);
  }
  EXPECT_TRUE(game.Shows(list + "Cards/AllDone"));
  game.Restart();
  EXPECT_EQ(game.Balance("STAR"), allStars);
  EXPECT_EQ(game.Balance("HC"), gems + 10 + (20 + 30 + 50)) << "of the first group, and of three chests";
  EXPECT_EQ(game.Balance("DT"), tokens + (5 + 10) + (5 + 10 + 20));
}

// The fixed missions have twelve kinds. Missions are skipped one at a time until each kind has
// been met in some open slot.
TEST_F(MissionScreens, GoLeadsSomewhereForEachKindThatIsAboutOnePlace) {
  std::set<std::string> kinds;
  for (int completed = 0; completed < allMissions && kinds.size() < 12; ++completed) {
    // Asked anew in each round, because the skip at the end of one can open the next group.
    const int group = game.Get<MissionGroupContextAccessor>().GetActiveGroup();
    auto& missions = game.Get<MissionContextAccessor>();
    for (int slot = 0; missions.IsMissionValid(group, slot); ++slot) {
      auto mission = missions.Get(group, slot);
      const std::string kind = mission->QuorMissionBase().Kind();
      // A mission already achieved is passed over before its kind is noted, so that the kind can
      // still be tried with a later one.
      if (mission->IsGoalAchieved() || !kinds.insert(kind).second) continue;
      game.Do("open Missions");
      game.Do("run 0.3");
      const std::string go = list + "Cards/M" + toText(slot + 1) + "/Front/Go";
      // A category is not about one place, so its card has no Go.
      if (kind.find("Category") != kind.npos) {
        EXPECT_FALSE(game.Sees(go)) << kind;
        continue;
      }
      game.Do("tap " + go);
      EXPECT_FALSE(IsOpen("Missions")) << kind;
      // Serving tables leads the camera to the tables. Kinds about a product open Unlock, and the
      // others, such as UnlockRecipeMission, open the menu.
      if (kind == "ServeTableMission")
        EXPECT_TRUE(game.Get<CameraManager>().IsCameraFollowing(zeph::Registrator::Get("tables")->object()));
      else
        EXPECT_TRUE(IsOpen(kind.find("Product") != kind.npos ? "Unlock" : "Menu")) << kind;
    }
    game.Do("console skip-missions 1");
  }
  EXPECT_EQ(kinds.size(), 12u);
}

TEST_F(MissionScreens, TheBarLeadsToTheNextWorldAndThenToTheGrandPrize) {
  // One short of the 12 that open the next world.
  Skip(11);
  game.Tap(header + "Way/NextWorld");
  EXPECT_THAT(game.Text("NewWorld/Panel/Body/Caption"), HasSubstr("1 to go"));
  game.Tap("NewWorld/Panel/Info");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("InfoProgress/Panel/Body/Done");
  EXPECT_TRUE(game.Shows("NewWorld/Panel/Body/NextWorld"));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("KeepCooking");

  game.Do("console reach-mission 0");
  game.Tap(header + "Cards/M1");
  game.Tap(popup + "Claim");
  EXPECT_TRUE(game.Get<WorldUnlockAccessor>().IsNextWorldUnlocked());
  game.Do("run 1");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("Hooray");
  // After the next world has opened, the bar counts the other 18 of the 30, at whose end the prize
  // waits.
  EXPECT_EQ(game.Text(header + "Way/Progress"), "0/18");
  game.Tap(header + "Way/Prize");
  EXPECT_FALSE(game.Sees("NewWorld/Panel/Body/Claim"));

  Skip(18);
  // Read only after the skip, so that whatever the skipped missions brought is not mistaken for
  // the prize of 50.
  const zeph::BigNum gems = game.Balance("HC");
  game.Tap(header + "Way/List");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  // The prize screen is reached from the list and then from the header's bar, before the claim is
  // tapped.
  game.Tap(list + "Way/Prize");
  game.Tap("NewWorld/Panel/Close");
  game.Tap(header + "Way/Progress");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  TapTwice("NewWorld/Panel/Body/Claim");
  game.Restart();
  game.Do("run 0.5");
  EXPECT_EQ(game.Balance("HC"), gems + 50);
  // The chest must not open again after the restart, and with everything claimed the list no
  // longer shows the way.
  EXPECT_FALSE(game.Sees("Chest/Open"));
  EXPECT_TRUE(game.Shows(header + "Way/Done"));
  game.Tap(header + "Way/List");
  EXPECT_FALSE(game.Shows(list + "Way"));
}

TEST_F(MissionScreens, TheCounterOfTokensDropsInWhileSomeFly) {
  game.Tap(header + "Way/List");
  EXPECT_FALSE(game.Shows("Tokens/Card"));
  game.Do("console fly DT 5");
  game.Do("run 2");
  EXPECT_TRUE(game.Shows("Tokens/Card"));
  // Compared with the balance at this moment and not with a fixed number. The card is gone again
  // 3.5 seconds after the flight began.
  EXPECT_EQ(game.Text("Tokens/Card"), game.Balance("DT").GetReadableName());
  game.Do("run 1.5");
  EXPECT_FALSE(game.Shows("Tokens/Card"));
}
