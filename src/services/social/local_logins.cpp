#include "services/social/local_logins.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "kernel/waits.hpp"
#include "services/accounts/invented_people.hpp"
#include "services/online/authentication.hpp"

namespace ladle {
namespace {

constexpr const char* socialUserKey = "SocialUser";

}  // namespace

// The social network

Task<> LocalSocialLogin::initialize(std::function<void(bool)> onGameShown) {
  onGameShown_ = std::move(onGameShown);
  const AccountChooser::Line& line = chooser_.line();
  co_await seconds(line.delay, TimeKind::Real);
  co_await when([&] { return !line.isSilent; });
  isInitialized_ = !line.failsToStart;
}

Task<> LocalSocialLogin::logIn(std::vector<std::string> readPermissions, CancelToken token) {
  if (!isInitialized_) co_return;
  onGameShown_(false);
  const AccountChooser::Answer answer = co_await chooser_.ask(zeph::FacebookProviderID, std::move(token));
  onGameShown_(true);
  if (answer.identity.empty()) co_return;
  permissions_ = std::move(readPermissions);
  preferences_.set(socialUserKey, answer.identity);
}

void LocalSocialLogin::logOut() {
  preferences_.remove(socialUserKey);
}

std::optional<SocialLogin::AccessToken> LocalSocialLogin::accessToken() const {
  const std::string user = preferences_.text(socialUserKey);
  if (!isInitialized_ || user.empty()) return std::nullopt;
  return AccessToken{user, user, permissions_};
}

// The device's maker

bool LocalDeviceLogin::isSupported() const {
  return device_.platform() == Platform::Iphone;
}

Task<DeviceLogin::Credential> LocalDeviceLogin::logIn(std::string hashedNonce, CancelToken token) {
  const AccountChooser::Answer answer = co_await chooser_.ask(zeph::AppleProviderID, std::move(token));
  if (!answer.failure.empty()) throw Error("Failed", answer.failure);
  if (answer.identity.empty()) throw Error("Canceled", "the player has chosen no account");
  co_return Credential{answer.identity, answer.identity, std::move(hashedNonce)};
}

Task<DeviceLogin::CredentialState> LocalDeviceLogin::credentialState(std::string userId) {
  if (std::string failure = co_await chooser_.reachService({}); !failure.empty()) throw Error("Failed", failure);
  auto person = std::ranges::find(inventedPeople, userId, &InventedPerson::id);
  if (person == std::end(inventedPeople)) co_return CredentialState::NotFound;
  co_return person->isLockedOut ? CredentialState::Revoked : CredentialState::Authorized;
}

}  // namespace ladle
