#pragma once
#include "engine/forward.hpp"
#include "foundation/diagnostics/system_tracker.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/container.hpp"
#include "services/forward.hpp"
#include "services/online/authentication.hpp"
#include "services/online/player_id.hpp"

namespace ladle::zeph::inline authentication {

/// The only one who talks to the cloud's accounts. Whenever the user is another, it settles the player id before
/// anybody hears of it; what fails in that reaches the caller.
class CloudAuthenticationManager final : public Lifetime,
                                         public IAuthenticationManager,
                                         public IInitializable,
                                         public ITrackableSystem {
 public:
  INJECTED(CloudAuthenticationManager, (IZephLogger & logger, IZephIDManager& zephidManager, AuthService& auth,
                                        const Device& device, AnalyticsService& analytics, Preferences& preferences));

  void Initialize() override;

  bool IsLoggedIn() const override { return GetActiveUser(); }
  const AuthUserInfo* GetActiveUser() const override;
  bool IsLinkedToProvider(std::string_view providerId) const override;
  Task<TaskResult> SignInAnonymously(CancelToken token, PushLocal pushLocal) override;
  Task<TaskResult> SignInWithWithCredential(CancelToken token, AuthCredential credential) override;
  Task<LinkResult> LinkCredential(CancelToken token, AuthCredential credential) override;
  Task<TaskResult> UnlinkProvider(CancelToken token, std::string providerId) override;
  Task<TaskResult> UpdateProfile(CancelToken token, UserProfile profile) override;
  AuthStateChange& OnAuthStateChange() override { return onAuthStateChange_; }

  UnitSystemData GetSystemData() override;

 private:
  /// Nobody when the token ends the wait; throws when the time does.
  Task<std::optional<AuthUserInfo>> Within(double seconds, Task<AuthUserInfo> call, CancelToken token);
  Task<> ReplaceZephID(CancelToken token, std::string userId, ForceRemoteData forceRemoteData);
  Task<> SendSignInEvent(std::string userId);
  void HandleStateChange();
  UserId Current() const;

  IZephLogger& logger_;
  IZephIDManager& zephidManager_;
  AuthService& auth_;
  const Device& device_;
  AnalyticsService& analytics_;
  Preferences& preferences_;

  std::string seenUser_;
  bool signingIn_ = false;
  AuthStateChange onAuthStateChange_;
  Subscription states_;
};

/// Offers IAuthenticationManager, IZephIDManager and ZephSignInWithAppleManager: for the project's container.
class ZephAuthenticationInstaller final : public Installer {
 public:
  INJECTED(ZephAuthenticationInstaller, (std::string playerIdKey)) : playerIdKey_(std::move(playerIdKey)) {}
  void Install(Container& container) override;

 private:
  std::string playerIdKey_;
};

}  // namespace ladle::zeph::inline authentication
