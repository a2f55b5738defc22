/*
 * Runs a game without screen or content that marks its state with a save number, writes it, and
 * goes on to the next number until it is killed. Each life first checks the cloud and then the
 * device against the numbers that the last one left in the shared diary, and only then begins to
 * save. The marking also serves to rebuild the state expected for a number, so a torn or mixed
 * state shows as a difference. Failures travel as exceptions up to the outermost task, which
 * leaves their text in the diary.
 */
#include "app/power_cuts/saving_game.hpp"

#include <chrono>
#include <cstring>
#include <thread>
#include <vector>

#include "app/power_cuts/bad_disk.hpp"
#include "app/power_cuts/save_cuts.hpp"
#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/data_loaders.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/persistent_user_data_loader.hpp"
#include "game/data/saves/saves_installer.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/data/saves/world_bound_data_saver.hpp"
#include "game/data/session_info.hpp"
#include "game/data/universe_data.hpp"
#include "kernel/clock.hpp"
#include "kernel/text.hpp"
#include "services/documents/document_store.hpp"
#include "services/online/local_player.hpp"

namespace ladle {
namespace {

// SaveCuts::worlds counts from the front of this list, so it must be 1 or 2.
constexpr const char *worldNames[] = {"USWorld", "JPWorld"}, *version = "1.000001d0.0b1.0001";

// A save's number is also the gems spent: save 12 leaves 999,988.
constexpr int gemsAtFirst = 1'000'000;

/// Players begin with nothing but gems.
class NoContent final : public IDataLoaderManager,
                        public IUniverseDataLoader,
                        public IWorldDataLoader,
                        public Lifetime {
  template <class T>
  static DataRequestResult<T> nothing() {
    return DataRequestResult<T>::Succeed(LoadSource::Local, std::make_shared<T>());
  }
  bool ManifestLoaded() const override { return true; }
  Task<ManifestFetchResult> FetchManifest(CancelToken, ManifestFailure) override {
    co_return ManifestFetchResult{true, LoadSource::Local};
  }
  DataHold Hold() override { return {}; }
  void OffloadData() override {}
  IUniverseDataLoader& GetUniverseDataLoader() override { return *this; }
  IWorldDataLoader& GetWorldDataLoader(const std::string&) override { return *this; }
  std::vector<std::string> GetAllWorldIdentifiers() override { return {}; }
  Task<DataRequestResult<UniverseData>> GetUniverseData(CancelToken, bool) override {
    auto universe = nothing<UniverseData>();
    universe.Data->currencies = {"HC"};
    universe.Data->allWorldIdentifiers.emplace_back().identifier = worldNames[0];
    co_return universe;
  }
  Task<DataRequestResult<PersistentUniverseStateData>> GetUniverseInitialData(CancelToken) override {
    auto universe = nothing<PersistentUniverseStateData>();
    universe.Data->persistentCurrencyData = {{{"HC", gemsAtFirst}}};
    co_return universe;
  }
  Task<DataRequestResult<PersistentStateData>> GetInitialData(CancelToken) override {
    co_return nothing<PersistentStateData>();
  }
  Task<DataRequestResult<EconomicData>> GetEconomicData(CancelToken) override {
    co_return DataRequestResult<EconomicData>::Fail();
  }
  Task<DataRequestResult<VisualData>> GetVisualData(CancelToken) override {
    co_return DataRequestResult<VisualData>::Fail();
  }
  Task<DataRequestResult<MissionData>> GetMissionData(CancelToken) override {
    co_return DataRequestResult<MissionData>::Fail();
  }
};

struct NoDialogs final : zeph::IErrorHandler, Lifetime {
  void FromException(std::exception_ptr, const zeph::ErrorReport&) override {}
  void LogMilestone(const std::string&) override {}
  Task<> Alert(std::string, std::string, std::string) override { co_return; }
  Task<> AlertNoConnection() override { co_return; }
};

/// A kill may cost a save, but never leaves anything that the log calls an error.
class Listener final : public zeph::IZephLogger {
 public:
  explicit Listener(Diary& diary) : diary_(diary) {}
  void D(std::string_view, zeph::LogArguments) override {}
  void I(std::string_view text, zeph::LogArguments, std::exception_ptr) override {
    if (text.find("Backup data found") != text.npos) diary_.usedBackup = true;
  }
  void W(std::string_view, zeph::LogArguments, std::exception_ptr) override {}
  // Only kept here; check() and live() turn it into an exception. A later error replaces an
  // earlier one.
  void E(std::string_view text, zeph::LogArguments, std::exception_ptr) override { fault = text; }
  void EnableConsoleLogs(bool) override {}
  bool IsConsoleLoggingEnabled() const override { return false; }
  std::string ReadLogs() override { return {}; }
  std::string GetLastLog() override { return {}; }
  std::map<std::string, std::string> GetLastLogs(int) override { return {}; }
  void SendLogs() override {}

  std::string fault;

