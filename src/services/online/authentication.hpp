#pragma once
#include <optional>
#include <string>
#include <utility>

#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline authentication {

/// How something ended that was asked of the cloud.
enum class TaskResult { Success, Fail, Cancel };

struct AuthUserInfo {
  std::string userId;
};

/// Whether what the cloud has of a user must be read before the game goes on: he has saves that he wants to see.
enum class ForceDownload : bool { No, Yes };

/// Who the player is for the cloud.
class IAuthenticationManager {
 public:
  virtual ~IAuthenticationManager() = default;
  virtual bool IsLoggedIn() const = 0;
  virtual const AuthUserInfo* GetActiveUser() const = 0;
  /// As a new user whom nobody knows by name.
  virtual Task<TaskResult> SignInAnonymously(CancelToken token) = 0;
  /// Called after every change of the user, once his player id is settled too.
  virtual Event<ForceDownload>& OnAuthStateChange() = 0;
};

/// Stands in for it: nobody checks who is signed in.
class LocalAuthentication final : public Lifetime, public IAuthenticationManager {
 public:
  explicit LocalAuthentication(std::optional<AuthUserInfo> user) : user_(std::move(user)) {}
  void setUser(std::optional<AuthUserInfo> user, ForceDownload forceDownload = ForceDownload::No) {
    user_ = std::move(user);
    changed_(forceDownload);
  }

  bool IsLoggedIn() const override { return user_.has_value(); }
  const AuthUserInfo* GetActiveUser() const override { return user_ ? &*user_ : nullptr; }
  Task<TaskResult> SignInAnonymously(CancelToken) override {
    if (!user_) setUser(AuthUserInfo{"anonymous"});
    co_return TaskResult::Success;
  }
  Event<ForceDownload>& OnAuthStateChange() override { return changed_; }

 private:
  std::optional<AuthUserInfo> user_;
  Event<ForceDownload> changed_;
};

}  // namespace ladle::zeph::inline authentication
