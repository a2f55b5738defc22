#include "services/accounts/local_auth_service.hpp"

#include <algorithm>
#include <fstream>

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

constexpr const char *userKey = "AuthUser", *accountsKey = "AuthAccountsMade";

const JsonNode* identityOf(const JsonNode& provider, std::string_view account) {
  auto found = std::ranges::find(provider.items(), account, [](const JsonNode& one) { return one.text(); });
  return found == provider.items().end() ? nullptr : &*found;
}

}  // namespace

LocalAuthService::LocalAuthService(std::filesystem::path file, Preferences& preferences, const Device& device)
    : file_(std::move(file)), preferences_(preferences), device_(device) {
  try {
    if (std::ifstream stream(file_); stream)
      identities_ = JsonNode::parse(std::string(std::istreambuf_iterator<char>(stream), {}), file_.string());
  } catch (const JsonError& failure) {
    console::warn(failure.what());
  }
  if (identities_.kind() != JsonNode::Kind::Object) identities_ = JsonNode::object();
  if (std::string id = preferences_.text(userKey); !id.empty()) user_ = describeUser(std::move(id));
}

Task<AuthService::User> LocalAuthService::signInAnonymously() {
  co_await ask();
  co_return become(user_ && user_->IsAnonymous() ? user_->userId : newAccount());
}

Task<AuthService::User> LocalAuthService::signIn(zeph::AuthCredential credential) {
  co_await ask();
  if (ownerOf(credential).empty()) give(credential, newAccount());
  co_return become(ownerOf(credential));
}

Task<AuthService::User> LocalAuthService::link(zeph::AuthCredential credential) {
  co_await ask();
  const std::string account = signedInId(), owner = ownerOf(credential);
  if (!owner.empty() && owner != account) throw LinkConflict({credential});
  if (identityOf(identities_[credential.providerId], account))
    throw std::runtime_error("the user is linked to " + credential.providerId + " already");
  give(credential, account);
  co_return become(account);
}

Task<AuthService::User> LocalAuthService::unlink(std::string providerId) {
  co_await ask();
  const JsonNode* identity = identityOf(identities_[providerId], signedInId());
  if (!identity) throw std::runtime_error("the user is not linked to " + providerId);
  identities_.find(providerId)->remove(std::string(identity->name()));
  keepIdentities();
  co_return become(signedInId());
}

void LocalAuthService::signOut() {
  if (!std::exchange(user_, {})) return;
  preferences_.remove(userKey);
  stateChanged_();
}

const std::string& LocalAuthService::signedInId() const {
  if (!user_) throw std::runtime_error("nobody is signed in");
  return user_->userId;
}

std::string LocalAuthService::newAccount() {
  int number = preferences_.integer(accountsKey) + 1;
  preferences_.set(accountsKey, number);
  return number == 1 ? device_.id() : device_.id() + "-" + toText(number);
}

std::string LocalAuthService::ownerOf(const zeph::AuthCredential& credential) const {
  if (credential.token.empty()) throw std::runtime_error("the credential is malformed or has expired");
  return std::string(identities_[credential.providerId][credential.token].text());
}

void LocalAuthService::give(const zeph::AuthCredential& credential, const std::string& account) {
  JsonNode provider = identities_[credential.providerId];
  provider.set(credential.token, account);
  identities_.set(credential.providerId, std::move(provider));
  keepIdentities();
}

void LocalAuthService::keepIdentities() const {
  std::filesystem::create_directories(file_.parent_path());
  if (!(std::ofstream(file_) << toJson(identities_, JsonStyle::Pretty) << '\n').flush())
    throw std::runtime_error("the sign-in service cannot keep its accounts");
}

AuthService::User LocalAuthService::describeUser(std::string id) const {
  User user{std::move(id)};
  for (const JsonNode& provider : identities_.items()) {
    const JsonNode* identity = identityOf(provider, user.userId);
    if (!identity) continue;
    user.providerIds.push_back(provider.name());
    user.displayName = identity->name();
  }
  return user;
}

AuthService::User LocalAuthService::become(std::string id) {
  preferences_.set(userKey, id);
  User user = describeUser(std::move(id));
  user_ = user;
  stateChanged_();
  return user;
}

}  // namespace ladle
