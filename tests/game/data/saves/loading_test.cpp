#include <cerrno>
#include <filesystem>

#include <fcntl.h>
#include <gmock/gmock.h>

#include "foundation/files/crypto.hpp"
#include "foundation/files/file_util.hpp"
#include "player.hpp"
#include "support/full_disk.hpp"
#include "support/refused_file.hpp"

using namespace ladle;
using testing::HasSubstr;
using testing::Not;

static bool areMovesRefused = false;

/// In place of the system's own, also for the standard library.
extern "C" int rename(const char* from, const char* to) noexcept {
  if (!areMovesRefused || std::string_view(to).ends_with("/replacing")) return renameat(AT_FDCWD, from, AT_FDCWD, to);
  errno = EACCES;
  return -1;
}

namespace {

struct Loading : Player, testing::Test {
  Loading() {
    world->persistentCurrencyData = {{{"SC", 7}}};
    universe->persistentCurrencyData = {{{"HC", 7}}};
  }
  /// Saves a world of this level twice, so that there is a backup of the level before.
  void save(int level) {
    world->level = level - 1;
    auto now = saver(world, universe);
    EXPECT_TRUE(finish(now->SaveDataToLocal({})));
    world->level = level;
    EXPECT_TRUE(finish(now->SaveDataToLocal({})));
  }
  void writeEncrypted(const std::string& path, std::string_view json) {
    zeph::FileUtil::Write(path, zeph::Crypto::EncryptText(json, SaveKeys().PersistentStateKey));
  }
  void keepInCloud(const char* field, const std::string& json) {
    loop.run(1);  // nobody is writing any more
    JsonNode fields = JsonNode::object();
    fields.set(field, json);
    finish(store->set("user-data", "account", std::move(fields)));
  }

