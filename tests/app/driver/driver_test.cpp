#include <algorithm>
#include <fstream>

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/device/device.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/universe/world_manager.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

TEST(Driver, AFatalErrorOpensADialogWhoseButtonBeginsTheGameAnew) {
  RunningGame game;
  game.Do("error 135 no oven");
  game.Do("run 1");
  EXPECT_THAT(toJson(game.Do("see")), HasSubstr("Try again"));
  EXPECT_THAT(game.Signals("SessionReloadStarted"), IsEmpty());
  game.Tap("crash/Panel/Body/Button");
  EXPECT_EQ(game.Signals("ZephErrorHandler.SessionReloadStarted").size(), 1u);
  EXPECT_THAT(toJson(game.Do("see")), Not(HasSubstr("Try again")));
  EXPECT_THAT(game.TakeFaults(), Contains(HasSubstr("no oven")));
}

TEST(Driver, ScenesGiveBackWhatTheyLoadedFromTheCloud) {
  RunningGame game({.cloud = packedFolder() / "cloud"});
  auto assets = [&] { return toJson(game.Do("assets")); };
  game.Do("run 1");
  EXPECT_THAT(assets(), HasSubstr(R"("holds":{"prefabs/people/party.json":)"));
  game.Tap("Pantry");
  game.Do("close USWorld");
  EXPECT_EQ(assets(), R"({"ok":true,"consumers":[],"loaded":{},"overdue":[]})");
}

TEST(Driver, NoFingerStaysDownWhenTheGameIsPutAway) {
  RunningGame game;
  game.Do("finger 1 down Menu");
  game.Do("run 0.1");
  game.Do("put-away 5");
  EXPECT_THAT(game.Refused("finger 1 up"), HasSubstr("not on the screen"));
  EXPECT_FALSE(game.Sees("Menu/Panel/Close"));
}

TEST(Driver, TimersGoOnWhileThePlayerIsAway) {
  RunningGame game;
  game.Do("console start-timer 7@3 3600");
  game.Restart(1800);
  EXPECT_THAT(toJson(game.Do("console timers")), HasSubstr("7@3 1"));
  EXPECT_THAT(game.Refused("console unlock 7@3"), HasSubstr("cannot be unlocked"));
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("cannot be unlocked")));
  game.Restart(1800);
  EXPECT_THAT(game.Do("console timers")["lines"].items(), IsEmpty());
  game.Do("console unlock 7@3");
}

TEST(Driver, AProductThatArrivesInAnAbsenceIsStartedOnce) {
  RunningGame game;
  for (std::string operation :
       {"add-gold 1e5", "purchase-product-line PL2", "unlock-product lettuce", "purchase-product potato"})
    game.Do("console " + operation);
  ASSERT_THAT(game.Do("console timers")["lines"].items(), testing::Not(IsEmpty()));
  EXPECT_THAT(game.Refused("console purchase-product potato"), HasSubstr("on its way"));
  game.Restart(1800);
  EXPECT_TRUE(game.driver().world().Data().StateData->persistentProductData.Find("potato")->isUnlocked);
  EXPECT_THAT(game.driver().takeErrors(), IsEmpty());
}

TEST(Driver, TellsWhatTheRulesRefuse) {
  RunningGame game;
  EXPECT_THAT(game.Refused("console purchase-product dough"), HasSubstr("too expensive"));
  EXPECT_THAT(game.Refused("console purchase-recipe soup"), HasSubstr("needs others"));
  EXPECT_THAT(game.Refused("console purchase-recipe burger"), HasSubstr("unlocked already"));
  EXPECT_THAT(game.Refused("console purchase-cook"), HasSubstr("TooExpensive"));
  EXPECT_THAT(game.TakeFaults(), ElementsAre("logged: Cannot purchase a cook."));
}

TEST(Driver, FiresSignalsByName) {
  RunningGame game;
  game.Do("signals");
  game.Do(R"(fire LevelUpEvent {"PreviousLevel": 3, "CurrentLevel": 4})");
  EXPECT_EQ(toJson(game.Signals("LevelUpEvent").at(0)), R"({"PreviousLevel":3,"CurrentLevel":4})");
  EXPECT_THAT(game.Refused(R"(fire LevelUpEvent {"Moon": 3})"), HasSubstr("Moon"));
  EXPECT_THAT(game.Refused("fire MoonEvent"), HasSubstr("no signal is declared under the name MoonEvent"));
}

TEST(Driver, RecordsWhatAPlayerWouldHear) {
  TemporaryFolder folder;
  const auto file = folder.path() / "heard.wav";
  RunningGame({.recording = file}).Do("run 3");
  std::ifstream stream(file, std::ios::binary);
  const std::string bytes(std::istreambuf_iterator<char>(stream), {});
  EXPECT_THAT(bytes, testing::StartsWith("RIFF"));
  EXPECT_GT(bytes.size(), 3u * 48000 * 2 * 2);
  EXPECT_GT(std::ranges::count_if(bytes, [](char byte) { return byte != 0; }), 48000) << "the tune has begun";
}

TEST(Driver, HearsWhatAPlayerWould) {
  RunningGame game;
  game.Do("sounds");
  game.Tap("Menu");
  EXPECT_THAT(toJson(game.Do("sounds")), HasSubstr(R"("name":"panel-open")"));
  EXPECT_THAT(toJson(game.Do("sounds")), HasSubstr(R"("sounds":[])"));
}

TEST(Driver, TellsANewPlayersState) {
  RunningGame game;
  EXPECT_THAT(toJson(game.Do("state world")), HasSubstr(R"({"serializedAmount":"200e0","identifier":"SC"})"));
  EXPECT_THAT(toJson(game.Do("state universe")), HasSubstr(R"({"serializedAmount":"50e0","identifier":"HC"})"));
  EXPECT_EQ(game.Balance("HC").ToFloat(), 50);
  game.Refused("state kitchen");
}

TEST(Driver, ACustomerHasNoConsole) {
  {
    RunningGame tester({.build = BuildType::TestRelease});
    tester.Do("run 1");
    EXPECT_TRUE(tester.Sees("DebugUI/Handle"));
  }
  RunningGame game({.build = BuildType::CustomerRelease});
  game.Do("run 1");
  EXPECT_FALSE(game.Sees("DebugUI/Handle"));
  EXPECT_THAT(game.Refused("console add-gold 1000"), HasSubstr("no console"));
}

TEST(Driver, ItsSettingsOutlastARestart) {
  RunningGame game({.locale = "de", .tutorials = Tutorials::Off});
  game.Restart();
  EXPECT_EQ(game.Get<Device>().locale(), "de");
  EXPECT_TRUE(game.Get<const SessionInfo>().AreTutorialsOff());
}

}  // namespace
