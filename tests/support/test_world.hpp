#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/device/preferences.hpp"
#include "engine/device/string_tables.hpp"
#include "foundation/logging/debug_logger.hpp"
#include "foundation/logging/develop_logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/loop.hpp"
#include "kernel/random.hpp"
#include "kernel/signals.hpp"
#include "services/crashes/crash_reports.hpp"
#include "support/pausable.hpp"
#include "support/printed_amounts.hpp"
#include "support/recording_analytics.hpp"
#include "support/scripted_advertisements.hpp"

namespace ladle {

class Scene;

/// Counts what the game wants to save.
struct CountingSaver final : IWorldBoundDataSaver, Lifetime {
  // Only AsyncSaveData() counts. toServer is the share of saves that was forced to the server: one
  // plain and one forced save give 2 and 1.
  int saves = 0, toServer = 0;
  Task<> AsyncSaveData(SaveOptions options) override {
    ++saves;
    toServer += options.forceToServer;
    co_return;
  }
  // From here on nothing is written or counted, and what has a result reports success, so a caller
  // that waits for a save goes on.
  Task<bool> SaveDataToLocal(LocalSaveOptions) override { co_return true; }
  Task<bool> QueueSaveDataToServer(ServerSaveOptions) override { co_return true; }
  Task<bool> SaveDataToLocalAfterFacebookConnection(const PersistentStateData&, const PersistentUniverseStateData&,
                                                    std::string) override {
    co_return true;
  }
  Task<bool> SaveDataToRemoteAfterFacebookConnection(const PersistentStateData&, std::string) override {
    co_return true;
  }
  void Lock() override {}
  void LockLocal() override {}
  void Unlock() override {}
  void UnlockLocal() override {}
  Task<bool> SettleWithCloud() override { co_return true; }
  void SetLockSaveTimeStamp(bool) override {}
  void SaveTimeStamp() override {}
  void RemoveUserDataAndLock() override {}
  void RemoveUserData() override {}
  void RemoveServerData() override {}
  void RemoveLocalData() override {}
};

/// Remembers what the cloud was told of the player.
struct CloudFields final : IUserDataAccess, Lifetime {
  // By field name, the JSON text of the last value given to UpdateField(); a later value replaces
  // the earlier one.
  std::map<std::string, std::string> fields;
  Task<bool> UpdateField(std::string field, JsonNode value) override {
    fields[field] = toJson(value);
    co_return true;
  }
  // Reports success, but leaves no trace in fields, unlike UpdateField().
  Task<bool> UpdateFields(JsonNode, Unless) override { co_return true; }
  Task<> SetupAccessForCurrentUser(CancelToken, zeph::ForceDownload) override { co_return; }
  void BePatient() override {}
  // An empty object and not an empty optional: there is an answer, and it holds no changes.
  Task<std::optional<JsonNode>> FetchChangesOfOtherDevices() override { co_return JsonNode::object(); }
  Task<bool> RemoveFields(std::vector<std::string>) override { co_return true; }
  Task<bool> RemoveUserData() override { co_return true; }
  // Does not look into fields: even a value just stored by UpdateField() is not read back, and
  // ContainsField() denies it too.
  JsonNode GetField(const std::string&) override { return {}; }
  Task<bool> ContainsField(std::string) override { co_return false; }
  bool IsFieldSettled(const std::string&) const override { return true; }
  bool SettleField(const std::string&) override { return true; }
  void Lock() override {}
  void Unlock() override {}
  bool IsSnapshotValid() const override { return true; }
  Task<JsonNode> GetFieldOfUser(std::string, std::string) override { co_return JsonNode(); }
  Task<std::optional<JsonNode>> FetchFieldsOfUser(std::string) override { co_return JsonNode::object(); }
  Task<> UpdateVersionNumber(std::string) override { co_return; }
  const std::string& CurrentZephUser() const override { return user; }
  Task<> EnsureCurrentUser(std::string, CancelToken) override { co_return; }
  Task<> EnsureLoggedInUser(CancelToken) override { co_return; }
  Task<> WaitForStateChange(CancelToken) override { co_return; }
  // Empty unless the test sets it; CurrentZephUser() hands out a reference to it.
  std::string user;
};

/// The player speaks English, and every text is missing but the units of time.
struct NoTexts final : TextSource {
  std::vector<Locale> locales() override { return {{"en", "English"}}; }
  Table read(const std::string& table, const std::string&) override {
    // Every other table is empty. With these four entries a time span can still be written with
    // its letters, such as "m" for minutes.
    if (table != "Universal UI Table") return {};
    return {{"FSP_secondLetter", "s"}, {"FSP_minuteLetter", "m"}, {"hour", "h"}, {"FSP_dayLetter", "d"}};
  }
};

/// A world without a room: the installers of scenes/rules/, and as much data as it needs to start. Tests change the
/// data, call Start(), and take what they want from the container.
struct TestWorld : universe::IWorldManager {
  TestWorld();

