// What a player owns is there at the next start, whatever has happened to his files.
#include <filesystem>
#include <functional>

#include <gmock/gmock.h>

#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_file_name.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/saves/save_trouble.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/text.hpp"
#include "support/popups.hpp"
#include "support/refused_file.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

/// A player who has bought out of the list's order, and has reached a level and some gems.
struct Saves : testing::Test {
  Saves() {
    for (auto* operation : {"add-gold 1000", "purchase-product-line PL2", "upgrade-product tomato", "add-gem 499"})
      game.Do(std::string("console ") + operation);
    game.Do("console add-currency XP 50");  // for one level: each pays with its popup
    game.Do("run 7");
    RestartUngreeted(game, 0);
    level = World().level;
    gems = game.Balance("HC");
    auto& names = game.Get<DataFileName>();
    const std::string& user = game.driver().world().UserIdentifier();
    world = names.GenerateSavePaths(user, "USWorld");
    universe = names.GenerateSavePaths(user, "Universe");
  }
  PersistentStateData& World() { return *game.driver().world().Data().StateData; }

  /// Leaves, lets something happen to the files, and comes back.
  void RestartAfter(const std::function<void()>& happening) {
    Utc left = game.driver().close();
    happening();
    game.driver().open(left);
    game.Do("run 0.1");
  }
  /// From now on the cloud has nothing to help with.
  void LoseCloud() {
    game.driver().world().DataSaver().RemoveServerData();
    game.Do("run 1");
    game.Do(R"(documents {"isSilent": true})");
  }
  void ExpectProgress() {
    EXPECT_EQ(World().level, level);
    EXPECT_EQ(game.Balance("HC"), gems);
    for (auto& error : game.driver().takeErrors())
      EXPECT_THAT(error, testing::AnyOf(HasSubstr("A save is damaged"), testing::StartsWith("Reading ")));
  }
  static void Change(const std::string& file, const std::function<void(JsonNode&)>& change) {
    const std::string key = SaveKeys().PersistentStateKey;
    JsonNode save = JsonNode::parse(zeph::Crypto::DecryptText(zeph::FileUtil::Read(file), key));
    change(save);
    zeph::FileUtil::Write(file, zeph::Crypto::EncryptText(toJson(save), key));
  }

  TemporaryFolder data;
  RunningGame game{{.data = data.path(), .tutorials = Tutorials::Off}};
  fs::path folder = data.path() / "Saves";
  SavePaths world, universe;
  int level = 0;
  zeph::BigNum gems;
};

TEST_F(Saves, TheCloudsCopyGivesEachProductItsOwn) {
  auto owned = [this] {
    std::string text = toJson(World().persistentProductLineData) + toJson(World().persistentRecipeData);
    for (auto& product : World().persistentProductData)
      if (product.isUnlocked) text += product.identifier + toText(product.currentLevelState);
    return text + toJson(World().recipesAtDeck);
  };
  const std::string before = owned();
  ASSERT_THAT(before, HasSubstr("tomato2"));
  RestartAfter([&] { fs::remove_all(folder); });
  EXPECT_EQ(owned(), before);
  World().stateDataVersion = "0.000001d0.0b0.0001";
  game.Restart();
  EXPECT_EQ(owned(), before) << "after a port";
  ExpectProgress();
}

TEST_F(Saves, AGameThatBeganWithoutTheCloudGivesWayToIt) {
  std::optional<RefusedFile> cloud;
  RestartAfter([&] {
    fs::remove_all(folder);
    cloud.emplace(data.path() / "cloud/documents");
  });
  ASSERT_EQ(World().level, 1);
  for (int i = 0; i < 20; ++i) game.Do("console add-gem 1");  // gets further than the cloud's universe
  game.Do("run 1");
  game.driver().takeErrors();

  cloud.reset();
  game.Do("console add-gold 1000");
  game.Do("console purchase-product-line PL2");
  game.Do("run 20");
  ExpectProgress();
}

TEST_F(Saves, FilesThatCannotBeReadAtOneStartAreThereWithTheNext) {
  game.driver().world().DataSaver().AsyncSaveData({.forceToServer = true}).forget();
  game.Do("run 2");
  game.Do("network off");
  for (int i = 0; i < 5; ++i) game.Do("console add-gem 10");
  game.Do("run 2");
  gems = game.Balance("HC");
  std::optional<RefusedFile> refused[2];
  RestartAfter([&] {
    refused[0].emplace(universe.file);
    refused[1].emplace(universe.backup());
  });
  game.Do("run 1");
  EXPECT_EQ(game.Text("Body/Code"), "[Error Code 154]");
  EXPECT_THAT(game.TakeFaults(), testing::Not(testing::IsEmpty()));
  for (auto& file : refused) file.reset();
  game.Tap("Body/Button");
  game.Do("run 5");
  ExpectProgress();
}

TEST_F(Saves, WhatWasRemovedDuringACloudSaveStaysAway) {
  game.Do(R"(documents {"delay": 0.5})");
  auto& saver = game.driver().world().DataSaver();
  saver.QueueSaveDataToServer({}).forget();
  game.Do("run 0.3");
  saver.RemoveUserDataAndLock();
  game.Do("run 10");
  game.Restart();
  EXPECT_EQ(World().level, 1);
  EXPECT_LT(game.Balance("HC"), 499);
}

TEST_F(Saves, AManagerHiredInTheLastSecondOfAnotherIsThereAtTheNextStart) {
  game.Do("console hire-manager 1 8");
  game.Do("run 59.5");
  game.Do("console hire-manager 60 8");
  game.Do("run 10");
  game.Restart();
  EXPECT_GT(game.Get<world::OfflineEarningAccessor>().GetRemainingManagerHour(), std::chrono::minutes(59));
}

