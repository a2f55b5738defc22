#include <gmock/gmock.h>

#include "engine/device/preferences.hpp"
#include "flow/interfaces/persistent_data_store_controller.hpp"
#include "kernel/console.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

struct FlowInTheGame : testing::Test {
  FlowInTheGame() {
    content.write("variables/test.json", R"({"greeted": {"$type": "IntSOVariable"}})");
    content.write("graphs/FG_LevelTwo.json", R"({"queueIdentifier": "Main", "flowGraph": {
      "inputFields": [{"name": "Current Level", "selectedType": "System.Int32"}],
      "steps": [
        {"node": "PrintNode", "guid": "hello", "message": "graph: hello"},
        {"node": "WaitNode", "guid": "wait", "seconds": 5},
        {"node": "DataStoreNode", "guid": "count", "variable": "greeted", "scope": "Persistent Data",
         "action": "Write", "writeAction": "Shift", "Input": {"input": "Current Level"}}]}})");
    content.write("graph-triggers/test.json", R"({"graphTriggers": [
      {"eventType": "LevelUpEvent", "targetGraphs": ["FG_LevelTwo"],
       "properties": [{"propertyName": "CurrentLevel", "checkProperty": true, "targetValue": "2"}]},
      {"eventType": "LevelUpEvent", "targetGraphs": ["FG_LevelTwo"], "worldId": "ItalyWorld"}]})");
  }
  Driver::Settings On(const char* device) { return {.data = devices.path() / device, .content = {content.path()}}; }
  /// Leaves on the device "killed" what a kill would on "first".
  void Kill() { fs::copy(devices.path() / "first", devices.path() / "killed", fs::copy_options::recursive); }
  static std::string Stored(RunningGame& game) { return game.Get<Preferences>().text("FlowGraphQueueKey_Main"); }
  static Value Greeted(RunningGame& game) {
    return game.Get<zeph::IPersistentDataStoreController>().GetValue(zeph::PersistentScope::World, "greeted");
  }

  TemporaryFolder content, devices;
  int hellos = 0;
  Subscription listening = console::listen([this](auto, std::string_view line) { hellos += line == "graph: hello"; });
};

TEST_F(FlowInTheGame, AGraphThatWasKilledInAWaitGoesOnThereAndDoesNothingTwice) {
  {
    RunningGame game(On("first"));
    game.Do(R"(fire LevelUpEvent {"CurrentLevel": 3})");
    game.Do("run 2");
    EXPECT_EQ(hellos, 0);
    game.Do(R"(fire LevelUpEvent {"CurrentLevel": 2})");
    game.Do("run 3");
    EXPECT_EQ(hellos, 1);
    EXPECT_THAT(Stored(game), HasSubstr(R"("checkpointGuidList":["wait"])"));
    Kill();
  }
  RunningGame game(On("killed"));
  game.Do("run 3");
  EXPECT_EQ(Greeted(game), Value());
  game.Do("run 4");
  EXPECT_EQ(Greeted(game), Value(2));
  EXPECT_EQ(Stored(game), "");

  game.Restart();
  game.Do("run 10");
  EXPECT_EQ(Greeted(game), Value(2));
  EXPECT_EQ(hellos, 1);
}

TEST_F(FlowInTheGame, WhatAStepWroteIsSavedAtOnce) {
  {
    RunningGame game(On("first"));
    game.Do(R"(fire LevelUpEvent {"CurrentLevel": 2})");
    for (int i = 0; i < 100 && !Greeted(game); ++i) game.Do("run 0.1");
    game.Do("run 0.2");
    EXPECT_EQ(Stored(game), "");
    Kill();
  }
  RunningGame game(On("killed"));
  game.Do("run 8");
  EXPECT_EQ(Greeted(game), Value(2));
}

}  // namespace