  std::shared_ptr<PersistentStateData> world = std::make_shared<PersistentStateData>();
  std::shared_ptr<PersistentUniverseStateData> universe = std::make_shared<PersistentUniverseStateData>();
  SavePaths paths = files().Names().GenerateSavePaths("ada", "USWorld");
};

TEST_F(Loading, NewPlayersBeginWithTheInitialState) {
  EXPECT_EQ(loadWorld()->persistentCurrencyData.Find("SC")->Amount(), 200);
  EXPECT_EQ(loadUniverse()->persistentCurrencyData.Find("HC")->Amount(), 50);
  auto asWritten = loader<PersistentStateData>("USWorld");
  EXPECT_EQ(finish(asWritten->LoadPersistentDataAsync({}, WithOverrides::No)), nullptr);
}

TEST_F(Loading, TheCopyThatGotFurtherWinsAndThenTheLaterOne) {
  struct {
    int local, cloud;
    const char *localTime, *cloudTime;
    SaveCopy wanted;
  } cases[] = {
      {12, 11, "01/01/2026 10:00:00", "01/02/2026 10:00:00", SaveCopy::Local},
      {11, 12, "01/02/2026 10:00:00", "01/01/2026 10:00:00", SaveCopy::Remote},
      {5, 5, "01/01/2026 10:00:00", "01/01/2026 10:00:00", SaveCopy::Local},
      {5, 5, "01/01/2026 10:00:00", "01/01/2026 10:00:01", SaveCopy::Remote},
      {5, 5, "12/31/2025 10:00:00", "01/01/2026 10:00:00", SaveCopy::Remote},
      {5, 5, "yesterday", "01/01/2026 10:00:00", SaveCopy::Local},
      {5, 5, "01/01/2026 10:00:00", "99/99/9999", SaveCopy::Local},
  };
  for (auto& one : cases) {
    PersistentStateData local, cloud;
    local.progressionCounter = one.local;
    cloud.progressionCounter = one.cloud;
    local.stateTimeStamp.savedString = one.localTime;
    cloud.stateTimeStamp.savedString = one.cloudTime;
    EXPECT_EQ(SelectPersistentState(cloud, local, log), one.wanted) << one.localTime << ", " << one.cloudTime;
  }

  save(5);
  PersistentStateData cloud;
  cloud.persistentCurrencyData = {{{"SC", 7}}};
  cloud.progressionCounter = 1;
  cloud.level = 9;
  keepInCloud("USWorld", toJson(cloud));
  begin();
  EXPECT_EQ(loadWorld()->level, 9);
  world->progressionCounter = 2;
  save(6);
  EXPECT_EQ(loadWorld()->level, 6);
  keepInCloud("USWorld", "{");
  begin();
  EXPECT_EQ(loadWorld()->level, 6);
}

TEST_F(Loading, DamagedSavesGiveWayToTheirBackupAndAreKept) {
  const std::string whole = toJson(*world);
  std::string wrongNumber = whole;
  wrongNumber.replace(wrongNumber.find("\"level\":1"), 9, "\"level\":\"x\"");
  std::string farther = whole;
  farther.replace(farther.find("\"progressionCounter\":0"), 22, "\"progressionCounter\":2147483647");
  const auto otherKey = zeph::Crypto::EncryptText(whole, SaveKeys().SaveFileKey);
  std::function<void()> damages[] = {
      [&] { std::filesystem::resize_file(paths.file, 1000); },
      [&] { std::filesystem::resize_file(paths.file, 1001); },
      [&] { std::filesystem::resize_file(paths.file, 7); },
      [&] { std::filesystem::resize_file(paths.file, 0); },
      [&] { zeph::FileUtil::Write(paths.file, otherKey); },
      [&] { std::filesystem::remove(paths.file), std::filesystem::create_directories(paths.file + "/folder"); },
      [&] { std::filesystem::remove(paths.file), std::filesystem::create_symlink(paths.file, paths.file); },
      [&] { writeEncrypted(paths.file, whole.substr(0, whole.size() / 2)); },
      [&] { writeEncrypted(paths.file, std::string(100'000, '[')); },
      [&] { writeEncrypted(paths.file, ""); },
      [&] { writeEncrypted(paths.file, "null"); },
      [&] { writeEncrypted(paths.file, R"({"level": 5})"); },
      [&] { writeEncrypted(paths.file, wrongNumber); },
      [&] { writeEncrypted(paths.file, toJson(*universe)); },
      [&] { writeEncrypted(paths.file, toJson(PersistentStateData())); },
      [&] { writeEncrypted(paths.file, farther); },
  };
  for (std::size_t i = 0; i < std::size(damages); ++i) {
    save(5);
    damages[i]();
    log.lines.clear();
    EXPECT_EQ(loadWorld()->level, 4) << i;
    EXPECT_TRUE(std::filesystem::exists(paths.file + ".damaged")) << i;
    EXPECT_THAT(log.lines, HasSubstr("E: USWorld :: A save is damaged and kept as ")) << i;
    EXPECT_EQ(loadWorld()->level, 4) << "the backup has taken the place of the save, " << i;
    std::filesystem::remove_all(folder.path() / "Saves");
  }

  // Where nothing else is left, what can be read is better than nothing.
  save(5);
  writeEncrypted(paths.file, wrongNumber.replace(wrongNumber.find("\"score\":0"), 9, "\"score\":7"));
  std::filesystem::remove(paths.backup());
  EXPECT_EQ(loadWorld()->score, 7);
  std::filesystem::resize_file(paths.file, 100);
  EXPECT_EQ(loadWorld()->score, 0);
}

TEST_F(Loading, AfterAKillBetweenTheTwoMovesTheBackupIsThere) {
  save(5);
  std::filesystem::remove(paths.file);
  EXPECT_EQ(loadWorld()->level, 4);
  EXPECT_TRUE(std::filesystem::exists(paths.file) && std::filesystem::exists(paths.backup()));
}

TEST_F(Loading, ASaveThatWasPutBackLosesAgainstItsBackup) {
  const std::filesystem::path saves = folder.path() / "Saves", old = folder.path() / "old";
  universe->progressionCounter = 1;
  finish(saver(world, universe)->SaveDataToLocal({}));
  std::filesystem::copy(saves, old);
  for (int score : {2, 3}) {
    loop.run(1);
    universe->progressionCounter = universe->score = score;
    finish(saver(world, universe)->SaveDataToLocal({}));
  }
  const SavePaths places = files().Names().GenerateSavePaths("ada", "Universe");
  std::filesystem::copy_file(old / std::filesystem::path(places.file).filename(), places.file,
                             std::filesystem::copy_options::overwrite_existing);
  EXPECT_EQ(loadUniverse()->score, 2);

  // What the game itself has preferred to one that had got further stays, also another device's that is older.
  loop.run(1);
  universe->progressionCounter = universe->score = 1;
  finish(saver(world, universe)->SaveDataToLocal({}));
  EXPECT_EQ(loadUniverse()->score, 1);
  universe->progressionCounter = universe->score = 0;
  universe->stateTimeStamp = {};
  auto written = files().Write({{places, toJson(*universe), true}}, std::make_shared<std::atomic<bool>>(false));
  while (!written.isDone()) loop.frame();
  EXPECT_EQ(loadUniverse()->score, 0);
}

TEST_F(Loading, ASaveThatTheDeviceRefusesIsNeverReplacedByANewOne) {
  save(5);
  store->line().failure = "busy";
  {
    RefusedFile save(paths.file), backup(paths.backup());
    EXPECT_THROW(loadWorld(), SaveOutOfReach);
    EXPECT_THROW(finish(loader<PersistentStateData>("USWorld")->LoadLocalData({}, WithOverrides::No, "")),
                 SaveOutOfReach);
  }
  EXPECT_EQ(loadWorld()->level, 5);

  RefusedFile refused(paths.file);
  EXPECT_EQ(loadWorld()->level, 4);
  EXPECT_TRUE(std::filesystem::is_symlink(paths.file + ".damaged")) << "it is kept, and may be whole";
}

TEST_F(Loading, ASaveThatIsRefusedOnceDoesNotGiveWayToTheCloudsOlderOne) {
  world->level = 3;
  keepInCloud("USWorld", toJson(*world));
  save(5);
  begin();
  {
    RefusedFile save(paths.file), backup(paths.backup());
    EXPECT_THROW(loadWorld(), SaveOutOfReach);
  }
  EXPECT_EQ(loadWorld()->level, 5);

  std::optional<RefusedFile> stumbling(paths.file);
  auto load = loader<PersistentStateData>("USWorld");
  auto loading = load->LoadPersistentDataAsync({}, WithOverrides::Yes);
  loop.run(0.7);
  stumbling.reset();
  EXPECT_EQ(finish(std::move(loading))->level, 5) << "the backup is older, too";
}

TEST_F(Loading, AFullDiskKeepsADamagedSaveWhereItIs) {
  std::string wrongNumber = toJson(*world);
  wrongNumber.replace(wrongNumber.find("\"level\":1"), 9, "\"level\":\"x\"");
  wrongNumber.replace(wrongNumber.find("\"score\":0"), 9, "\"score\":7");
  save(5);
  for (const std::string& file : {paths.file, paths.backup()}) writeEncrypted(file, wrongNumber);
  for (int start = 0; start < 2; ++start) {
    FullDiskAt full(16);
    EXPECT_EQ(loadWorld()->score, 7);
  }
  EXPECT_TRUE(std::filesystem::exists(paths.file) && std::filesystem::exists(paths.backup()));
}

TEST_F(Loading, AKillBetweenTheUniverseAndTheWorldIsMadeGoodByTheNextStart) {
  save(5);
  world->level = 6;
  universe->persistentCurrencyData[0].SetAmount(2);
  auto now = saver(world, universe);
  areMovesRefused = true;
  EXPECT_FALSE(finish(now->SaveDataToLocal({})));
  EXPECT_EQ(loadWorld()->level, 6) << "it is read where it lies";
  areMovesRefused = false;
  EXPECT_EQ(loadUniverse()->persistentCurrencyData.Find("HC")->Amount(), 2);
  EXPECT_EQ(loadWorld()->level, 6);
}

TEST_F(Loading, ADamagedNoteOfWhatIsBeingReplacedKeepsNobodyOut) {
  save(5);
  const std::string endless(300, 'x');
  for (const std::string& note : {endless + '\n' + endless + '\n', '\n' + endless + '\n'}) {
    zeph::FileUtil::Write(files().Names().GenerateJsonDataDirectoryFor_FileName("replacing"), zeph::AsBytes(note));
    EXPECT_EQ(loadWorld()->level, 5);
    EXPECT_TRUE(finish(saver(world, universe)->SaveDataToLocal({})));
  }
}

TEST_F(Loading, TheSaveOfAnotherWorldLosesAlsoAgainstAnOlderCopy) {
  content.worldSave = R"({"persistentRecipeData": [{"identifier": "soup"}, {"identifier": "pie"}]})";
  world->persistentRecipeData = {{"soup"}, {"pie"}};
  world->level = 3;
  keepInCloud("USWorld", toJson(*world));
  world->persistentRecipeData = {{"pizza"}, {"pasta"}};
  world->progressionCounter = 100;
  save(9);
  begin();
  EXPECT_EQ(loadWorld()->level, 3);
}

TEST_F(Loading, OldSavesAreBroughtToTheNewContent) {
  preferences.set("latestVersion", "3.000125d2.14b1.0040");
  content.worldSave = R"({"level": 3, "lastClaimableLevel": 2})";
  save(2);
  std::filesystem::remove(paths.backup());
  writeEncrypted(paths.file,
                 R"({"stateTimeStamp": {"savedString": ""}, "level": 5, "stateDataVersion": "../../../etc"})");
  auto load = loader<PersistentStateData>("USWorld");
  auto ported = finish(load->LoadPersistentDataAsync({}, WithOverrides::Yes));
  EXPECT_TRUE(load->PortRequired());
  EXPECT_EQ(ported->level, 5);
  EXPECT_EQ(ported->lastClaimableLevel, 2);
  EXPECT_EQ(ported->stateDataVersion, "3.000125d2.14b1.0040");

  finish(saver(ported, universe)->SaveDataToLocal({}));
  load = loader<PersistentStateData>("USWorld");
  EXPECT_EQ(finish(load->LoadPersistentDataAsync({}, WithOverrides::Yes))->level, 5);
  EXPECT_FALSE(load->PortRequired());
}

TEST_F(Loading, TheUniverseIsMendedByItsContent) {
  preferences.set("latestVersion", "3.000125d2.14b1.0040");
  EventWorldPassData& pass = content.universe.eventWorldPassData.emplace_back();
  pass.worldIdentifier = "Moon";
  for (int threshold : {10, 20, 30}) pass.eventWorldThresholdDatas.emplace_back().threshold = threshold;
  content.universe.eventWorldPassData.emplace_back(pass).worldIdentifier = "Mars";

  universe->stateDataVersion = "3.000124d2.14b1.0039";
  universe->latestWorld = "Atlantis";
  universe->persistentCurrencyData = {{{"OLD", 5}}, {{"BT", 7}}};
  PersistentEventWorldData& moon = universe->persistentEventWorldData.Add();
  moon.worldIdentifier = "Moon";
  moon.thresholds = {{.threshold = 40, .thresholdSurpassed = true},
                     {.threshold = 20, .freeRewardIsClaimed = true, .thresholdSurpassed = true},
                     {.threshold = 10}};
  finish(saver(world, universe)->SaveDataToLocal({}));

  auto fixed = loadUniverse();
  EXPECT_EQ(toJson(fixed->persistentCurrencyData), toJson(Records<PersistentCurrencyData>{{{"BT", 7}}, {{"HC", 50}}}));
  EXPECT_EQ(fixed->latestWorld, "USWorld");
  EXPECT_TRUE(fixed->shouldTriggerInitialEventDueToGameUpdate);
  auto thresholds = [&](const char* id) {
    std::string text;
    for (auto& one : fixed->persistentEventWorldData.Find(id)->thresholds)
      text += std::to_string(one.threshold) + (one.thresholdSurpassed ? "! " : " ");
    return text;
  };
  EXPECT_EQ(thresholds("Moon"), "10! 20! 30 ");
  EXPECT_EQ(thresholds("Mars"), "10 20 30 ");
}

TEST_F(Loading, AWorldThatIsNewBringsItsFirstSkinsAndLeavesThePlayersOwn) {
  universe->persistentDecorationUnlockData = {"oak", "marble"};
  universe->persistentDecorationPrefsData = {{"floor", 2}};
  finish(saver(world, universe)->SaveDataToLocal({}));

  preferences.set("latestVersion", "3.000125d2.14b1.0040");
  PersistentUniverseStateData initial;
  ASSERT_THAT(fromJson(initial, content.universeSave), testing::IsEmpty());
  initial.persistentDecorationUnlockData = {"oak", "sand"};
  initial.persistentDecorationSpotUnlockData = {"beachFloor"};
  initial.persistentDecorationPrefsData = {{"floor", 1}, {"beachFloor", 1}};
  content.universeSave = toJson(initial);

  auto fixed = loadUniverse();
  EXPECT_THAT(fixed->persistentDecorationUnlockData, testing::ElementsAre("oak", "marble", "sand"));
  EXPECT_THAT(fixed->persistentDecorationSpotUnlockData, testing::ElementsAre("beachFloor"));
  EXPECT_EQ(toJson(fixed->persistentDecorationPrefsData),
            toJson(Records<PersistentDecorationPrefsData>{{"floor", 2}, {"beachFloor", 1}}));
}

TEST_F(Loading, ASaveThatCannotBeBroughtToTheNewContentIsNeverReplaced) {
  finish(saver(world, universe)->SaveDataToLocal({}));
  preferences.set("latestVersion", "3.000125d2.14b1.0040");
  content.universe.currencies.push_back("GOLD");  // which no new player gets
  EXPECT_THROW(loadUniverse(), std::runtime_error);
  content.isHere = false;
  EXPECT_EQ(loadUniverse(), nullptr);
  EXPECT_EQ(loadWorld(), nullptr);
  EXPECT_THAT(log.lines, Not(HasSubstr("damaged")));
}

}  // namespace
