#pragma once
#include <functional>
#include <string>

#include "engine/forward.hpp"
#include "foundation/files/bytes.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"
#include "services/online/authentication.hpp"

namespace ladle::zeph::inline authentication {

/// Links the identity of the device's account to the player's account, or signs in to the one that it has already.
/// When the player takes the game's access away, the game begins anew. It does nothing on a device without that login.
class ZephSignInWithAppleManager final : public Lifetime, public IInitializable, public IDisposable {
 public:
  static constexpr const char* AppleUserIdKey = "AppleUserId";
  /// `linkFound`: the identity had an account of its own, to which the player is signed in now.
  using Callback = std::function<void(bool linkFound, bool successful)>;
  /// Whether the player may become that user.
  using Permission = std::function<Task<bool>(std::string userId)>;

  INJECTED(ZephSignInWithAppleManager,
           (IZephLogger & logger, IAuthenticationManager& authenticationManager, SessionReloader& sessionReloader,
            DeviceLogin& login, Preferences& preferences));

  void Initialize() override;
  void Dispose() override { cts_.cancel(); }

  bool IsSupported() const;
  /// Calls back once, however it ends; a reload of the session ends it. Asks before it signs in to another account.
  void SignInWithApple(Callback callback, Permission mayBecome) {
    SignIn(std::move(callback), std::move(mayBecome)).forget();
  }

  /// `draw` answers so many random bytes.
  static std::string GenerateRandomString(int length, const std::function<Bytes(std::size_t)>& draw);
  static std::string GenerateSHA256NonceFromRawNonce(std::string_view rawNonce);

 private:
  enum class Outcome { Failed, Linked, SignedIn };
  Task<> SignIn(Callback callback, Permission mayBecome);
  Task<Outcome> LogIn(CancelToken token, Permission mayBecome);
  Task<Outcome> LinkAccount(CancelToken token, AuthCredential credential, Permission mayBecome);
  Task<> CheckCredentialStatus(std::string userId);
  void OnRevoked(std::string text);

  IZephLogger& logger_;
  IAuthenticationManager& authenticationManager_;
  SessionReloader& sessionReloader_;
  DeviceLogin& login_;
  Preferences& preferences_;

  CancelSource cts_;
  Subscription revocations_;
};

}  // namespace ladle::zeph::inline authentication
