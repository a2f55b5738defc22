/*
 * Signs people in against the account register instead of a remote service. The tasks first wait
 * in ask(), then change the register, and mostly end in become(), which remembers the id, loads
 * the user afresh and raises the event. Deleting ends in signOut() instead, if the user is still
 * the same. Since the user may change during the wait, tasks that need one copy the account's id
 * before it.
 */
#include "services/accounts/local_auth_service.hpp"

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

constexpr const char *userKey = "AuthUser", *accountsKey = "AuthAccountsMade";

}  // namespace

LocalAuthService::LocalAuthService(AccountRegister& accounts, Preferences& preferences, const Device& device)
    : accounts_(accounts), preferences_(preferences), device_(device) {
  // Takes up the user of the last run; no event is raised for that.
  if (std::string id = preferences_.text(userKey); !id.empty()) user_ = accounts_.describe(std::move(id));
}

Task<AuthService::User> LocalAuthService::signInAnonymously() {
  co_await ask();
  // Whoever is anonymous already keeps the account, so asking twice doesn't use up a second id.
  co_return become(user_ && user_->IsAnonymous() ? user_->userId : newAccount());
}

Task<AuthService::User> LocalAuthService::signIn(zeph::AuthCredential credential, CancelToken wanted) {
  co_await ask();
  // Checked after the wait and before the first change; nothing below waits again, so the rest
  // runs in one go.
  wanted.throwIfCancelled();
  if (ownerOf(credential).empty()) accounts_.give(credential.providerId, credential.token, newAccount());
  const std::string left = user_ ? user_->userId : "";
  const User user = become(ownerOf(credential));
  // Left only after the new user is in place. The id was copied above because become() overwrites
  // user_.
  if (!left.empty()) leave(left);
  co_return user;
}

Task<AuthService::User> LocalAuthService::link(zeph::AuthCredential credential) {
  // A copy, because signedInId() returns a reference into user_, which may be replaced or reset
  // during the wait.
  const std::string account = signedInId();
  co_await ask();
  const std::string owner = ownerOf(credential);
  // An identity that this account owns already passes both tests and changes nothing in the
  // register.
  if (!owner.empty() && owner != account) throw LinkConflict(*this, {credential, owner});
  if (owner.empty()) {
    if (accounts_.describe(account).FindProvider(credential.providerId)) throw LinkConflict(*this, {credential, ""});
    accounts_.give(credential.providerId, credential.token, account);
  }
  co_return become(signedInId());
}

Task<AuthService::User> LocalAuthService::unlink(std::string providerId) {
  const std::string account = signedInId();
  co_await ask();
  const User user = accounts_.describe(account);
  // Points into the local user, which therefore has to stay alive until the release.
  const zeph::ProviderEntry* identity = user.FindProvider(providerId);
  if (!identity) throw ServiceFailure(*this, "the user is not linked to " + providerId);
  accounts_.release(providerId, identity->userId);
  co_return become(signedInId());
}

Task<AuthService::User> LocalAuthService::updateProfile(zeph::UserProfile profile) {
  const std::string account = signedInId();
  co_await ask();
  // An empty email means that the present one stays; an empty name or photo is stored as it is.
  if (profile.email.empty()) profile.email = accounts_.describe(account).profile.email;
  accounts_.setProfile(account, profile);
  co_return become(signedInId());
}

Task<> LocalAuthService::deleteUser(CancelToken wanted) {
  const std::string account = signedInId();
  co_await ask();
  wanted.throwIfCancelled();
  accounts_.erase(account);
  // Somebody else may have signed in during the wait, and stays signed in.
  if (user_ && user_->userId == account) signOut();
}

bool LocalAuthService::isUserDeleted() const {
  return user_ && device_.isOnline() && accounts_.isErased(user_->userId);
}

void LocalAuthService::signOut() {
  if (!user_) return;
  // leave() gets a reference into user_, so the reset has to come after it.
  leave(user_->userId);
  user_.reset();
  preferences_.remove(userKey);
  stateChanged_();
}

void LocalAuthService::leave(const std::string& account) {
  // Nothing leads back to an account without an identity. Closing it keeps newAccount() from
  // giving out its id again.
  if (accounts_.describe(account).IsAnonymous()) accounts_.close(account);
}

const std::string& LocalAuthService::signedInId() const {
  if (!user_) throw std::runtime_error("nobody is signed in");
  if (isUserDeleted()) throw std::runtime_error("the user has been deleted");
  return user_->userId;
}

/// A device that has lost its count must not slip into an account that has an identity, or was closed.
std::string LocalAuthService::newAccount() {
  // With no count yet and the device id "d7", the first account is "d7" and the next "d7-2". If
  // the count is lost while "d7" has an identity, the loop passes over it and stores 2 with
  // "d7-2".
  for (int number = preferences_.integer(accountsKey) + 1;; ++number) {
    std::string id = number == 1 ? device_.id() : device_.id() + "-" + toText(number);
    if (!accounts_.describe(id).IsAnonymous() || accounts_.isClosed(id)) continue;
    preferences_.set(accountsKey, number);
    return id;
  }
}

std::string LocalAuthService::ownerOf(const zeph::AuthCredential& credential) const {
  if (!credential.IsValid()) throw std::runtime_error("the credential is malformed or has expired");
  return accounts_.ownerOf(credential.providerId, credential.token);
}

AuthService::User LocalAuthService::become(std::string id) {
  preferences_.set(userKey, id);
  User user = accounts_.describe(std::move(id));
  user_ = user;
  // Raised when user_ is complete, so listeners see the new user. The answer is a separate copy,
  // which they can't change by signing in or out.
  stateChanged_();
  return user;
}

}  // namespace ladle
