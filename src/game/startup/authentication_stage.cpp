#include "game/startup/authentication_stage.hpp"

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "foundation/feedback/last_logs.hpp"
#include "foundation/logging/logger.hpp"
#include "game/content/schemas/manifest_error_reporter.hpp"
#include "game/data/saves/persistent_user_data_loader.hpp"
#include "game/online/authentication/account_switch.hpp"
#include "game/online/authentication/facebook_access.hpp"
#include "kernel/clock.hpp"
#include "kernel/stored_file.hpp"
#include "services/online/player_id.hpp"

namespace ladle::inline startup {

using versions::ManifestErrorReporter;

AuthenticationStage::AuthenticationStage(zeph::IAuthenticationManager& authentication, zeph::IZephLogger& logger,
                                         zeph::IZephIDManager& zephidManager, zeph::IZephLogSender& logSender,
                                         zeph::IZephIDStore& idStore, const DataFileName& saves, const Device& device,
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
  const SavePaths paths{saves_.GenerateSaveFilePath(device_.id(), DataFileName::UNIVERSE_KEY), ""};
  auto isAbsent = [](const std::string& file) { return readStored(file).state == StoredFile::State::Absent; };
  if (isAbsent(paths.file) && isAbsent(paths.backup())) co_return false;
  co_return co_await idStore_.SaveZephID(device_.id());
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