  // Until this has run, the container holds no rules and data is not filled, so Get() and Data()
  // are for afterwards.
  void Start();

  template <class T>
  T& Get() {
    return container.get<T>();
  }
  zeph::BigNum Balance(const std::string& currency);
  void SetBalance(const std::string& currency, zeph::BigNum amount);

  const WorldSessionIdentifier& Identifier() const override { return identifier; }
  int WorldIndex() const override { return 0; }
  glm::vec3 GetGlobalWorldCenter() const override { return glm::vec3(0); }
  bool LoadingComplete() const override { return true; }
  // Setting initial is enough to make the save an old one; Start() then mends it as well.
  bool PortRequired() const override { return initial != nullptr; }
  const universe::DataForWorld& Data() const override { return data; }
  IWorldBoundDataSaver& DataSaver() override { return saver; }
  bool IsActive() const override { return true; }
  void SetActive(bool) override {}
  Subscription BindToWorldState(std::function<void(bool)>) override { return {}; }
  // Taken from the save itself, so a test chooses when the player left by setting
  // state.stateTimeStamp before Start().
  TimeStamp PreviousLoadLastLogOutTimeStamp() const override { return state.stateTimeStamp; }

  EconomicData economy;
  MissionData missions;
  VisualData looks;
  PersistentStateData state;
  std::shared_ptr<const PersistentStateData> initial;  // with one, the save is an old one and is ported
  bool isSaveMended = false;  // first, as the game does at each load; a save made by hand is taken as it is
  UniverseData universeData;
  PersistentUniverseStateData universeState;

  // Declared before log, whose callback appends to logged: the list exists before the first line
  // arrives and outlives the listener.
  std::vector<std::string> logged, signals;  // since the start; signals by their simple names
  Subscription log = console::listen([this](auto, std::string_view text) { logged.emplace_back(text); });
  // Stays above analytics, which takes its clock on construction.
  Loop loop{std::make_unique<VirtualClock>()};
  CountingSaver saver;
  CloudFields document;
  RecordingAnalytics analytics{loop.clock()};
  Owned<ScriptedAdvertisements> ads = makeOwned<ScriptedAdvertisements>();
  RecordingAttribution attribution;
  IdleAdMediation advertisements;
  CrashReports crashes{""};
  zeph::DebugLogger logger;
  Owned<zeph::ZephDevelopLogger> developLogger =
      makeOwned<zeph::ZephDevelopLogger>(logger, zeph::BuildKind::Development);
  Pausable player;
  Preferences preferences;
  // A fixed seed, so that each run draws the same numbers.
  Random random{1};
  StringTables texts{std::make_unique<NoTexts>(), "en"};
  WorldSessionIdentifier identifier{"USWorld", "player"};
  // Filled by Start() with pointers to the fields above, which remain the owners.
  universe::DataForWorld data;
  // Destroyed after the containers below, since members go in reverse order; the installers thus
  // outlive what they were installed into.
  std::shared_ptr<Scene> rules;  // holds the installers
  // The world's container has the universe's as its parent, so it also finds what Start() binds
  // there, and it is destroyed first.
  Container universe, container{&universe};
  Owned<universe::InitialLoaderRegistry> loaders = makeOwned<universe::InitialLoaderRegistry>();
  // Declared last so that they end first: their callbacks use the container and the signals list,
  // which must still exist.
  Subscription hearing, ticking;

 private:
  void InstallRules();
};

}  // namespace ladle
