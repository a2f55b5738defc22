#pragma once
#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "engine/scene/boot_scene.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/data/data_loaders.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/saves/local_data_handlers.hpp"
#include "game/data/saves/persistent_data_loader.hpp"
#include "game/data/saves/persistent_user_data_loader.hpp"
#include "game/data/saves/saves_installer.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/data/saves/world_bound_data_saver.hpp"
#include "game/data/session_info.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/values/world_session_identifier.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/json.hpp"
#include "kernel/signals.hpp"
#include "services/documents/document_store.hpp"
#include "services/online/local_player.hpp"
#include "support/finish.hpp"
#include "support/recording_analytics.hpp"
#include "support/recording_logger.hpp"
#include "support/temporary_folder.hpp"

namespace ladle {

/// Content of a universe with one world, in which players begin at level 1 with 200 coins and 50 gems.
class SmallContent final : public IDataLoaderManager,
                           public IUniverseDataLoader,
                           public IWorldDataLoader,
                           public Lifetime {
 public:
  SmallContent() {
    universe.currencies = {"HC", "BT"};
    for (auto* world : {"USWorld", "JPWorld"}) universe.allWorldIdentifiers.emplace_back().identifier = world;
  }
  UniverseData universe;
  std::string universeSave =
      R"({"persistentCurrencyData": [{"currencyValue": {"serializedAmount": "50", "identifier": "HC"}},
                                {"currencyValue": {"serializedAmount": "2", "identifier": "BT"}}]})";
  std::string worldSave =
      R"({"persistentCurrencyData": [{"currencyValue": {"serializedAmount": "200", "identifier": "SC"}}]})";
  bool isHere = true;

 private:
  template <class T>
  DataRequestResult<T> answer(const std::string& json) const {
    if (!isHere) return DataRequestResult<T>::Fail();
    auto record = std::make_shared<T>();
    static_cast<void>(fromJson(*record, json));
    return DataRequestResult<T>::Succeed(LoadSource::Local, record);
  }
  bool ManifestLoaded() const override { return true; }
  Task<ManifestFetchResult> FetchManifest(CancelToken, ManifestFailure) override {
    co_return ManifestFetchResult{true, LoadSource::Local};
  }
  DataHold Hold() override { return {}; }
  void OffloadData() override {}
  IUniverseDataLoader& GetUniverseDataLoader() override { return *this; }
  IWorldDataLoader& GetWorldDataLoader(const std::string&) override { return *this; }
  std::vector<std::string> GetAllWorldIdentifiers() override { return {"USWorld", "JPWorld"}; }
  Task<DataRequestResult<UniverseData>> GetUniverseData(CancelToken, bool) override {
    co_return answer<UniverseData>(toJson(universe));
  }
  Task<DataRequestResult<PersistentUniverseStateData>> GetUniverseInitialData(CancelToken) override {
    co_return answer<PersistentUniverseStateData>(universeSave);
  }
  Task<DataRequestResult<EconomicData>> GetEconomicData(CancelToken) override {
    co_return DataRequestResult<EconomicData>();
  }
  Task<DataRequestResult<VisualData>> GetVisualData(CancelToken) override { co_return DataRequestResult<VisualData>(); }
  Task<DataRequestResult<PersistentStateData>> GetInitialData(CancelToken) override {
    co_return answer<PersistentStateData>(worldSave);
  }
  Task<DataRequestResult<MissionData>> GetMissionData(CancelToken) override {
    co_return DataRequestResult<MissionData>();
  }
};

/// Presses the button of every alert.
struct Alerts final : zeph::IErrorHandler, public Lifetime {
  void FromException(std::exception_ptr, const zeph::ErrorReport&) override {}
  void LogMilestone(const std::string&) override {}
  Task<> Alert(std::string message, std::string button, std::string = {}) override {
    told += message + " [" + button + "]";
    if (pressed) pressed();
    co_return;
  }
  Task<> AlertNoConnection() override { return Alert("No connection", "Try again"); }
  std::string told;
  std::function<void()> pressed;
};

/// A player with his device, an account in the cloud, and all that saves him. The game can be ended and begun anew;
/// work on files is done at once, and told in the next frame.
struct Player {
  struct Boot final : BootScene {
    Completion<> load() override { return ++loads, Completion<>(); }
    int loads = 0;
  };

  explicit Player(std::string id = "ada") : ids(std::move(id)) {
    loop.setBackground(Loop::Background::InStep);
    device.setDataFolder(folder.path());
    begin();
  }
  ~Player() { game->dispose(); }

  void begin() {
    if (game) game->dispose();
    loop.frame();
    game = std::make_unique<Container>();
    game->signals().declare<zeph::SessionReloadStarted>(Audience::Optional);
    game->bindInstance<const Clock>(loop.clock());
    game->bindInstance<const Device>(device);
    game->bindInstance(preferences);
    game->bindInstance<const SessionInfo>(session);
    game->bindInstance(*store);
    game->bindInstance<zeph::IZephLogger>(log);
    game->bindInstance<zeph::IErrorHandler>(alerts);
    game->bindInstance<zeph::IZephIDManager>(ids);
    game->bindInstance<zeph::IAuthenticationManager>(account);
    game->bindInstance<IDataLoaderManager>(content);
    game->bindInstance<BootScene>(boot);
    game->bindInstance<zeph::IAnalyticsManager>(analytics.manager);
    game->bind<zeph::SessionReloader>();
    game->install<SavesInstaller>(SaveKeys());
    game->start();
  }
  IUserDataAccess& document() { return game->get<IUserDataAccess>(); }
  LocalDataHandlers& files() { return game->get<LocalDataHandlers>(); }

  template <class T>
  using LoaderOf = IPersistentDataLoader<T>;
  template <class T>
  Owned<LoaderOf<T>> loader(const std::string& key) {
    return game->make<PersistentUserDataLoader<T>>(UserDataIdentifier{ids.ZephID(), key});
  }
  std::shared_ptr<PersistentStateData> loadWorld(const char* world = "USWorld") {
    return finish(loader<PersistentStateData>(world)->LoadPersistentDataAsync({}, WithOverrides::Yes));
  }
  std::shared_ptr<PersistentUniverseStateData> loadUniverse() {
    return finish(loader<PersistentUniverseStateData>("Universe")->LoadPersistentDataAsync({}, WithOverrides::Yes));
  }
  Owned<WorldBoundDataSaver> saver(std::shared_ptr<PersistentStateData> world,
                                   std::shared_ptr<PersistentUniverseStateData> universe, const char* id = "USWorld") {
    return game->make<WorldBoundDataSaver>(WorldSessionIdentifier{id, ids.ZephID()}, std::move(world),
                                           std::move(universe));
  }

  Loop loop{std::make_unique<VirtualClock>()};
  TemporaryFolder folder;
  HeadlessDevice device;
  Preferences preferences;
  SessionInfo session;
  Owned<DocumentStore> store = makeOwned<DocumentStore>(folder.path() / "cloud/documents", device);
  RecordingLogger log;
  RecordingAnalytics analytics{loop.clock()};
  Alerts alerts;
  zeph::LocalZephID ids;
  zeph::LocalAuthentication account{zeph::AuthUserInfo{"account"}};
  SmallContent content;
  Boot boot;
  std::unique_ptr<Container> game;
};

}  // namespace ladle
