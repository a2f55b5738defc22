#pragma once
#include "kernel/service_failure.hpp"
#include "services/online/authentication.hpp"

namespace ladle {

/// The cloud's accounts. It remembers who is signed in on this device from run to run. What it refuses, it throws.
class AuthService {
 public:
  using User = zeph::AuthUserInfo;

  /// The identity belongs to another account, or needs one of its own: this one has another of the same provider.
  struct LinkConflict : ServiceFailure {
    LinkConflict(const Lifetime& service, zeph::LinkConflictInfo info)
        : ServiceFailure(service, "This credential is already associated with a different user account."),
          info(std::move(info)) {}
    zeph::LinkConflictInfo info;
  };

  virtual ~AuthService() = default;

  virtual const User* currentUser() const = 0;
  /// Told when the current user is another, or has changed.
  virtual Event<>& stateChanged() = 0;

  // Each answers who is signed in afterwards.
  virtual Task<User> signInAnonymously() = 0;
  /// Once `wanted` is cancelled, an answer changes nothing here: the device must not become another's unnoticed.
  /// An account without an identity is lost when it is left.
  virtual Task<User> signIn(zeph::AuthCredential credential, CancelToken wanted) = 0;
  virtual Task<User> link(zeph::AuthCredential credential) = 0;
  virtual Task<User> unlink(std::string providerId) = 0;
  virtual Task<User> updateProfile(zeph::UserProfile profile) = 0;
  /// The account and its identities are gone, and nobody is signed in. Not once `wanted` is cancelled.
  virtual Task<> deleteUser(CancelToken wanted) = 0;
  /// Whether another device has deleted the current user. Without a network nobody knows.
  virtual bool isUserDeleted() const = 0;
  /// An account without an identity is lost with that.
  virtual void signOut() = 0;
};

}  // namespace ladle
