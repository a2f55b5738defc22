#include "game/startup/authentication_stage.hpp"

#include <algorithm>
#include <tuple>

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/feedback/last_logs.hpp"
#include "foundation/logging/logger.hpp"
#include "game/content/schemas/manifest_error_reporter.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/former_players.hpp"
#include "game/data/saves/persistent_user_data_loader.hpp"
#include "game/online/authentication/account_switch.hpp"
#include "game/online/authentication/facebook_access.hpp"
#include "kernel/clock.hpp"
#include "kernel/json.hpp"
#include "kernel/stored_file.hpp"
#include "services/online/player_id.hpp"

namespace ladle::inline startup {

using versions::ManifestErrorReporter;

AuthenticationStage::AuthenticationStage(zeph::IAuthenticationManager& authentication, zeph::IZephLogger& logger,
                                         zeph::IZephIDManager& zephidManager, zeph::IZephLogSender& logSender,
                                         zeph::IZephIDStore& idStore, LocalDataHandlers& saves, const Device& device,
                                         Preferences& preferences, zeph::IFacebookAccess& facebook)
    : authentication_(authentication),
      logger_(logger),
      zephidManager_(zephidManager),
      logSender_(logSender),
      idStore_(idStore),
      saves_(saves),
      device_(device),
      preferences_(preferences),
      facebook_(facebook) {}

Task<> AuthenticationStage::StartSocialLogin() {
  try {
    if (!facebook_.IsFacebookAvailable()) co_await facebook_.InitializeFacebook();
  } catch (const std::exception& failure) {
    logger_.W(failure.what());
  }
}

Task<> AuthenticationStage::AuthenticateAsync(CancelToken token) {
  logger_.I("AuthenticationStage: Authenticating");
  logger_.I("User is logged in: {0}", {authentication_.IsLoggedIn()});
  if (!authentication_.IsLoggedIn()) co_await authentication_.SignInAnonymously(token, zeph::PushLocal::No);
  if (token.isCancelled()) co_return;

  const bool isIdForeign = zeph::AccountSwitch::WasCutShort(preferences_, ActiveUser());
  if (isIdForeign) co_await zephidManager_.EraseSavedZephID();
  bool hasId = co_await zephidManager_.IsZephIDExistInLocal();
  logger_.I("ZephID exist in local");
  if (!hasId && !isIdForeign && co_await idStore_.IsOutOfReach()) co_return co_await TakeIdOfCloud(token);
  if (!hasId && !isIdForeign) hasId = co_await AdoptSavesOfDevice();
  if (token.isCancelled()) co_return;
  if (isIdForeign || AwaitsSaves()) {  // the id may be one made up for want of the account's own
    co_await zephidManager_.RefreshZephID(token, ActiveUser(), zeph::OverrideLocal::No, zeph::ForceRemoteData::No);
  } else if (hasId) {
    co_await zephidManager_.SetZephID();
    co_await zephidManager_.PushLocalZephID(token, ActiveUser(), zephidManager_.ZephID(), zeph::WhoWaits::Start);
  } else {
    co_await zephidManager_.RefreshZephID(token, ActiveUser(), zeph::OverrideLocal::Yes, zeph::ForceRemoteData::No);
  }
  if (token.isCancelled()) co_return;
  zeph::AccountSwitch::End(preferences_, ActiveUser());
  co_await TakeAlongSaves();
  if (preferences_.integer(ManifestErrorReporter::PLAYER_PREFS_KEY) > 0) SendLogFiles(token);
}

/// All that he has lies under the id that the device doesn't give, so a new one would lose it.
Task<> AuthenticationStage::TakeIdOfCloud(CancelToken token) {
  co_await zephidManager_.PushLocalZephID(token, ActiveUser(), "", zeph::WhoWaits::Start);
  if (!token.isCancelled() && !zephidManager_.ZephIDValid())
    throw SaveOutOfReach("The device has a player id, but doesn't give it");
}

/// The first versions of the game stored no player id, and saved under that of the device.
Task<bool> AuthenticationStage::AdoptSavesOfDevice() {
  const SavePaths paths{saves_.Names().GenerateSaveFilePath(device_.id(), DataFileName::UNIVERSE_KEY), ""};
  auto isAbsent = [](const std::string& file) { return readStored(file).state == StoredFile::State::Absent; };
  if (isAbsent(paths.file) && isAbsent(paths.backup())) co_return false;
  co_return co_await idStore_.SaveZephID(device_.id());
}

/// If the cloud tells its id too late, he plays his own restaurant under one that is made up, and may have got further
/// there than the cloud knows. The loader compares the two.
Task<> AuthenticationStage::TakeAlongSaves() {
  for (const FormerPlayer& before : FormerPlayers::Of(preferences_, ActiveUser())) {
    if (!before.savesFollow || before.player == zephidManager_.ZephID()) continue;
    if (co_await TakeAlongSavesOf(before.player)) FormerPlayers::SavesHaveFollowed(preferences_, before);
  }
}

/// A restaurant that he has only begun for want of the cloud's stays behind. False when the disk refuses them.
Task<bool> AuthenticationStage::TakeAlongSavesOf(std::string player) {
  auto pathsOf = [this](const std::string& id, const std::string& field) {
    return saves_.Names().GenerateSavePaths(id, field);
  };
  const std::string id = zephidManager_.ZephID();
  const SavePaths former = pathsOf(player, DataFileName::UNIVERSE_KEY), now = pathsOf(id, DataFileName::UNIVERSE_KEY);
  if (co_await saves_.IsProvisional(former) || !(co_await ReadSave(now)).empty()) co_return true;
  PersistentUniverseStateData universe;
  std::ignore = fromJson(universe, co_await ReadSave(former));
  std::vector<std::string> fields = universe.savedTogether;
  if (fields.empty()) {
    fields = WorldsWithSaves(universe);
    fields.push_back(DataFileName::UNIVERSE_KEY);
  }
  std::vector<LocalDataHandlers::Document> documents;
  for (const std::string& field : fields) {
    const SavePaths from = pathsOf(player, field), to = pathsOf(id, field);
    std::string save = co_await ReadSave(from);
    if (save.empty()) continue;
    if (co_await saves_.IsProvisional(from)) co_await saves_.SetProvisional(to, true);
    documents.push_back({to, std::move(save)});
  }
  co_return (co_await saves_.Write(std::move(documents), std::make_shared<std::atomic<bool>>(false))).isInPlace;
}

Task<std::string> AuthenticationStage::ReadSave(SavePaths paths) {
  const auto copies = co_await saves_.ReadWithBackup(paths);
  for (const LocalDataHandlers::Copy& copy : copies)
    if (copy.state == StoredFile::State::Whole) co_return copy.json;
  if (std::ranges::count(copies, StoredFile::State::Refused, &LocalDataHandlers::Copy::state) > 0)
    throw SaveOutOfReach("The device doesn't give " + paths.file);
  co_return "";
}

void AuthenticationStage::SendLogFiles(const CancelToken& token) {
  logger_.I("Sending Log Files");
  if (!authentication_.IsLoggedIn()) return;
  const std::string day = zeph::LogFolderAt(Loop::current().clock().utc()).substr(0, 10);
  zeph::SendLastLogs(logger_, logSender_, ActiveUser(), day, token, zeph::UserIdFirst::No,
                     ManifestErrorReporter::LOG_FB_PATH);
  preferences_.set(ManifestErrorReporter::PLAYER_PREFS_KEY, 0);
}

bool AuthenticationStage::AwaitsSaves() const {
  return zeph::AccountSwitch::AwaitsSaves(preferences_, ActiveUser());
}

std::string AuthenticationStage::ActiveUser() const {
  const zeph::AuthUserInfo* user = authentication_.GetActiveUser();
  return user ? user->userId : "";
}

}  // namespace ladle::inline startup
