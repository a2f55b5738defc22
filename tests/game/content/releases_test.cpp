// Releases of the data, through the real start.
#include <fstream>

#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "changed_data.hpp"
#include "game/content/schemas/data_loader_manager.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/universe/world_manager.hpp"
#include "services/config/local_remote_config.hpp"
#include "support/finish.hpp"
#include "support/running_game.hpp"

namespace ladle::versions {
namespace {

namespace fs = std::filesystem;
using namespace testing;

std::vector<fs::path> filesIn(const fs::path& folder, std::string_view named = {}) {
  std::vector<fs::path> files;
  for (auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file() && entry.path().string().find(named) != std::string::npos) files.push_back(entry);
  std::ranges::sort(files);
  return files;
}

/// A player who has come some way with the packed program.
struct Releases : Test {
  Releases() {
    game.Do("console add-gold 5000");
    game.Do("console upgrade-recipe burger 3");
    gold = game.Balance("SC");
    own = Version();
  }

  std::string Version() { return std::string(game.Do("version")["version"].text()); }
  std::string Publish(int adMultiplier) {
    changes.SetAdMultiplier(adMultiplier);
    return std::string(game.Do("publish " + changes.path().string())["version"].text());
  }
  const universe::DataForWorld& Data() { return game.driver().world().Data(); }
  void ExpectHisRestaurant(const std::string& version) {
    ASSERT_NE(game.driver().host().activeWorld(), nullptr);
    EXPECT_EQ(Version(), version);
    EXPECT_EQ(Data().StateData->stateDataVersion, version);
    EXPECT_GE(game.Balance("SC"), gold);  // it has earned a little meanwhile
    EXPECT_FALSE(game.Sees("Body/Button")) << "a dialog is open";
  }
  void ExpectDialog(const std::string& code) {
    EXPECT_EQ(game.driver().host().activeWorld(), nullptr);
    game.Do("run 1");
    EXPECT_TRUE(game.Sees("Body/Button"));
    EXPECT_EQ(game.Text("Body/Code"), "[Error Code " + code + "]");
    EXPECT_THAT(game.TakeFaults(), Contains(HasSubstr("[" + code + "]")));
  }
  /// Does something to the files while the game is closed.
  void Meanwhile(const std::function<void()>& change) {
    Utc now = game.driver().close();
    change();
    game.driver().open(now);
  }
  std::vector<fs::path> CachedFiles() {
    auto files = filesIn(data.path() / "vrs");
    for (auto& file : filesIn(data.path() / "manifest")) files.push_back(file);
    files.push_back(data.path() / "cache");
    return files;
  }

