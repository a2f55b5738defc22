/*
 * Console commands that show, reach, claim and skip missions. The table at the end ties each
 * command to a function, which receives the world's container and the typed words and looks up the
 * accessors it needs on each call. Commands with a SLOT find their mission through Chosen, while
 * List and Skip walk through the slots themselves. A claim that is refused is reported by an
 * exception with a readable text.
 */
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_go_to_system.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/missions/mission_system.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/text.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

int ActiveGroup(Container& world) {
  return world.get<MissionGroupContextAccessor>().GetActiveGroup();
}

// The group is looked up on each call, so the same SLOT can mean another mission once a different
// group is active.
std::shared_ptr<MissionAccessor> Chosen(Container& world, Words& words) {
  return world.get<MissionContextAccessor>().Get(ActiveGroup(world), words.Number("SLOT"));
}

void List(Container& world, Words& words) {
  auto& system = world.get<MissionSystemAccessor>();
  if (!system.MissionsEnabled()) return words.Tell("not enabled");
  const int group = ActiveGroup(world);
  words.Tell("group " + toText(group) + ", " + toText(system.CompletedMissionCount()) + " of " +
             toText(system.TotalNumOfOverridenMissions()) + " completed");
  auto& missions = world.get<MissionContextAccessor>();
  // There is no count to go by here; the first slot that is not valid ends the list.
  for (int slot = 0; missions.IsMissionValid(group, slot); ++slot) {
    auto mission = missions.Get(group, slot);
    // Claimed is asked first, because a claimed mission may still count as reached.
    const char* state = mission->IsRewardClaimed() ? "claimed" : mission->IsGoalAchieved() ? "reached" : "open";
    words.Tell(toText(slot) + " " + state + " " + mission->ProgressText() + "/" + mission->MaxProgressText() + " " +
               mission->GenerateMissionText());
  }
}

void ClaimMission(Container& world, Words& words) {
  if (!Chosen(world, words)->AttemptComplete()) throw std::runtime_error("That mission is open, or was claimed before");
}

void ClaimGroup(Container& world, Words&) {
  if (!world.get<MissionGroupContextAccessor>().Get(ActiveGroup(world)).AttemptCompleteGroup())
    throw std::runtime_error("Not all missions of the group are claimed");
}

/// Always the first that is not claimed yet, and each group that is full by that.
void Skip(Container& world, Words& words) {
  auto& missions = world.get<MissionContextAccessor>();
  world.get<MissionSystem>().Enable();
  // Each round claims at most one mission. With COUNT 3 and two missions left in a group, two
  // rounds finish that group and the third goes on in the next. A COUNT of zero or less does
  // nothing, and the loop ends early when everything is completed.
  for (int left = words.Number("COUNT"); left > 0 && !missions.IsAllMissionsCompleted(); --left) {
    // Fetched anew in each round, since the round before may have completed the group.
    MissionGroupAccessor& group = world.get<MissionGroupContextAccessor>().Get(ActiveGroup(world));
    for (int slot = 0; slot < group.MissionCount(); ++slot) {
      if (!missions.IsMissionValid(group.GroupId(), slot)) continue;
      auto mission = missions.Get(group.GroupId(), slot);
      // A goal is forced only where it is still open, as AttemptComplete refuses open missions.
      if (!mission->IsGoalAchieved()) mission->QuorMissionBase().DebugSetGolReached();
      // A mission claimed earlier refuses, and the search moves on to the next slot; the first
      // that accepts ends the round.
      if (mission->AttemptComplete()) break;
    }
    // Tried after every round, though it has no effect until all missions of the group are
    // claimed. The final group is left out.
    if (!group.IsFinalGroup()) group.AttemptCompleteGroup();
  }
}

// A SLOT is one of the active group, from 0 on.
const GameConsole::Operations operations{
    {"missions", "", List},
    {"enable-missions", "", [](Container& world, Words&) { world.get<MissionSystem>().Enable(); }},
    {"reach-mission", "SLOT",  // until the game is closed
     [](Container& world, Words& words) { Chosen(world, words)->QuorMissionBase().DebugSetGolReached(); }},
    {"claim-mission", "SLOT", ClaimMission},
    {"claim-mission-group", "", ClaimGroup},
    {"skip-missions", "COUNT", Skip},
    {"go-to-mission", "SLOT",
     [](Container& world, Words& words) {
       auto mission = Chosen(world, words);
       words.Tell(std::string(enumName(world.get<MissionGoToSystem>().MissionGoTo(mission->QuorMissionBase()))));
     }},
};

}  // namespace
}  // namespace ladle::world
