#include "game/online/authentication/cloud_authentication_manager.hpp"

#include "engine/device/device.hpp"
#include "foundation/logging/logger.hpp"
#include "game/online/authentication/account_switch.hpp"
#include "game/online/authentication/sign_in_with_apple_manager.hpp"
#include "game/online/authentication/zeph_id_manager.hpp"
#include "game/online/authentication/zeph_id_store.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"
#include "services/accounts/auth_service.hpp"
#include "services/analytics/analytics_service.hpp"

namespace ladle::zeph::inline authentication {

constexpr double patience = 5, patienceOffline = 0.1;

CloudAuthenticationManager::CloudAuthenticationManager(IZephLogger& logger, IZephIDManager& zephidManager,
                                                       AuthService& auth, const Device& device,
                                                       AnalyticsService& analytics, Preferences& preferences)
    : logger_(logger),
      zephidManager_(zephidManager),
      auth_(auth),
      device_(device),
      analytics_(analytics),
      preferences_(preferences) {
  SystemTracker::TrackSystem(*this);
}

// Who is there

void CloudAuthenticationManager::Initialize() {
  states_ = auth_.stateChanged().add(this, &CloudAuthenticationManager::HandleStateChange);
  HandleStateChange();
}

void CloudAuthenticationManager::HandleStateChange() {
  const std::string before = std::exchange(seenUser_, Current().CloudId);
  if (seenUser_ == before) return;
  if (!IsLoggedIn()) return logger_.I("AuthenticationManager: Signed out " + before);
  for (auto& provider : GetActiveUser()->providers)
    logger_.I("AuthenticationManager: ProviderID : " + provider.providerId);
  logger_.I("AuthenticationManager: Signed in " + seenUser_);
}

const AuthUserInfo* CloudAuthenticationManager::GetActiveUser() const {
  return auth_.currentUser();
}

UserId CloudAuthenticationManager::Current() const {
  return {IsLoggedIn() ? GetActiveUser()->userId : "", zephidManager_.ZephID()};
}

bool CloudAuthenticationManager::IsLinkedToProvider(std::string_view providerId) const {
  if (const AuthUserInfo* user = GetActiveUser()) return user->FindProvider(providerId);
  logger_.W("AuthenticationManager: Attempted to check if the user is connected to provider " +
            std::string(providerId) + " but the player isn't logged in. Returning false");
  return false;
}

UnitSystemData CloudAuthenticationManager::GetSystemData() {
  return UnitSystemData::Functional("ZephAuthentication",
                                    {{IsLoggedIn() ? State::Functional : State::Off, "Is Logged In", "", {}}});
}

// Signing in and out

Task<std::optional<AuthUserInfo>> CloudAuthenticationManager::Within(double seconds, Task<AuthUserInfo> call,
                                                                     CancelToken token) {
  CancelSource limit{token};
  limit.cancelAfter(seconds, TimeKind::Real);
  auto user = co_await std::move(call).endedBy(limit.token()).quietly();
  if (!user && !token.isCancelled()) throw std::runtime_error("The operation has timed out.");
  co_return user;
}

Task<> CloudAuthenticationManager::ReplaceZephID(CancelToken token, std::string userId,
                                                 ForceRemoteData forceRemoteData) {
  co_await zephidManager_.EraseSavedZephID();
  co_await zephidManager_.RefreshZephID(std::move(token), std::move(userId), OverrideLocal::No, forceRemoteData);
}

Task<TaskResult> CloudAuthenticationManager::SignInAnonymously(CancelToken token, PushLocal pushLocal) {
  if (signingIn_) co_return TaskResult::Cancel;
  While signingIn(signingIn_);
  const UserId previous = Current();
  std::optional<AuthUserInfo> user;
  try {
    user = co_await Within(device_.isOnline() ? patience : patienceOffline, auth_.signInAnonymously(), token);
  } catch (const std::exception& failure) {
    logger_.W("AuthenticationManager - SignInAnonymously: " + std::string(failure.what()));
    co_return TaskResult::Fail;
  }
  if (!user) co_return TaskResult::Cancel;

  if (!previous.CloudId.empty() && user->userId != previous.CloudId)
    co_await ReplaceZephID(token, user->userId, ForceRemoteData::No);
  else if (pushLocal == PushLocal::Yes)
    co_await zephidManager_.PushLocalZephID(token, user->userId, zephidManager_.ZephID(), WhoWaits::Player);
  if (token.isCancelled()) co_return TaskResult::Cancel;

  SendSignInEvent(user->userId).forget();
  logger_.I("AuthenticationManager: User signed in successfully: " + user->userId);
  onAuthStateChange_(previous, Current(), ForceDownload::No);
  co_return TaskResult::Success;
}

Task<> CloudAuthenticationManager::SendSignInEvent(std::string userId) {
  co_await seconds(5);
  CancelSource limit;
  limit.cancelAfter(1);
  if (!co_await when([this] { return IsLoggedIn(); }, limit.token()).quietly())
    logger_.W("User login timed out before sending event");
  JsonNode parameters = JsonNode::object();
  parameters.set("frb_id", std::move(userId));
  analytics_.logEvent("Player_SignIn_Online", std::move(parameters));
}

Task<TaskResult> CloudAuthenticationManager::SignInWithWithCredential(CancelToken token, AuthCredential credential) {
  logger_.I("AuthenticationManger: Signing with credentials");
  const UserId previous = Current();
  std::optional<AuthUserInfo> user;
  AccountSwitch::Begin(preferences_, previous.CloudId);
  CancelSource wanted;
  try {
    user = co_await Within(device_.isOnline() ? patience : patienceOffline,
                           auth_.signIn(std::move(credential), wanted.token()), token);
  } catch (const std::exception&) {
    logger_.W("AuthenticationManager - SignInWithWithCredential: " + console::trace(std::current_exception()));
  }
  wanted.cancel();
  if (user && user->userId != previous.CloudId) co_await ReplaceZephID(token, user->userId, ForceRemoteData::No);
  if (token.isCancelled()) co_return TaskResult::Cancel;  // the next start sees to the id
  AccountSwitch::End(preferences_, Current().CloudId);
  if (!user) co_return TaskResult::Fail;

  logger_.I("AuthenticationManager: User signed in successfully " + user->userId);
  onAuthStateChange_(previous, Current(), ForceDownload::Yes);
  co_return TaskResult::Success;
}

// Social identities

Task<LinkResult> CloudAuthenticationManager::LinkCredential(CancelToken token, AuthCredential credential) {
  logger_.I("AuthenticationManger: Linking credentials");
  const UserId previous = Current();
  std::optional<AuthUserInfo> user;
  try {
    user = co_await Within(patience, auth_.link(std::move(credential)), token);
  } catch (const AuthService::LinkConflict& conflict) {
    logger_.W("Account Exist for another Device. AuthenticationManager - LinkCredential: " +
              std::string(conflict.what()));
    co_return LinkResult{TaskResult::Fail, conflict.info};
  } catch (const std::exception& failure) {
    logger_.W("AuthenticationManager - LinkCredential: " + std::string(failure.what()));
    co_return LinkResult{TaskResult::Fail};
  }
  if (!user) co_return LinkResult{TaskResult::Cancel};

  if (user->userId != previous.CloudId) co_await ReplaceZephID(token, user->userId, ForceRemoteData::Yes);
  onAuthStateChange_(previous, Current(), ForceDownload::No);
  co_return LinkResult{TaskResult::Success};
}

Task<TaskResult> CloudAuthenticationManager::UnlinkProvider(CancelToken token, std::string providerId) {
  try {
    auto user = co_await Within(patience, auth_.unlink(std::move(providerId)), std::move(token));
    if (!user) co_return TaskResult::Cancel;
    logger_.I("AuthenticationManager: Credentials successfully unlinked from user: " + user->userId);
    co_return TaskResult::Success;
  } catch (const std::exception&) {
    logger_.W("AuthenticationManager - UnlinkProvider: " + console::trace(std::current_exception()));
    co_return TaskResult::Fail;
  }
}

Task<TaskResult> CloudAuthenticationManager::UpdateProfile(CancelToken token, UserProfile profile) {
  try {
    auto user = co_await Within(patience, auth_.updateProfile(std::move(profile)), std::move(token));
    co_return user ? TaskResult::Success : TaskResult::Cancel;
  } catch (const std::exception& failure) {
    logger_.W("AuthenticationManager - UpdateProfile: " + std::string(failure.what()));
    co_return TaskResult::Fail;
  }
}

void ZephAuthenticationInstaller::Install(Container& container) {
  container.bind<ZephIDManager>().asInterfaces().atStart();
  container.bind<ZephIDStore>().given(playerIdKey_).andInterfaces().atStart();
  container.bind<ZephSignInWithAppleManager>().andInterfaces().atStart();
  container.bind<CloudAuthenticationManager>().andInterfaces().atStart();
}

}  // namespace ladle::zeph::inline authentication
