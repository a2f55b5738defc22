#pragma once
#include "engine/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/social/account_chooser.hpp"
#include "services/social/logins.hpp"

// The stand-ins for both logins. They let the player choose one of the invented people, whose id is his token too.
namespace ladle {

class LocalSocialLogin final : public Lifetime, public SocialLogin {
 public:
  INJECTED(LocalSocialLogin, (AccountChooser & chooser, Preferences& preferences))
      : chooser_(chooser), preferences_(preferences) {}

  void setGraphApiVersion(std::string) override {}
  Task<> initialize(std::function<void(bool isShown)> onGameShown) override;
  bool isInitialized() const override { return isInitialized_; }
  void activateApp() override {}

  Task<> logIn(std::vector<std::string> readPermissions, CancelToken token) override;
  void logOut() override;
  std::optional<AccessToken> accessToken() const override;

 private:
  AccountChooser& chooser_;
  Preferences& preferences_;
  std::function<void(bool)> onGameShown_;
  std::vector<std::string> permissions_;
  bool isInitialized_ = false;
};

class LocalDeviceLogin final : public Lifetime, public DeviceLogin {
 public:
  INJECTED(LocalDeviceLogin, (AccountChooser & chooser, const Device& device)) : chooser_(chooser), device_(device) {}

  bool isSupported() const override;
  Task<Credential> logIn(std::string hashedNonce, CancelToken token) override;
  Task<CredentialState> credentialState(std::string userId) override;
  Event<std::string>& revoked() override { return revoked_; }

 private:
  AccountChooser& chooser_;
  const Device& device_;
  Event<std::string> revoked_;
};

}  // namespace ladle
