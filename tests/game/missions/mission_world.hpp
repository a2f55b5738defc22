/*
 * Builds a first world in memory from the content documents and the fixed missions, so that rules
 * can be tested without screens. A test constructs it, changes content or record through the
 * helpers if it needs to, calls Start(), and then plays by signals and console commands. Changes
 * meant to be met by loading must come before Start().
 */
#pragma once
#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/json.hpp"
#include "own_missions.hpp"
#include "support/test_world.hpp"

namespace ladle {

/// The first world's rules with its own content but OwnMissions(), for a new player or with the save of another such
/// world.
struct MissionWorld : TestWorld {
  explicit MissionWorld(const std::string& save = "") {
    Content content(assetFolders());
    // Whatever fromJson() reports fails the test. The document itself must exist, as it is
    // dereferenced unchecked.
    auto read = [&](auto& block, const std::string& name) {
      EXPECT_THAT(fromJson(block, *content.document("data/" + name + ".json")), testing::IsEmpty());
    };
    read(economy, "USWorld/ec"), read(looks, "USWorld/vi"), read(state, "USWorld/in");
    read(universeData, "Universe/un"), read(universeState, "Universe/unin");
    missions = OwnMissions();
    isSaveMended = true;
    // Read last, so that the save overrides the initial state from USWorld/in.
    if (!save.empty()) EXPECT_THAT(fromJson(state, save), testing::IsEmpty());
  }

  /// As if the content had changed since the save was written.
  void Port() { initial = std::make_shared<PersistentStateData>(); }
  void Console(std::deque<std::string> line) { Get<world::GameConsole>().Run(std::move(line)); }
  void Skip(int count) {
    Console({"skip-missions", std::to_string(count)});
    loop.frame();
  }
  template <class Signal>
  void Fire(const Signal& signal, int times = 1) {
    for (int i = 0; i < times; ++i) container.signals().fire(signal);
  }
  int Heard(const std::string& signal) const { return int(std::count(signals.begin(), signals.end(), signal)); }

  PersistentMissionData& Record() { return state.persistentMissionData; }
  MissionSystemSettings& Settings() { return missions.missionSystemSettings; }
  // Needs at least one generated group; once the last group has been claimed the list is empty and
  // this must not be called.
  Records<MissionSkeleton>& Slots() { return Record().generatedMissionGroups[0].missions; }
  std::vector<std::string> Identifiers() {
    std::vector<std::string> all;
    for (auto& slot : Slots()) all.push_back(slot.missionIdentifier);
    return all;
  }
  world::MissionGroupAccessor& Group(int id) { return Get<world::MissionGroupContextAccessor>().Get(id); }
  /// Of the active group.
  std::shared_ptr<world::MissionAccessor> Mission(int slot) {
    // The active group is looked up at each call, so the same slot number means another mission
    // once the group has changed.
    return Get<world::MissionContextAccessor>().Get(Record().activeGroup, slot);
  }
  // Forces the goal but then claims in the ordinary way, so a slot that has already been claimed
  // still gives false.
  bool Claim(int slot) {
    auto mission = Mission(slot);
    mission->QuorMissionBase().DebugSetGolReached();
    return mission->AttemptComplete();
  }
};

}  // namespace ladle
