// Every way in which the start can fail ends in a dialog with its code.
#include <gmock/gmock.h>

#include "app/driver/command.hpp"
#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/bundles/bundle_system.hpp"
#include "engine/scene/stage.hpp"
#include "foundation/assets/packs_asset_provider.hpp"
#include "game/content/versions/update_stage.hpp"
#include "game/online/authentication/zeph_id_store.hpp"
#include "services/analytics/local_analytics.hpp"
#include "services/config/remote_config.hpp"
#include "services/online/player_id.hpp"
#include "support/full_disk.hpp"
#include "support/refused_file.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace testing;
using versions::UpdateStageFailure;
namespace fs = std::filesystem;

namespace {

template <class T>
Task<T> failing(const Lifetime&) {
  throw std::runtime_error("out of order");
  co_return T();
}

struct FailingUpdate final : Lifetime, versions::IDataDownloadManager {
  explicit FailingUpdate(UpdateStageFailure reason) : reason(reason) {}
  Task<versions::UpdateStageResult> StartUpdateStage(std::string, CancelToken, std::string) override {
    co_return versions::UpdateStageResult{.FinalVersion = {}, .FailureReason = reason};
  }
  UpdateStageFailure reason;
};

struct FailingIdStore final : Lifetime, zeph::IZephIDStore {
  Task<std::optional<std::string>> LoadZephID() override { return failing<std::optional<std::string>>(*this); }
  Task<bool> IsOutOfReach() override { return failing<bool>(*this); }
  Task<bool> SaveZephID(std::string) override { return failing<bool>(*this); }
  Task<> EraseZephID() override { return failing<void>(*this); }
  void Disown(const std::string&) override {}
};

struct FailingConfig final : Lifetime, IRemoteConfig {
  ConfigValue value(std::string_view) const override { return {}; }
  std::vector<std::string> keys(std::string_view) const override { return {}; }
  Task<> setDefaults(Values) override { return failing<void>(*this); }
  Task<> setSettings(Settings) override { return failing<void>(*this); }
  Task<> fetch(std::chrono::seconds) override { return failing<void>(*this); }
  Task<bool> activate() override { return failing<bool>(*this); }
  std::string lastFetchFailure() const override { return {}; }
  Utc fetchTime() const override { return {}; }
};

struct FailingBundles final : zeph::PacksAssetProvider {
  INJECTED(FailingBundles, (BundleSystem & bundles, Stage& stage)) : PacksAssetProvider(bundles, stage) {}
  zeph::SharedTracker<> Initialize(const std::string&, zeph::DownloadCallback, bool, const std::string&) override {
    throw std::runtime_error("out of order");
  }
};

void failingBundles(Driver& driver, Words&, JsonNode&) {
  driver.host().container().unbind<zeph::IAssetProvider>();
  driver.host().container().bind<FailingBundles>().as<zeph::IAssetProvider>();
}

template <class Interface, class Broken, auto... arguments>
void replace(Driver& driver, Words&, JsonNode&) {
  static Broken broken{arguments...};
  driver.host().container().unbind<Interface>();
  driver.host().container().bindInstance<Interface>(broken);
}

void otherProgram(Driver& driver, Words&, JsonNode&) {
  driver.host().container().get<Device>().setAppVersion("1.0002");
}

using Update = versions::IDataDownloadManager;
const Commands commands{
    {"outdated-program", "", replace<Update, FailingUpdate, UpdateStageFailure::InvalidClientBuild>},
    {"failing-update", "", replace<Update, FailingUpdate, UpdateStageFailure::None>},
    {"failing-id-store", "", replace<zeph::IZephIDStore, FailingIdStore>},
    {"failing-config", "", replace<IRemoteConfig, FailingConfig>},
    {"failing-bundles", "", failingBundles},
    {"other-program", "", otherProgram},
};

struct Case {
  const char* name;
  std::vector<int> reported;  // the dialog has the last
  std::vector<std::string> atStart{};
  std::vector<const char*> missing{};  // of the program's files
  BuildType build = BuildType::TestRelease;
};

struct FailedStart : TestWithParam<Case> {};

INSTANTIATE_TEST_SUITE_P(
    Start, FailedStart,
    Values(Case{"NoRemoteConfig", {103, 110, 106}, {"failing-config"}},
           Case{"NoListOfReleases", {105, 106}, {}, {"Data/server-info.json"}},
           Case{"BrokenListsOfReleases", {105, 107, 107}, {"remote server_info_test {"}, {"Data/server-info.json"}},
           Case{"NoReleaseForTheProgram", {108, 122}, {"other-program"}},
           Case{"PickedReleaseIsNowhere",
                {147, 109, 122},
                {R"(remote server_info_development {"versions": [
                {"versionNumber": "9.000000d1.1b1.0001", "universeManifestVersion": "none"}]})"},
                {},
                BuildType::Development},
           Case{"OutdatedProgram", {116}, {"outdated-program"}},
           Case{"NoData", {147, 147, 122}, {"network off"}, {"Data/Universe"}},
           Case{"NoDataForADeveloper", {147, 147, 122}, {"network off"}, {"Data/Universe"}, BuildType::Development},
           Case{"NoBundleManifest", {123}, {"network off"}, {"bundles/manifest.json"}},
           Case{"NoBundleOfTheWorld", {124}, {"network off"}, {"bundles/USWorld.bundle"}},
           Case{"BundlesThrow", {126, 123}, {"failing-bundles"}}, Case{"NoPlayerId", {134}, {"failing-id-store"}},
           Case{"NoSharedBundle", {135}, {"network off"}, {"bundles/interface.bundle"}},
           Case{"UpdateFails", {555}, {"failing-update"}}),
    [](auto& info) { return info.param.name; });