TEST_F(Saves, AnyFileMayBeEmptiedCutOrSwapped) {
  ASSERT_GT(level, 1);
  LoseCloud();
  TemporaryFolder sound;
  RestartAfter([&] { fs::copy(folder, sound.path()); });
  std::vector<fs::path> names;
  for (auto& file : fs::directory_iterator(sound.path())) names.push_back(file.path().filename());
  ASSERT_EQ(names.size(), 6u);  // two saves and the player id, each with its backup

  auto survives = [&](const std::string& what, const std::function<void()>& damage) {
    SCOPED_TRACE(what);
    LoseCloud();
    RestartAfter([&] {
      fs::remove_all(folder);
      fs::copy(sound.path(), folder);
      damage();
    });
    ExpectProgress();
  };
  for (auto& name : names) {
    const fs::path file = folder / name;
    survives("emptied " + name.string(), [&] { fs::resize_file(file, 0); });
    survives("cut " + name.string(), [&] { fs::resize_file(file, fs::file_size(file) / 2); });
    for (auto& other : names) {
      if (other <= name) continue;
      survives("swapped " + name.string() + " and " + other.string(), [&] {
        fs::copy(sound.path() / other, file, fs::copy_options::overwrite_existing);
        fs::copy(sound.path() / name, folder / other, fs::copy_options::overwrite_existing);
      });
    }
  }
}

TEST_F(Saves, WhatIsWellFormedButWrongIsRefusedOrBroughtIntoRange) {
  struct Case {
    const SavePaths& save;
    const char *field, *value;
  };
  for (auto [save, field, value] : std::initializer_list<Case>{
           {universe, "latestWorld", R"("Atlantis")"},
           {universe, "persistentCurrencyData", "[]"},
           {world, "persistentCurrencyData", "[]"},
           {world, "stateTimeStamp", R"({"savedString": "yesterday"})"},
           {world, "persistentCooksData", R"({"ownedAmount": 2147483647})"},
       }) {
    SCOPED_TRACE(field);
    LoseCloud();
    RestartAfter([&] { Change(save.file, [&](JsonNode& json) { json.set(field, JsonNode::parse(value)); }); });
    ExpectProgress();
  }

  World().persistentRecipeData[0].currentLevelState = std::numeric_limits<int>::max();
  game.Restart();
  EXPECT_EQ(World().persistentRecipeData[0].currentLevelState,
            game.driver().world().Data().EconomicData->recipes[0].levelStateCount);
}

TEST_F(Saves, FromBeforeTutorialsEventsAndRanksGetWhatThoseNeed) {
  LoseCloud();
  RestartAfter([&] {
    auto age = [](JsonNode& save, std::initializer_list<const char*> lists) {
      save.set("stateDataVersion", "1.000000d1.0b1.0000");
      for (auto* list : lists) save.set(list, JsonNode::list());
    };
    Change(world.file, [&](JsonNode& save) { age(save, {"persistentTutorialData"}); });
    Change(universe.file, [&](JsonNode& save) {
      age(save, {"persistentEventWorldData", "persistentWeeklyEventData", "persistentDecorationUnlockData"});
      save.remove("leaderboardData");
    });
  });
  ExpectProgress();
  const auto& now = game.driver().world().Data();
  const auto& shared = game.Get<const PersistentUniverseStateData>();
  EXPECT_EQ(World().persistentTutorialData.size(), now.EconomicData->tutorials.tutorialAddresses.size());
  EXPECT_FALSE(shared.persistentEventWorldData.Require("PRWorld")->thresholds.empty());
  EXPECT_TRUE(shared.shouldTriggerInitialEventDueToGameUpdate);
  EXPECT_THAT(shared.persistentDecorationUnlockData, testing::Contains("beachTablesShabby"));
  EXPECT_THAT(shared.leaderboardData.name, testing::StartsWith("chef_"));
  EXPECT_EQ(shared.leaderboardData.worldId, "USWorld");
}

TEST_F(Saves, ThePlayerIsToldOnceOfADiskThatTakesNothingAndLosesNothing) {
  LoseCloud();
  std::optional<RefusedFile> refused(universe.dummy);
  game.Do("console add-currency HC 10");
  game.Do("console upgrade-product tomato");
  game.Do("run 2");
  gems = game.Balance("HC");
  EXPECT_THAT(game.Text("Body/Reason"), HasSubstr("could not write"));
  EXPECT_THAT(game.TakeFaults(), testing::IsEmpty());
  game.Tap("Understood");
  game.Do("run 20");
  EXPECT_FALSE(game.Shows("Understood"));

  game.Get<Clock>().setScale(0);  // so that nothing happens that would be saved anyway
  game.Do("run 6");
  refused.reset();
  game.Do("run 6");
  EXPECT_FALSE(game.Get<SaveTrouble>().IsOn());
  game.driver().world().DataSaver().Lock();  // as good as a kill
  game.Restart();
  ExpectProgress();
}

TEST_F(Saves, AWarningThatWentUnreadComesAgain) {
  RefusedFile refused(universe.dummy);
  game.Do("sleep 400");
  game.Do("run 5");
  EXPECT_TRUE(game.Shows("Understood"));
  game.driver().takeErrors();
}

TEST_F(Saves, TheGameStartsOnADiskThatTakesNothing) {
  std::optional<RefusedFile> refused;
  RestartAfter([&] {
    fs::remove_all(data.path() / "cloud");
    refused.emplace(universe.dummy);
  });
  game.Do("console upgrade-product tomato");
  game.Do("run 7");
  EXPECT_TRUE(game.Sees("Understood"));
  game.driver().close();
  game.driver().takeErrors();  // of the cloud
}

}  // namespace
