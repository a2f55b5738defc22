#pragma once
#include <stdexcept>

#include "services/online/authentication.hpp"

namespace ladle {

/// The cloud's accounts. It remembers who is signed in on this device from run to run. What it refuses, it throws.
class AuthService {
 public:
  using User = zeph::AuthUserInfo;

  /// The identity belongs to another account.
  struct LinkConflict : std::runtime_error {
    explicit LinkConflict(zeph::LinkConflictInfo info)
        : std::runtime_error("This credential is already associated with a different user account."),
          info(std::move(info)) {}
    zeph::LinkConflictInfo info;
  };

  virtual ~AuthService() = default;

  virtual const User* currentUser() const = 0;
  /// Told when the current user is another, or has changed.
  virtual Event<>& stateChanged() = 0;

  // Each answers who is signed in afterwards.
  virtual Task<User> signInAnonymously() = 0;
  virtual Task<User> signIn(zeph::AuthCredential credential) = 0;
  virtual Task<User> link(zeph::AuthCredential credential) = 0;
  virtual Task<User> unlink(std::string providerId) = 0;
  virtual void signOut() = 0;
};

}  // namespace ladle
