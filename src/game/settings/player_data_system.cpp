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
#include "services/documents/collections.hpp"
#include "services/documents/document_store.hpp"
#include "services/online/player_id.hpp"

namespace ladle::world::inline systems {
namespace {

constexpr double patience = 5;  // seconds for each step

struct NoAnswer : std::runtime_error {
  NoAnswer() : std::runtime_error("the cloud does not answer") {}
};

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

void PlayerDataSystem::Initialize() {
  refusals_ = documents_.refused().add([this] { ClearDevice().forget(); });
}

void PlayerDataSystem::Dispose() {
  refusals_.end();
  restoring_.cancel();
  if (state_ == State::Locked) document_.Unlock();  // it outlives this world
}

Task<PlayerDataSystem::Deletion> PlayerDataSystem::DeleteAccount(CancelToken token) {
  if (!device_.isOnline()) co_return Deletion::Offline;
  if (!authentication_.IsLoggedIn()) co_await authentication_.SignInAnonymously(token, zeph::PushLocal::Yes);
  if (token.isCancelled() || IsErasing()) co_return Deletion::Cancelled;
  if (!authentication_.IsLoggedIn()) co_return Deletion::Offline;

  const std::string user = authentication_.GetActiveUser()->userId;
  UnderWay::Mark errand(reloader_.Errands());
  co_await StopSaving();
  try {
    co_await DeleteInCloud(user);
  } catch (const std::exception& failure) {
    logger_.W("The account was not deleted: {0}", {failure.what()});
    restoring_ = CancelSource();
    RestoreCloud(user, restoring_.token()).forget();
    co_return Deletion::Failed;
  }
  signals_.fire(UserDataDeleteAnalyticsEvent{});
  WipeAndReload(user);
  co_return Deletion::Done;
}

Task<> PlayerDataSystem::ClearDevice() {
  if (IsErasing()) co_return;
  co_await StopSaving();
  WipeAndReload();
}

Task<> PlayerDataSystem::StopSaving() {
  state_ = State::Locked;
  restoring_.cancel();
  world_.DataSaver().Lock();
  document_.Lock();
  CancelSource limit;
  limit.cancelAfter(2 * patience, TimeKind::Real);
  co_await zeph::ZephTask::WaitUntil([this] { return !saves_.isAny(); }, limit.token()).quietly();
}

/// The user goes last: until then the player can try again.
Task<> PlayerDataSystem::DeleteInCloud(std::string user) {
  for (const std::string& id : std::set{user, playerId_.ZephID()})
    for (const char* collection : {collections::userData, collections::developmentUserData})
      co_await InTime(documents_.remove(collection, id));
  co_await InTime(documents_.remove(collections::playerIds, user));
  CancelSource wanted;
  wanted.cancelAfter(patience, TimeKind::Real);  // he must not hear that it has failed, and lose his link afterwards
  if (!co_await accounts_.deleteUser(wanted.token()).endedBy(wanted.token()).quietly()) throw NoAnswer();
}

Task<> PlayerDataSystem::InTime(Task<> step) {
  CancelSource limit;
  limit.cancelAfter(patience, TimeKind::Real);
  const auto isDone = co_await SeeThrough(std::move(step)).endedBy(limit.token()).quietly();
  if (!isDone.value_or(false)) throw NoAnswer();
}

/// False when it has failed, be it long after anybody has waited for it.
Task<bool> PlayerDataSystem::SeeThrough(Task<> step) {
  ++stepsUnderWay_;
  bool isDone = false;
  try {
    co_await std::move(step);
    isDone = true;
  } catch (const std::exception& failure) {
    logger_.W("A step of the deletion has failed: {0}", {failure.what()});
  }
  --stepsUnderWay_;
  co_return isDone;
}

/// What has failed the deletion may fail this too, so it goes on until the cloud has the document again.
Task<> PlayerDataSystem::RestoreCloud(std::string user, CancelToken token) {
  state_ = State::Idle;
  document_.Unlock();
  world_.DataSaver().Unlock();
  CancelSource limit{token};
  limit.cancelAfter(6 * patience, TimeKind::Real);
  co_await when([this] { return stepsUnderWay_ == 0; }, limit.token()).quietly();  // a late one would undo this
  token.throwIfCancelled();
  for (;; co_await seconds(2 * patience, TimeKind::Real, token)) {
    const zeph::AuthUserInfo* now = authentication_.GetActiveUser();
    if (!now || now->userId != user) co_return;
    co_await playerId_.PushLocalZephID(token, user, playerId_.ZephID(), zeph::WhoWaits::Player);
    token.throwIfCancelled();
    co_await document_.SetupAccessForCurrentUser(token, zeph::ForceDownload::No);
    if (document_.IsSnapshotValid()) break;
  }
  co_await world_.DataSaver().AsyncSaveData({.forceToServer = true});
}

void PlayerDataSystem::WipeAndReload(const std::string& deletedUser) {
  state_ = State::Ordered;
  wipe_.Order(deletedUser);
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
