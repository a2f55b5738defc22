#include "game/settings/player_data_system.hpp"

#include <set>

#include "engine/device/device.hpp"
#include "engine/scene/scene_installer.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "foundation/tasks/zeph_task.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/saves/saves_under_way.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/accounts/auth_service.hpp"
#include "services/documents/document_store.hpp"
#include "services/online/player_id.hpp"

namespace ladle::world::inline systems {
namespace {

constexpr double patience = 5;  // seconds for each step

}  // namespace

PlayerDataSystem::PlayerDataSystem(universe::IWorldManager& world, IUserDataAccess& document,
                                   const SavesUnderWay& saves, DeviceWipe& wipe, DocumentStore& documents,
                                   AuthService& accounts, zeph::IAuthenticationManager& authentication,
                                   zeph::IZephIDManager& playerId, zeph::SessionReloader& reloader,
                                   const Device& device, SignalBus& signals, zeph::IZephLogger& logger)
    : world_(world),
      document_(document),
      saves_(saves),
      wipe_(wipe),
      documents_(documents),
      accounts_(accounts),
      authentication_(authentication),
      playerId_(playerId),
      reloader_(reloader),
      device_(device),
      signals_(signals),
      logger_(logger) {}

void PlayerDataSystem::Dispose() {
  if (state_ == State::Locked) document_.Unlock();  // it outlives this world
}

Task<PlayerDataSystem::Deletion> PlayerDataSystem::DeleteAccount(CancelToken token) {
  if (!device_.isOnline()) co_return Deletion::Offline;
  if (!authentication_.IsLoggedIn()) co_await authentication_.SignInAnonymously(token, zeph::PushLocal::Yes);
  if (token.isCancelled() || IsErasing()) co_return Deletion::Cancelled;
  if (!authentication_.IsLoggedIn()) co_return Deletion::Offline;

  const std::string user = authentication_.GetActiveUser()->userId;
  co_await StopSaving();
  try {
    co_await DeleteInCloud(user);
  } catch (const std::exception& failure) {
    logger_.W("The account was not deleted: {0}", {failure.what()});
    RestoreCloud(user).forget();
    co_return Deletion::Failed;
  }
  signals_.fire(UserDataDeleteAnalyticsEvent{});
  WipeAndReload();
  co_return Deletion::Done;
}

Task<> PlayerDataSystem::ClearDevice() {
  if (IsErasing()) co_return;
  co_await StopSaving();
  WipeAndReload();
}

Task<> PlayerDataSystem::StopSaving() {
  state_ = State::Locked;
  world_.DataSaver().Lock();
  document_.Lock();
  CancelSource limit;
  limit.cancelAfter(2 * patience, TimeKind::Real);
  co_await zeph::ZephTask::WaitUntil([this] { return !saves_.isAny(); }, limit.token()).quietly();
}

/// The user goes last: until then the player can try again.
Task<> PlayerDataSystem::DeleteInCloud(std::string user) {
  for (const std::string& id : std::set{user, playerId_.ZephID()})
    for (const char* collection : {"user-data", "user-data-develop"})
      co_await InTime(documents_.remove(collection, id));
  co_await InTime(documents_.remove("zeph-ids", user));
  co_await InTime(accounts_.deleteUser());
}

Task<> PlayerDataSystem::InTime(Task<> step) {
  CancelSource limit;
  limit.cancelAfter(patience, TimeKind::Real);
  if (!co_await std::move(step).endedBy(limit.token()).quietly()) throw std::runtime_error("the cloud does not answer");
}

Task<> PlayerDataSystem::RestoreCloud(std::string user) {
  state_ = State::Idle;
  document_.Unlock();
  world_.DataSaver().Unlock();
  co_await playerId_.PushLocalZephID(token(), user, playerId_.ZephID());
  co_await document_.SetupAccessForCurrentUser(token(), zeph::ForceDownload::No);
  co_await world_.DataSaver().AsyncSaveData({.forceToServer = true});
}

void PlayerDataSystem::WipeAndReload() {
  state_ = State::Ordered;
  wipe_.Order();
  reloader_.ReloadSession().forget();
}

}  // namespace ladle::world::inline systems

namespace ladle::world::inline installers {

class SettingsInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override { container.bind<PlayerDataSystem>().andInterfaces(); }

 private:
  DESCRIBED(SettingsInstaller);
};

FIELDS(SettingsInstaller)

}  // namespace ladle::world::inline installers
