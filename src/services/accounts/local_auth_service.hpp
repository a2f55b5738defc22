#pragma once
#include <filesystem>

#include "engine/forward.hpp"
#include "kernel/injected.hpp"
#include "kernel/json.hpp"
#include "services/accounts/auth_service.hpp"
#include "services/line/service_line.hpp"

namespace ladle {

/// Stands in for them. A credential's token is taken for the identity itself, and a file of the cloud says which
/// account each identity belongs to: {"apple.com": {"ada": "4f1c"}}. The device's first account bears the device's id.
class LocalAuthService final : public Lifetime, public AuthService {
 public:
  INJECTED(LocalAuthService, (std::filesystem::path file, Preferences& preferences, const Device& device));

  ServiceLine& line() { return line_; }

  const User* currentUser() const override { return user_ ? &*user_ : nullptr; }
  Event<>& stateChanged() override { return stateChanged_; }
  Task<User> signInAnonymously() override;
  Task<User> signIn(zeph::AuthCredential credential) override;
  Task<User> link(zeph::AuthCredential credential) override;
  Task<User> unlink(std::string providerId) override;
  void signOut() override;

 private:
  Task<> ask() { return cross(*this, line_, device_, "the sign-in service"); }
  const std::string& signedInId() const;
  std::string newAccount();
  std::string ownerOf(const zeph::AuthCredential& credential) const;
  void give(const zeph::AuthCredential& credential, const std::string& account);
  void keepIdentities() const;
  User describeUser(std::string id) const;
  User become(std::string id);

  std::filesystem::path file_;
  Preferences& preferences_;
  const Device& device_;
  ServiceLine line_;
  JsonNode identities_ = JsonNode::object();
  std::optional<User> user_;
  Event<> stateChanged_;
};

}  // namespace ladle
