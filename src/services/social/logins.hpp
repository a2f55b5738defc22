#pragma once
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle {

/// The login of a social network. It remembers who is logged in from run to run.
class SocialLogin {
 public:
  struct AccessToken {
    std::string text, userId;
    std::vector<std::string> permissions;
  };

  virtual ~SocialLogin() = default;

  virtual void setGraphApiVersion(std::string version) = 0;
  /// `onGameShown` hears when the service's own screens cover the game, and when they have gone. Whether it has worked
  /// tells isInitialized().
  virtual Task<> initialize(std::function<void(bool isShown)> onGameShown) = 0;
  virtual bool isInitialized() const = 0;
  virtual void activateApp() = 0;

  /// Ends when the player has logged in, declined or been refused.
  virtual Task<> logIn(std::vector<std::string> readPermissions, CancelToken token) = 0;
  virtual void logOut() = 0;
  /// Of whoever is logged in.
  virtual std::optional<AccessToken> accessToken() const = 0;
};

/// The login with the account of the device's maker.
class DeviceLogin {
 public:
  struct Credential {
    std::string userId, identityToken, authorizationCode;
  };
  enum class CredentialState { Authorized, Revoked, NotFound, Transferred };
  struct Error : std::runtime_error {
    Error(std::string code, const std::string& text) : std::runtime_error(text), code(std::move(code)) {}
    std::string code;  // "Canceled", "Failed"
  };

  virtual ~DeviceLogin() = default;

  virtual bool isSupported() const = 0;
  /// Asks for the player's name and e-mail address too. Throws an Error, as does the next.
  virtual Task<Credential> logIn(std::string hashedNonce, CancelToken token) = 0;
  virtual Task<CredentialState> credentialState(std::string userId) = 0;
  /// The player has taken the game's access away.
  virtual Event<std::string>& revoked() = 0;
};

}  // namespace ladle
