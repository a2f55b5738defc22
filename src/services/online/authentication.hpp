#pragma once
#include <optional>
#include <string>
#include <utility>

namespace ladle::zeph::inline authentication {

/// How something ended that was asked of the cloud.
enum class TaskResult { Success, Fail, Cancel };

struct AuthUserInfo {
  std::string userId;
};

/// Who the player is for the cloud.
class IAuthenticationManager {
 public:
  virtual ~IAuthenticationManager() = default;
  virtual bool IsLoggedIn() const = 0;
  virtual const AuthUserInfo* GetActiveUser() const = 0;
};

/// Stands in for it: nobody checks who is signed in.
class LocalAuthentication final : public IAuthenticationManager {
 public:
  explicit LocalAuthentication(std::optional<AuthUserInfo> user) : user_(std::move(user)) {}
  void setUser(std::optional<AuthUserInfo> user) { user_ = std::move(user); }

  bool IsLoggedIn() const override { return user_.has_value(); }
  const AuthUserInfo* GetActiveUser() const override { return user_ ? &*user_ : nullptr; }

 private:
  std::optional<AuthUserInfo> user_;
};

}  // namespace ladle::zeph::inline authentication
