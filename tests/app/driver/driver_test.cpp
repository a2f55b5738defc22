#include "app/driver/driver.hpp"

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;
using testing::HasSubstr;
using testing::Not;

namespace {

TEST(Driver, AFatalErrorOpensADialogWhoseButtonBeginsTheGameAnew) {
  TemporaryFolder data;
  Driver driver({.data = data.path(), .content = assetFolders(), .now = {}});
  driver.answer("error 135 no oven");
  driver.answer("run 1");
  EXPECT_THAT(driver.answer("see"), HasSubstr("Try again"));
  EXPECT_THAT(driver.answer("signals SessionReloadStarted"), HasSubstr("\"signals\":[]"));
  driver.answer("tap crash/Panel/Body/Button");
  driver.answer("run 1");
  EXPECT_THAT(driver.answer("signals SessionReloadStarted"), HasSubstr("ZephErrorHandler.SessionReloadStarted"));
  EXPECT_THAT(driver.answer("see"), Not(HasSubstr("Try again")));
}

TEST(Driver, ScenesGiveBackWhatTheyLoadedFromTheCloud) {
  TemporaryFolder data;
  Driver driver(
      {.data = data.path(), .content = {packedFolder() / "carried"}, .cloud = packedFolder() / "cloud", .now = {}});
  driver.answer("run 1");
  EXPECT_THAT(driver.answer("assets"), HasSubstr(R"({"consumer":"Restaurant","holds":{"dish":)"));
  driver.answer("tap hud/Footer/Buttons/Menu");
  driver.answer("run 1");
  EXPECT_THAT(driver.answer("assets"), HasSubstr("UpgradeIcons[Knife]"));
  driver.answer("tap products/Panel/Close");
  driver.answer("run 1");
  EXPECT_THAT(driver.answer("assets"), Not(HasSubstr("UpgradeIcons")));
  driver.answer("close USWorld");
  EXPECT_EQ(driver.answer("assets"), R"({"ok":true,"consumers":[],"loaded":{},"overdue":[]})");
}

TEST(Driver, TimersGoOnWhileThePlayerIsAway) {
  TemporaryFolder data;
  Driver driver({.data = data.path(), .content = assetFolders(), .now = {}});
  driver.answer("console start-timer 7@3 3600");
  driver.answer("away 1800");
  EXPECT_THAT(driver.answer("console timers"), HasSubstr("7@3 1"));
  EXPECT_THAT(driver.answer("console unlock 7@3"), HasSubstr("cannot be unlocked"));
  driver.answer("away 1800");
  EXPECT_THAT(driver.answer("console timers"), HasSubstr("\"lines\":[]"));
  EXPECT_THAT(driver.answer("console unlock 7@3"), HasSubstr("\"ok\":true"));
}

TEST(Driver, TellsWhatTheRulesRefuse) {
  TemporaryFolder data;
  Driver driver({.data = data.path(), .content = assetFolders(), .now = {}});
  for (auto* command : {"console purchase-product dough", "console purchase-recipe soup", "console purchase-cook"})
    EXPECT_THAT(driver.answer(command), HasSubstr("\"ok\":false")) << command;
}

TEST(Driver, FiresSignalsByName) {
  TemporaryFolder data;
  Driver driver({.data = data.path(), .content = assetFolders(), .now = {}});
  driver.answer("signals");
  EXPECT_EQ(driver.answer(R"(fire LevelUpEvent {"PreviousLevel": 3, "CurrentLevel": 4})"), R"({"ok":true})");
  EXPECT_THAT(driver.answer("signals LevelUpEvent"), HasSubstr(R"({"PreviousLevel":3,"CurrentLevel":4})"));
  EXPECT_THAT(driver.answer(R"(fire LevelUpEvent {"Moon": 3})"), HasSubstr("Moon"));
  EXPECT_THAT(driver.answer("fire MoonEvent"), HasSubstr("no signal is declared under the name MoonEvent"));
}

TEST(Driver, TellsANewPlayersState) {
  TemporaryFolder data;
  Driver driver({.data = data.path(), .content = assetFolders(), .now = {}});
  EXPECT_THAT(driver.answer("state world"), HasSubstr(R"({"serializedAmount":"200e0","identifier":"SC"})"));
  EXPECT_THAT(driver.answer("state universe"), HasSubstr(R"({"serializedAmount":"50e0","identifier":"HC"})"));
  EXPECT_THAT(driver.answer("state kitchen"), HasSubstr("\"ok\":false"));
}

}  // namespace
