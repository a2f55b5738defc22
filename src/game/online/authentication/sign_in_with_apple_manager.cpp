#include "game/online/authentication/sign_in_with_apple_manager.hpp"

#include "engine/device/preferences.hpp"
#include "foundation/files/crypto.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "services/social/logins.hpp"

namespace ladle::zeph::inline authentication {

ZephSignInWithAppleManager::ZephSignInWithAppleManager(IZephLogger& logger,
                                                       IAuthenticationManager& authenticationManager,
                                                       SessionReloader& sessionReloader, DeviceLogin& login,
                                                       Preferences& preferences)
    : logger_(logger),
      authenticationManager_(authenticationManager),
      sessionReloader_(sessionReloader),
      login_(login),
      preferences_(preferences) {}

bool ZephSignInWithAppleManager::IsSupported() const {
  return login_.isSupported();
}

// Whether he is still welcome

void ZephSignInWithAppleManager::Initialize() {
  if (!IsSupported()) return;
  revocations_ = login_.revoked().add(this, &ZephSignInWithAppleManager::OnRevoked);
  if (preferences_.has(AppleUserIdKey)) CheckCredentialStatus(preferences_.text(AppleUserIdKey)).forget();
}

Task<> ZephSignInWithAppleManager::CheckCredentialStatus(std::string userId) {
  using enum DeviceLogin::CredentialState;
  try {
    const auto state = co_await login_.credentialState(std::move(userId)).endedBy(cts_.token());
    if (state == Revoked || state == NotFound) preferences_.remove(AppleUserIdKey);
  } catch (const DeviceLogin::Error& error) {
    logger_.W("AppleAuthentication: Error while trying to get credential state {0} {1}", {error.code, error.what()});
  }
}

void ZephSignInWithAppleManager::OnRevoked(std::string text) {
  logger_.I("AppleAuthentication: Received revoked callback " + text);
  preferences_.remove(AppleUserIdKey);
  sessionReloader_.ReloadSession(cts_.token()).forget();
}

// Signing in

std::string ZephSignInWithAppleManager::GenerateRandomString(int length,
                                                             const std::function<Bytes(std::size_t)>& draw) {
  constexpr std::string_view alphabet = "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._";
  if (length < 1) throw std::invalid_argument("Expected nonce to have positive length");
  std::string nonce;
  while (std::ssize(nonce) < length)
    for (std::uint8_t byte : draw(16))
      if (byte < alphabet.size() && std::ssize(nonce) < length) nonce += alphabet[byte];
  return nonce;
}

std::string ZephSignInWithAppleManager::GenerateSHA256NonceFromRawNonce(std::string_view rawNonce) {
  return Crypto::Sha256Text(rawNonce);
}

Task<> ZephSignInWithAppleManager::SignIn(Callback callback, Permission mayBecome) {
  CancelSource attempt{cts_.token()};  // in a new session nobody has locked the saver
  Subscription reloading = sessionReloader_.OnReloadSession().add([&] { attempt.cancel(); });
  const Outcome outcome = (co_await LogIn(attempt.token(), std::move(mayBecome)).quietly()).value_or(Outcome::Failed);
  callback(outcome == Outcome::SignedIn, outcome != Outcome::Failed);
}

Task<ZephSignInWithAppleManager::Outcome> ZephSignInWithAppleManager::LogIn(CancelToken token, Permission mayBecome) {
  if (!IsSupported()) co_return Outcome::Failed;
  std::string rawNonce = GenerateRandomString(32, Crypto::RandomBytes);
  DeviceLogin::Credential credential;
  try {
    credential = co_await login_.logIn(GenerateSHA256NonceFromRawNonce(rawNonce), token);
  } catch (const DeviceLogin::Error& error) {
    logger_.W("AppleAuthentication: Quick Login Failed {0} {1}", {error.code, error.what()});
    co_return Outcome::Failed;
  }
  preferences_.set(AppleUserIdKey, credential.userId);
  if (credential.identityToken.empty() || credential.authorizationCode.empty()) {
    logger_.W("Unknown Credential for user: " + credential.userId + ". Try Again");
    co_return Outcome::Failed;
  }
  co_return co_await LinkAccount(std::move(token),
                                 IAuthenticationManager::GenerateAppleCredential(
                                     credential.identityToken, std::move(rawNonce), credential.authorizationCode),
                                 std::move(mayBecome));
}

Task<ZephSignInWithAppleManager::Outcome> ZephSignInWithAppleManager::LinkAccount(CancelToken token,
                                                                                  AuthCredential credential,
                                                                                  Permission mayBecome) {
  const char* complaint = "AppleAuthentication: Error While Linking Credential,";
  try {
    const LinkResult link = co_await authenticationManager_.LinkCredential(token, std::move(credential));
    if (link.result == TaskResult::Success) {
      logger_.I("AppletAuthentication: Apple Account Linked");
      co_return Outcome::Linked;
    }
    if (!link.conflict || !co_await mayBecome(link.conflict->userId).endedBy(token)) co_return Outcome::Failed;

    logger_.I("AppleAuthentication: Signing in with credentials");
    complaint = "AppleAuthentication: Error While Signing With Credential,";
    auto result = co_await authenticationManager_.SignInWithWithCredential(token, link.conflict->updatedCredential);
    co_return result == TaskResult::Success ? Outcome::SignedIn : Outcome::Failed;
  } catch (const std::exception&) {
    logger_.E(complaint, {}, std::current_exception());
    co_return Outcome::Failed;
  }
}

}  // namespace ladle::zeph::inline authentication
