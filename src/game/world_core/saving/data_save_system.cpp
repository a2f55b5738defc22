#include "game/world_core/saving/data_save_system.hpp"

#include "engine/device/preferences.hpp"
#include "foundation/errors/component_exception.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/world_core/events/markers.hpp"
#include "game/world_core/interfaces/controllers/data_progression_controller.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {
namespace {

struct DataSaveSystemException : zeph::ComponentException {
  explicit DataSaveSystemException(std::string_view message) : ComponentException("DataSaveSystem", message, 143) {}
};

}  // namespace

FIELDS(SaveSettings, maximumTimeWithoutSaveForSmallChange, waitTimeBeforeBigChange, maximumTimeWithoutSaveToServer,
       saveToServerWhenApplicationPause, saveToServerWhenTMI)

DataSaveSystem::DataSaveSystem(SaveSettings settings, const Clock& clock, Preferences& preferences, SignalBus& signals,
                               universe::IWorldManager& world, IDataProgressionController& progression,
                               zeph::IZephLogger& logger, zeph::IZephDevelopLogger& developLogger)
    : settings_(settings),
      clock_(clock),
      preferences_(preferences),
      world_(world),
      progression_(progression),
      logger_(logger),
      developLogger_(developLogger),
      bigDataChangeTime_(clock.steadyUtc()),
      saveToServerTime_(clock.steadyUtc()),
      lastSave_(clock.steadyUtc()) {
  listening_ += signals.on<IDataChangeSignal>([this] { BigChange(); });
  listening_ += signals.on<ISmallerChangeSignal>([this] { ++counterOfSmallerChange_; });
  logger_.I("DataSaveSystem initialized");
}

void DataSaveSystem::Initialize() {
  SaveLoop(cancellation_.token()).forget();
}

void DataSaveSystem::Dispose() {
  listening_.clear();
  cancellation_.cancel();
}

void DataSaveSystem::BigChange() {
  progression_.IncrementProgressionCounter();
  if (!std::exchange(readyToSave_, true)) bigDataChangeTime_ = clock_.steadyUtc();
}

Task<> DataSaveSystem::SaveLoop(CancelToken token) {
  while (co_await seconds(1, token).quietly()) {
    Utc now = clock_.steadyUtc();
    if (readyToSave_ && now - bigDataChangeTime_ > std::chrono::seconds(settings_.waitTimeBeforeBigChange))
      SaveChanges(now);
    int most = settings_.maximumTimeWithoutSaveForSmallChange;
    if (counterOfSmallerChange_ == 0 || now - lastSave_ <= std::chrono::seconds(most)) continue;
    developLogger_.DevelopLog(
        zeph::LogType::INFO,
        "DataSaveSystem has surpassed the maximum time {0} with a small amount of changes. Forcing save.", {most});
    SaveChanges(now);
  }
}

void DataSaveSystem::SaveChanges(Utc now) {
  lastSave_ = now;
  readyToSave_ = false;
  counterOfSmallerChange_ = 0;
  SaveAtOnce(false, true).forget();
}

Task<> DataSaveSystem::ForceSaveData(bool forceToServer, bool ignoreServer) {
  if (co_await endOfFrame(cancellation_.token()).quietly()) co_await SaveAtOnce(forceToServer, ignoreServer);
}

Task<> DataSaveSystem::SaveAtOnce(bool forceToServer, bool ignoreServer) {
  auto age = clock_.steadyUtc() - saveToServerTime_;
  if (settings_.saveToServerWhenTMI && age > std::chrono::seconds(settings_.maximumTimeWithoutSaveToServer))
    forceToServer = true;
  if (!settings_.saveToServerWhenApplicationPause && IsFirstOfTheDay()) forceToServer = true;
  try {
    co_await world_.DataSaver().AsyncSaveData({.forceToServer = forceToServer, .ignoreServer = ignoreServer});
  } catch (const OperationCancelled&) {
  } catch (...) {
    std::string what = console::describe(std::current_exception());
    logger_.E("An exception occured at {0}.ForceSaveData: {1}", {"DataSaveSystem", what},
              std::make_exception_ptr(DataSaveSystemException(what)));
  }
}

/// For the player, whose days end at his own midnight. Only the day's number in the year is kept.
bool DataSaveSystem::IsFirstOfTheDay() {
  std::string key = "LastServerSaveTime" + world_.WorldIdentifier();
  auto day = std::chrono::floor<std::chrono::days>(clock_.local());
  auto newYear = std::chrono::local_days(std::chrono::year_month_day(day).year() / std::chrono::January / 1);
  int today = int((day - newYear).count()) + 1;
  if (preferences_.integer(key) == today) return false;
  preferences_.set(key, today);
  return true;
}

}  // namespace ladle::world
