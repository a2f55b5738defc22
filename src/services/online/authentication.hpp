#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline authentication {

/// How something ended that was asked of the cloud. A time-out is a failure.
enum class TaskResult { Success, Fail, Cancel };

constexpr const char *FacebookProviderID = "facebook.com", *AppleProviderID = "apple.com";

/// What somebody shows of himself.
struct UserProfile {
  std::string displayName{}, email{}, photoUrl{};
};

/// A social identity, with the id and the profile that it has at its provider.
struct ProviderEntry {
  std::string providerId, userId;
  UserProfile profile{};
};

struct AuthUserInfo {
  std::string userId;
  UserProfile profile{};
  std::vector<ProviderEntry> providers{};  // the identities that are linked to him

  bool IsAnonymous() const { return providers.empty(); }
  const ProviderEntry* FindProvider(std::string_view providerId) const {
    for (const ProviderEntry& entry : providers)
      if (entry.providerId == providerId) return &entry;
    return nullptr;
  }
};

/// Proves a social identity to the cloud.
struct AuthCredential {
  std::string providerId, token;
  std::string rawNonce{}, authorizationCode{};

  bool IsValid() const { return !token.empty(); }
};

/// The identity has an account of its own, which this credential signs in to.
struct LinkConflictInfo {
  AuthCredential updatedCredential;
  std::string userId{};  // whose account that is; nobody's yet where this one has another such identity
};
struct LinkResult {
  TaskResult result;
  std::optional<LinkConflictInfo> conflict{};
};

/// Who somebody is for the cloud, empty while nobody is signed in, and for the game.
struct UserId {
  std::string CloudId, ZephId;
};

/// Whether what the cloud has of a user must be read before the game goes on: he has saves that he wants to see.
enum class ForceDownload : bool { No, Yes };
/// Whether the player id that the device has goes to the new user.
enum class PushLocal : bool { No, Yes };

/// The user before, and the one now.
using AuthStateChange = Event<UserId, UserId, ForceDownload>;

/// Who the player is for the cloud. Each question has a time limit, and what the service refuses is an answer, not an
/// exception.
class IAuthenticationManager {
 public:
  virtual ~IAuthenticationManager() = default;

  virtual bool IsLoggedIn() const = 0;
  /// Good until the next wait.
  virtual const AuthUserInfo* GetActiveUser() const = 0;
  virtual bool IsLinkedToProvider(std::string_view providerId) const = 0;
  bool IsLinkedToFacebook() const { return IsLinkedToProvider(FacebookProviderID); }
  bool IsLinkedToApple() const { return IsLinkedToProvider(AppleProviderID); }

  static AuthCredential GenerateFacebookCredential(std::string accessToken) {
    return {FacebookProviderID, std::move(accessToken)};
  }
  static AuthCredential GenerateAppleCredential(std::string identityToken, std::string rawNonce,
                                                std::string authorizationToken) {
    return {AppleProviderID, std::move(identityToken), std::move(rawNonce), std::move(authorizationToken)};
  }

  /// As a user whom nobody knows by name. A second one while the first is under way is cancelled at once.
  virtual Task<TaskResult> SignInAnonymously(CancelToken token, PushLocal pushLocal) = 0;
  /// To the identity's own account, whose player id takes the place of the device's.
  virtual Task<TaskResult> SignInWithWithCredential(CancelToken token, AuthCredential credential) = 0;
  virtual Task<LinkResult> LinkCredential(CancelToken token, AuthCredential credential) = 0;
  virtual Task<TaskResult> UnlinkProvider(CancelToken token, std::string providerId) = 0;
  Task<TaskResult> UnlinkFromFacebook(CancelToken token) {
    return UnlinkProvider(std::move(token), FacebookProviderID);
  }
  /// An empty e-mail address leaves the one that he has.
  virtual Task<TaskResult> UpdateProfile(CancelToken token, UserProfile profile) = 0;

  /// Called after each sign-in and link, once the player id is settled too.
  virtual AuthStateChange& OnAuthStateChange() = 0;
};

}  // namespace ladle::zeph::inline authentication