 private:
  Diary& diary_;
};

// A state says in every corner, and over tens of kilobytes, which save it is. With each save a world buys one thing
// for one of the universe's gems: it has as many things as its number says.

void mark(PersistentStateData& state, int number) {
  // The same number 3,000 times over makes the text long, so a file put together from two saves
  // would show both numbers somewhere.
  state.progressionCounter = state.level = state.score = number;
  state.stateDataVersion = version;
  state.persistentDecorationSpotSheenData.assign(3'000, toText(number));
}
void mark(PersistentUniverseStateData& state, int number) {
  state.progressionCounter = state.score = state.dailyRewardsClaimed = number;
  state.stateDataVersion = version;
  state.latestWorld = worldNames[0];
  state.persistentCurrencyData = {{{"HC", gemsAtFirst - number}}};
  state.persistentDecorationUnlockData.assign(3'000, toText(number));
}
template <class T>
void mustBeWhole(const T& state) {
  T whole;
  // Nothing has been saved yet: the state is the initial one, which carries no marks.
  if (state.progressionCounter == 0) return;
  mark(whole, state.progressionCounter);
  // The number does not determine these, so they are taken over and thus left out of the
  // comparison.
  whole.stateTimeStamp = state.stateTimeStamp;
  if constexpr (std::is_same_v<T, PersistentUniverseStateData>) whole.savedTogether = state.savedTogether;
  if (toJson(state) != toJson(whole)) throw std::runtime_error("a state is not whole: " + toJson(state).substr(0, 300));
}

class SavingGame final : public Lifetime {
 public:
  SavingGame(const SaveCuts& cuts, Diary& diary)
      : cuts_(cuts),
        diary_(diary),
        listener_(diary),
        store_(makeOwned<DocumentStore>((cuts.data / "cloud/documents").string(), device_)) {
    device_.setDataFolder(cuts.data.string());
    store_->line().delay = 0;
    preferences_.set("latestVersion", version);
    game_.bindInstance<const Clock>(Loop::current().clock());
    game_.bindInstance<const Device>(device_);
    game_.bindInstance(preferences_);
    game_.bindInstance<const SessionInfo>(session_);
    game_.bindInstance(*store_);
    game_.bindInstance<zeph::IZephLogger>(listener_);
    game_.bindInstance<zeph::IErrorHandler>(dialogs_);
    game_.bindInstance<zeph::IZephIDManager>(player_);
    game_.bindInstance<zeph::IAuthenticationManager>(account_);
    game_.bindInstance<IDataLoaderManager>(content_);
    game_.install<SavesInstaller>(SaveKeys());
    game_.start();
  }

  // Both checks compare what the last life left with the diary, so they must come before the first
  // save changes either.
  Task<> live() {
    co_await checkCloud();
    co_await loadAll();
    std::vector<Owned<WorldBoundDataSaver>> savers;
    for (std::size_t i = 0; i < worlds_.size(); ++i)
      savers.push_back(game_.make<WorldBoundDataSaver>(WorldSessionIdentifier{worldNames[i], player_.ZephID()},
                                                       worlds_[i], universe_));

    // Not before loading is over: refusals are meant for saves, and a failed read could look like
    // a lost state.
    refuseOneIn(cuts_.refusals);
    // Goes on from what was loaded, not from what was begun: if save 12 was lost and 11 came back,
    // 12 is made again.
    for (int number = universe_->progressionCounter + 1;; ++number) {
      // Worlds take turns. With two of them, after save 7 the first has 3 things (from 2, 4, 6)
      // and the second 4 (from 1, 3, 5, 7), together the 7 gems that are gone.
      const std::size_t buyer = std::size_t(number) % worlds_.size();
      mark(*universe_, number);
      mark(*worlds_[buyer], worlds_[buyer]->progressionCounter + 1);
      // Every third number goes to the cloud, which is why cutPowerOfSaves() gets the count of
      // cloud saves as cloudDone / 3.
      bool isForCloud = number % 3 == 0 && cuts_.refusals == 0;
      if (isForCloud) diary_.cloudBegun = number;
      // begun is set before the first write and done after the last. A kill in between leaves,
      // say, 12 and 11, and the next start may then load either.
      diary_.begun = number;
      diary_.isSaving = true;
      std::vector<Task<bool>> local, cloud;
      for (std::size_t i = 0; i < savers.size(); ++i) {
        auto& saver = savers[(buyer + i) % savers.size()];
        local.push_back(saver->SaveDataToLocal({}));
        if (isForCloud) cloud.push_back(saver->QueueSaveDataToServer({}));
      }
      bool areWritten = true;
      // &= waits for each save even after one has failed, where && would skip the rest.
      for (auto& save : local) areWritten &= co_await std::move(save);
      // With refusals a failed save is no fault: done stays at 11 while begun is 12, and the next
      // round tries 13.
      if (areWritten)
        diary_.done = number;
      else if (cuts_.refusals == 0)
        throw std::runtime_error("a save could not be written");
      for (auto& save : cloud)
        if (!co_await std::move(save)) throw std::runtime_error("a save did not reach the cloud");
      // Only once each world has reached the cloud, as checkCloud() demands at least this number
      // from the next life on.
      if (isForCloud) diary_.cloudDone = number;
      if (!listener_.fault.empty()) throw std::runtime_error(listener_.fault);
    }
  }

 private:
  template <class T>
  Owned<PersistentUserDataLoader<T>> loader(const char* key, SavedWithUniverse isSaved = SavedWithUniverse::Unknown) {
    return game_.make<PersistentUserDataLoader<T>>(UserDataIdentifier{player_.ZephID(), key, isSaved});
  }

  /// As a player's next start does.
  Task<> loadAll() {
    // The universe comes first, since it is asked for each world whether both were saved together.
    auto ofUniverse = loader<PersistentUniverseStateData>("Universe");
    universe_ = co_await ofUniverse->LoadPersistentDataAsync({}, WithOverrides::Yes);
    check(*universe_, diary_.done, diary_.begun, "the");
    int things = 0;
    for (int i = 0; i < cuts_.worlds; ++i) {
      auto ofWorld = loader<PersistentStateData>(worldNames[i], IsSavedWith(*universe_, worldNames[i]));
      worlds_.push_back(co_await ofWorld->LoadPersistentDataAsync({}, WithOverrides::Yes));
      mustBeWhole(*worlds_.back());
      things += worlds_.back()->progressionCounter;
    }
    mustHaveGot(things, *universe_, "the");
    // Last, after all checks. A life that is cut earlier leaves the -1 that the parent has put
    // there, and so does not count as one save old.
    diary_.loaded = universe_->progressionCounter;
  }

  /// What another device would get. Each world goes there by itself, so only a single one must match the universe.
  Task<> checkCloud() {
    auto ofUniverse = loader<PersistentUniverseStateData>("Universe");
    auto universe = co_await ofUniverse->LoadRemoteData({}, WithOverrides::No, "");
    // Until the first cloud save is done the cloud may be empty; afterwards it may not.
    if (!universe && diary_.cloudDone) throw std::runtime_error("the cloud has lost the universe");
    if (!universe) co_return;
    check(*universe, diary_.cloudDone, diary_.cloudBegun, "the cloud's");
    for (int i = 0; i < cuts_.worlds; ++i) {
      auto ofWorld = loader<PersistentStateData>(worldNames[i]);
      auto world = co_await ofWorld->LoadRemoteData({}, WithOverrides::No, "");
      if (!world && diary_.cloudDone) throw std::runtime_error(std::string("the cloud has lost ") + worldNames[i]);
      if (world) mustBeWhole(*world);
      if (cuts_.worlds == 1) mustHaveGot(world ? world->progressionCounter : 0, *universe, "the cloud's");
    }
  }

  // Compares goods with gems: 999,988 gems left mean 12 paid, which two worlds with 6 things each
  // match.
  static void mustHaveGot(int things, const PersistentUniverseStateData& universe, const std::string& whose) {
    int paid = gemsAtFirst - universe.persistentCurrencyData.Require("HC")->Amount().ToInt();
    if (things != paid)
      throw std::runtime_error(whose + " worlds have " + toText(things) + " things for " + toText(paid) + " gems");
  }
  // Both ends are allowed: with 11 done and 12 begun, 11 and 12 pass, while 10 is a loss and 13
  // was never begun.
  void check(const PersistentUniverseStateData& state, long done, long begun, const std::string& whose) const {
    mustBeWhole(state);
    if (state.progressionCounter < done || state.progressionCounter > begun)
      throw std::runtime_error(whose + " state is that of save " + toText(state.progressionCounter) + ", but " +
                               toText(done) + " was saved and " + toText(begun) + " begun");
    if (!listener_.fault.empty()) throw std::runtime_error(listener_.fault);
  }

  const SaveCuts& cuts_;
  Diary& diary_;
  HeadlessDevice device_;
  Preferences preferences_;
  SessionInfo session_;
  Listener listener_;
  NoDialogs dialogs_;
  NoContent content_;
  zeph::LocalZephID player_{"player"};
  zeph::LocalAuthentication account_{zeph::AuthUserInfo{"account"}};
  Owned<DocumentStore> store_;
  // Declared after what is bound into it, so it is destroyed before them.
  Container game_;

  std::shared_ptr<PersistentUniverseStateData> universe_;
  std::vector<std::shared_ptr<PersistentStateData>> worlds_;
};

}  // namespace

void saveForEver(const SaveCuts& cuts, Diary& diary) {
  struct Watch : Lifetime {
    Task<> over(Task<> life, Diary& diary) {
      try {
        co_await std::move(life);
      } catch (const std::exception& failure) {
        // The diary's text starts as zeros and its last byte is not written here, so even a long
        // message stays terminated.
        std::strncpy(diary.fault, failure.what(), sizeof diary.fault - 1);
      }
    }
  };
  // Must exist before the game, whose constructor takes the clock of the current loop.
  Loop loop(std::make_unique<DeviceClock>());
  auto subject = makeOwned<SavingGame>(cuts, diary);
  auto watch = makeOwned<Watch>();
  // The life saves without end unless an exception stops it, so leaving this loop means that
  // something was wrong.
  for (Task<> life = watch->over(subject->live(), diary); !life.isDone(); loop.frame())
    std::this_thread::sleep_for(std::chrono::microseconds(50));
}

}  // namespace ladle