  TemporaryFolder data;
  ChangedData changes;
  RunningGame game{{.data = data.path(), .cloud = packedFolder() / "cloud", .build = BuildType::TestRelease}};
  const fs::path cloud = data.path() / "cloud/eu-store/World Data";
  zeph::BigNum gold;
  std::string own;
};

TEST_F(Releases, ThatAreNewerComeAtTheNextStartAndTheSaveIsPorted) {
  JsonNode economy = ChangedData::Own("USWorld/ec"), looks = ChangedData::Own("USWorld/vi");
  for (JsonNode* list : {economy.find("recipes"), looks.find("recipeVisualData")})
    ChangedData::AddAnother(*list, "pie");
  changes.Put("USWorld/ec", economy);
  changes.Put("USWorld/vi", looks);
  const std::string newer(game.Do("publish " + changes.path().string())["version"].text());
  const std::string burger = toJson(*Data().StateData->persistentRecipeData.Find("burger"));
  EXPECT_THAT(newer, StartsWith("1.000002d"));
  EXPECT_EQ(Version(), own);

  for (const char* network : {"wifi", "off"}) {
    game.Do(std::string("at-start network ") + network);
    game.Restart();
    ExpectHisRestaurant(newer);
    EXPECT_EQ(toJson(*Data().StateData->persistentRecipeData.Find("burger")), burger);
    EXPECT_TRUE(Data().StateData->persistentRecipeData.Find("pie"));
  }
}

TEST_F(Releases, ThatCannotBeHadArePassedOver) {
  Publish(7);
  auto write = [](std::string text) { return [=](const fs::path& file) { std::ofstream(file) << text; }; };
  auto cut = [](const fs::path& file) { fs::resize_file(file, fs::file_size(file) / 2); };
  const std::pair<const char*, std::function<void(const fs::path&)>> faults[] = {
      {"USWorld-", [](const fs::path& file) { fs::remove(file); }},
      {"USWorld-", cut},
      {"USWorld-", write(R"({"worldIdentifier": "USWorld", "manifestVersion": "9", "economicVersion": "../../Saves",
                             "visualVersion": "2", "initialVersion": "3", "missionVersion": "4"})")},
      {"USWorld/ec/", cut},
      {"USWorld/ec/", write(std::string(1 << 20, ' ') + "{}")},
  };
  for (auto& [named, damage] : faults) {
    const fs::path file = filesIn(cloud, named).at(0);
    SCOPED_TRACE(file);
    damage(file);
    game.Restart();
    ExpectHisRestaurant(own);
    game.TakeFaults();
    game.Do("publish " + changes.path().string());  // mends the files
  }
  const std::string newest = Publish(7);
  game.Restart();
  ExpectHisRestaurant(newest);
  EXPECT_EQ(Data().EconomicData->levelRewardedAdMultiplier, 7);
}

TEST_F(Releases, WithoutAStateToBeginInAreNotTaken) {
  changes.write("data/USWorld/in.json", "{\"level\": ");
  game.Do("publish " + changes.path().string());
  game.Restart();
  ExpectHisRestaurant(own);
  EXPECT_THAT(game.TakeFaults(), Contains(HasSubstr("FromJson Exception")));
}

TEST_F(Releases, AreNotWaitedForLongerThanSixSeconds) {
  Publish(7);
  game.Do(R"(at-start cloud {"delay": 1000})");
  game.Restart();
  ExpectHisRestaurant(own);
  EXPECT_THAT(game.TakeFaults(), Contains(HasSubstr("with loadState Cancelled")));
}

TEST_F(Releases, MendTheirCache) {
  const std::string newer = Publish(7);
  game.Restart();
  const std::function<void()> damages[] = {
      [&] { std::ranges::for_each(CachedFiles(), [](auto& file) { fs::resize_file(file, 0); }); },
      [&] { std::ranges::for_each(CachedFiles(), [](auto& file) { fs::resize_file(file, 48); }); },
      [&] {  // each takes the place of the one before
        auto files = CachedFiles();
        files.insert(files.begin(), data.path() / "aside");
        files.push_back(files.front());
        for (std::size_t i = 1; i < files.size(); ++i) fs::rename(files[i], files[i - 1]);
      },
  };
  for (auto& damage : damages) {
    Meanwhile(damage);
    ExpectHisRestaurant(newer);
    EXPECT_EQ(Data().EconomicData->levelRewardedAdMultiplier, 7);
    EXPECT_THAT(game.TakeFaults(), Not(IsEmpty()));
    game.Restart();
    EXPECT_THAT(game.TakeFaults(), IsEmpty());
  }
}

TEST_F(Releases, TakeTheirForerunnersFilesAway) {
  const auto before = CachedFiles();
  const std::string newer = Publish(7);
  game.Restart();
  EXPECT_THAT(CachedFiles(), AllOf(SizeIs(before.size()), Ne(before)));
  game.Do("at-start network off");
  game.Restart();
  ExpectHisRestaurant(newer);
}

TEST_F(Releases, ThatTheDeviceCannotStoreWaitUntilItCan) {
  const std::string newer = Publish(7);
  auto block = [&] {
    fs::remove_all(data.path() / "vrs");
    data.write("vrs", "in the folder's way");
  };
  Meanwhile(block);
  ExpectHisRestaurant(own);
  game.Do("at-start network off");
  game.Restart();
  ExpectHisRestaurant(own);
  EXPECT_THAT(game.TakeFaults(), Contains(HasSubstr("WriteUnitData")));

  game.Do("at-start");
  Meanwhile([&] { fs::remove(data.path() / "vrs"); });
  ExpectHisRestaurant(newer);

  for (auto& file : filesIn(cloud, "/ec/")) fs::remove(file);
  const std::string newest = Publish(8);
  Meanwhile(block);
  ExpectHisRestaurant(newest);  // nothing else can be had
  game.TakeFaults();
}

TEST_F(Releases, AreThereForThePlayersOtherRestaurantsBeforeHeNeedsThem) {
  game.Do("console switch-world ItalyWorld");
  game.Do("run 5");
  const std::string newer = Publish(7);
  game.Restart();
  game.Do("run 15");
  game.Do("network off");
  game.Do("console switch-world USWorld");
  game.Do("run 5");
  ExpectHisRestaurant(newer);
  EXPECT_EQ(Data().EconomicData->levelRewardedAdMultiplier, 7);
}

TEST_F(Releases, NeverGoBackToAnOlderOne) {
  const std::string newer = Publish(7);
  game.Restart();
  game.Do("at-start network off");
  Meanwhile([&] { fs::remove_all(data.path() / "vrs"); });
  ExpectDialog("122");
  game.Do("at-start");
  game.Restart();
  ExpectHisRestaurant(newer);
}

TEST_F(Releases, OfOtherProgramsAndOfNoVersionAreLeftAlone) {
  game.Get<LocalRemoteConfig>().publish("server_info_test", JsonNode::parse(R"({"versions": [
      {"versionNumber": "9.000000d1.1b1.0002"}, {"versionNumber": "new"}, {"versionNumber": ""},
      {"versionNumber": "8.000000d1.1b1.0001", "universeManifestVersion": "../../cache"}]})"));
  game.Restart();
  ExpectHisRestaurant(own);
  EXPECT_THAT(game.TakeFaults(), Each(HasSubstr("anifest")));
}

TEST_F(Releases, WithASlipArePassedOverAndTheLastGoodOneGoesOn) {
  const std::string last = Publish(7);
  game.Restart();
  game.Do("console skip-missions 11");
  const std::string missions = toJson(Data().StateData->persistentMissionData);
  const std::string gems = game.Balance("HC").GetReadableName();
  auto expectLast = [&] {
    game.Restart();
    ExpectHisRestaurant(last);
    EXPECT_EQ(toJson(Data().StateData->persistentMissionData), missions);
    EXPECT_EQ(game.Balance("HC").GetReadableName(), gems);
    EXPECT_THAT(game.Get<const PersistentUniverseStateData>().unlockedWorlds, ElementsAre("USWorld"));
    game.TakeFaults();
  };

  auto rename = [](const char* field) {
    return [=](JsonNode& data) { data.set(std::string(field) + "s", data[field]), data.remove(field); };
  };
  auto misspell = [](JsonNode& data) { data.find("currencies")->items().front() = "SCC"; };
  const std::pair<const char*, std::function<void(JsonNode&)>> slips[] = {
      {"USWorld/mi", rename("missionSystemSettings")},
      {"Universe/un", rename("currencies")},
      {"Universe/un", misspell},
      {"USWorld/ec", misspell},
      {"USWorld/ec", rename("customers")},
      {"USWorld/ec", [](JsonNode& data) { data.find("recipes")->items().front().set("identifier", "burgr"); }},
      {"Universe/un",
       [](JsonNode& data) { data.find("allWorldIdentifiers")->items().front().set("identifier", "USWorl"); }},
      {"USWorld/ec", [&](JsonNode& data) { rename("stockByThreshold")(data.find("products")->items().front()); }},
      {"USWorld/ec",
       [](JsonNode& data) { data.find("productLines")->items().front().set("producedProducts", JsonNode::list()); }},
  };
  for (auto& [unit, slip] : slips) {
    SCOPED_TRACE(unit);
    JsonNode misspelt = ChangedData::Own(unit);
    slip(misspelt);
    changes.Put(unit, misspelt);
    game.Do("publish " + changes.path().string());
    expectLast();
    changes.Put(unit, ChangedData::Own(unit));
  }
  // In the list itself. All that it had before is gone, too.
  JsonNode list = JsonNode::parse(
      R"({"versions": [{"versionNumber": "9.000000d1.1b1.0001", "activeWorlds": [], "universeManifestVersion": ""}]})");
  list.find("versions")
      ->items()
      .front()
      .set("universeManifestVersion", game.Get<versions::DataLoaderManager>().GetUniverseDataLoader().Version());
  for (const JsonNode& published : {list, JsonNode("{\"versions\": [")}) {
    game.Get<LocalRemoteConfig>().publish("server_info_test", published);
    expectLast();
  }
}

TEST_F(Releases, WithASlipElsewhereTakeNoDishFromHisOtherRestaurant) {
  auto burger = [&] { return Data().StateData->persistentRecipeData.Find("burger")->currentLevelState; };
  const int level = burger();
  game.Do("console switch-world ItalyWorld");
  game.Do("run 5");
  JsonNode misspelt = ChangedData::Own("USWorld/ec");
  misspelt.find("recipes")->items().front().set("identifier", "burgr");
  for (const JsonNode& economy : {misspelt, ChangedData::Own("USWorld/ec")}) {
    changes.Put("USWorld/ec", economy);
    game.Do("publish " + changes.path().string());
    game.Restart();
    game.Do("console switch-world USWorld");
    game.Do("run 5");
    game.TakeFaults();
  }
  EXPECT_EQ(burger(), level);
}

TEST_F(Releases, SurviveBeingClosedAtAnyMomentOfTheirArrival) {
  const std::string newer = Publish(7);
  Meanwhile([&] {
    for (int frames = 1;; ++frames) {
      Host::Settings settings;
      settings.data = data.path();
      settings.content = {packedFolder() / "carried"};
      settings.cloud = packedFolder() / "cloud";
      settings.background = Loop::Background::InStep;
      settings.session.buildType = BuildType::TestRelease;
      Host host(std::make_unique<VirtualClock>(), settings);
      for (int i = 0; i < frames; ++i) host.loop().frame();
      if (host.container().get<Preferences>().text("latestVersion") == newer) break;
      ASSERT_LT(frames, 100);
    }
  });
  ExpectHisRestaurant(newer);
}

TEST_F(Releases, FetchAUnitOnceForAllWhoAskAndAgainAfterAFailure) {
  Publish(7);
  game.Restart();
  IWorldDataLoader& loader = game.Get<IDataLoaderManager>().GetWorldDataLoader("USWorld");
  loader.OffloadData();
  fs::remove_all(data.path() / "vrs");
  EXPECT_THROW(finish(loader.GetEconomicData({})), std::runtime_error);
  EXPECT_EQ(finish(loader.FetchManifest({})).Source, LoadSource::Local);

  game.Do(R"(cloud {"delay": 7})");
  EXPECT_FALSE(finish(loader.GetEconomicData({})).Success);
  // The line lets the file through once.
  const auto size = fs::file_size(filesIn(cloud, "/ec/").at(0));
  game.Do(R"(cloud {"delay": 1, "bytesUntilCut": )" + toText(size) + "}");
  CancelSource impatient;
  auto first = loader.GetEconomicData(impatient.token()), second = loader.GetEconomicData({}),
       third = loader.GetEconomicData({});
  impatient.cancel();
  EXPECT_FALSE(finish(std::move(first)).Success);
  auto a = finish(std::move(second)), b = finish(std::move(third));
  ASSERT_TRUE(a.Success && b.Success);
  EXPECT_EQ(a.Source, LoadSource::Remote);
  EXPECT_NE(a.Data, b.Data);
}

TEST(PlainFiles, LieOverThePackedOnesAndNeverMeetAnOldCache) {
  ChangedData changes;
  RunningGame game({.content = {changes.path()}, .cloud = packedFolder() / "cloud"});
  for (int multiplier : {7, 8}) {
    changes.SetAdMultiplier(multiplier);
    game.Restart();
    EXPECT_EQ(game.driver().world().Data().EconomicData->levelRewardedAdMultiplier, multiplier);
  }
}

}  // namespace
}  // namespace ladle::versions
