/*
 * Declares an account service that works on the device itself. The register holds the accounts,
 * the preferences hold the current user's id, and user_ is a copy of that account's data.
 */
#pragma once
#include <optional>

#include "engine/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/accounts/account_register.hpp"
#include "services/accounts/auth_service.hpp"
#include "services/line/service_line.hpp"

namespace ladle {

/// Stands in for them. A credential's token is taken for the identity itself. The device's first account bears the
/// device's id.
class LocalAuthService final : public Lifetime, public AuthService {
 public:
  INJECTED(LocalAuthService, (AccountRegister & accounts, Preferences& preferences, const Device& device));

  ServiceLine& line() { return line_; }

  // Points into user_: after become() it shows the new user, and after signOut() it must not be
  // used.
  const User* currentUser() const override { return user_ ? &*user_ : nullptr; }
  Event<>& stateChanged() override { return stateChanged_; }
  Task<User> signInAnonymously() override;
  Task<User> signIn(zeph::AuthCredential credential, CancelToken wanted) override;
  Task<User> link(zeph::AuthCredential credential) override;
  Task<User> unlink(std::string providerId) override;
  Task<User> updateProfile(zeph::UserProfile profile) override;
  Task<> deleteUser(CancelToken wanted) override;
  bool isUserDeleted() const override;
  void signOut() override;

 private:
  Task<> ask() { return cross(*this, line_, device_, "the sign-in service"); }
  // Throws when nobody is signed in or the user is known to be deleted.
  const std::string& signedInId() const;
  std::string newAccount();
  // Empty when the identity has no account; throws when the credential isn't valid.
  std::string ownerOf(const zeph::AuthCredential& credential) const;
  void leave(const std::string& account);
  User become(std::string id);

  AccountRegister& accounts_;
  Preferences& preferences_;
  const Device& device_;
  ServiceLine line_;
  // As of the last become() or the start; what other devices change in the register doesn't show
  // here by itself.
  std::optional<User> user_;
  Event<> stateChanged_;
};

}  // namespace ladle
