#pragma once
#include <optional>

#include "foundation/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/container.hpp"
#include "services/social/logins.hpp"

namespace ladle::zeph::inline authentication {

/// The game's way to the social network's login. Game time stands still while that covers the screen.
class IFacebookAccess {
 public:
  virtual ~IFacebookAccess() = default;

  virtual bool IsFacebookAvailable() const = 0;
  bool IsUserLoggedIntoFacebook() const { return CurrentAccessToken().has_value(); }
  virtual std::optional<SocialLogin::AccessToken> CurrentAccessToken() const = 0;

  /// Gives up after two seconds, which is reported. Throws when the service fails to start.
  virtual Task<> InitializeFacebook() = 0;
  /// Whether it has worked tells IsUserLoggedIntoFacebook().
  virtual Task<> LogIntoFacebook() = 0;
  virtual void LogOut() = 0;
};

class FacebookAccess final : public Lifetime, public IFacebookAccess {
 public:
  INJECTED(FacebookAccess, (IZephLogger & logger, IErrorHandler& errorHandler, SessionReloader& sessionReloader,
                            SocialLogin& login, Clock& clock))
      : logger_(logger), errorHandler_(errorHandler), sessionReloader_(sessionReloader), login_(login), clock_(clock) {}

  bool IsFacebookAvailable() const override { return login_.isInitialized(); }
  std::optional<SocialLogin::AccessToken> CurrentAccessToken() const override { return login_.accessToken(); }
  Task<> InitializeFacebook() override;
  Task<> LogIntoFacebook() override;
  void LogOut() override { login_.logOut(); }

 private:
  IZephLogger& logger_;
  IErrorHandler& errorHandler_;
  SessionReloader& sessionReloader_;
  SocialLogin& login_;
  Clock& clock_;
};

class ZephFacebookInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::zeph::inline authentication