std::string countedErrors(Driver& driver) {
  std::string counted;
  for (auto& event : driver.host().container().get<LocalAnalytics>().posted())
    if (event["event"].text() == "Progression_Initial_Error") counted += event["parameters"]["content"].text();
  return counted;
}

TEST(Start, ReportsThatTheCloudLacksSomethingOnTheDeviceAndGoesOn) {
  for (auto [line, code] :
       {std::pair(R"({"failure": "out of order"})", "100-"), {R"({"status": "Disabled"})", "101-"}}) {
    TemporaryFolder data;
    Driver driver({.data = data.path(),
                   .content = {packedFolder() / "carried"},
                   .cloud = packedFolder() / "cloud",
                   .atStart = {std::string("dependencies ") + line}});
    driver.answer("run 2");
    EXPECT_TRUE(driver.host().isPlaying());
    EXPECT_THAT(driver.answer("text Body/Code"), HasSubstr("\"ok\":false")) << "no dialog lies over the restaurant";
    EXPECT_EQ(countedErrors(driver), code);
  }
}

TEST_P(FailedStart, ShowsItsCodeInThePlayersLanguage) {
  const Case& one = GetParam();
  TemporaryFolder program, data;
  fs::copy(packedFolder() / "carried", program.path(), fs::copy_options::recursive);
  for (const char* file : one.missing) fs::remove_all(program.path() / file);
  Driver driver({.data = data.path(),
                 .content = {program.path()},
                 .cloud = packedFolder() / "cloud",
                 .build = one.build,
                 .locale = "de",
                 .atStart = one.atStart});
  auto text = [&](const std::string& key) {
    return std::string(JsonNode::parse(driver.answer("text Body/" + key))["text"].text());
  };
  driver.answer("run 2");
  const std::string code = toText(one.reported.back());
  EXPECT_EQ(text("Code"), "[Error Code " + code + "]");
  EXPECT_EQ(text("Message"), driver.host().container().get<StringTables>().text("Crash", code, "de"));
  EXPECT_EQ(text("Button"), code == "116" ? "Aktualisieren" : "Noch einmal");

  std::string expected;
  for (int each : one.reported) expected += toText(each) + "-";
  EXPECT_EQ(countedErrors(driver), code == "134" ? "" : expected) << "analytics begins with the player's id";

  if (one.atStart != std::vector<std::string>{"network off"}) return;
  for (const char* command : {"network wifi", "tap Body/Button", "run 1"}) driver.answer(command);
  EXPECT_TRUE(driver.host().isPlaying()) << "the cloud has what the program lacks";
}

TEST(FirstStart, OnAFullDiskSaysSoAndSucceedsOnceThereIsRoom) {
  TemporaryFolder data;
  std::optional<FullDiskAt> full(std::in_place, 4096);
  Driver driver({.data = data.path(), .content = {packedFolder() / "carried"}, .cloud = packedFolder() / "cloud"});
  driver.answer("run 2");
  full.reset();
  EXPECT_THAT(driver.answer("text Body/Code"), HasSubstr("[Error Code 153]"));
  EXPECT_THAT(driver.answer("text Body/Message"), HasSubstr("storage is full"));

  for (const char* command : {"tap Body/Button", "run 1"}) driver.answer(command);
  EXPECT_TRUE(driver.host().isPlaying());
}

TEST(FailedStarts, ThatTheDeviceDoesNotGiveThePlayersIdMakeNobodyNew) {
  for (const char* network : {"network off", "network wifi"}) {
    TemporaryFolder data;
    const Driver::Settings settings{.data = data.path(),
                                    .content = {packedFolder() / "carried"},
                                    .cloud = packedFolder() / "cloud",
                                    .atStart = {network}};
    auto idIn = [](Driver& driver) { return driver.host().container().get<zeph::IZephIDManager>().ZephID(); };
    std::string id, file;
    {
      Driver driver(settings);
      id = idIn(driver);
      file = driver.host().container().get<zeph::ZephIDStore>().GetZephIDStorePath();
    }
    {
      RefusedFile refused(file), backup(file + ".bak");
      Driver driver(settings);
      const bool cloudKnows = std::string(network) == "network wifi";
      EXPECT_EQ(driver.host().isPlaying(), cloudKnows);
      if (cloudKnows)
        EXPECT_EQ(idIn(driver), id);
      else
        EXPECT_THAT(driver.answer("text Body/Code"), HasSubstr("[Error Code 154]"));
    }
    Driver driver(settings);
    EXPECT_EQ(idIn(driver), id);
  }
}

}  // namespace
