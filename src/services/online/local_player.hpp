/*
 * Answers the questions about the player from memory, without a service or a wait.
 * LocalAuthentication holds a user or none, and each change of him goes through setUser(), which
 * tells the listeners. LocalZephID holds the player id. Neither knows of the other, so a new user
 * does not change the player id.
 */
#pragma once
#include <optional>
#include <utility>

#include "services/online/authentication.hpp"
#include "services/online/player_id.hpp"

// For tools and tests that need a player, but none of the game's start: he is who they say.
namespace ladle::zeph::inline authentication {

class LocalAuthentication final : public Lifetime, public IAuthenticationManager {
 public:
  explicit LocalAuthentication(std::optional<AuthUserInfo> user) : user_(std::move(user)) {}
  // The id before is taken first, since the assignment overwrites it. Listeners are called before
  // this returns, also when the user is the same as before.
  void setUser(std::optional<AuthUserInfo> user, ForceDownload forceDownload = ForceDownload::No) {
    UserId previous = id();
    user_ = std::move(user);
    changed_(previous, id(), forceDownload);
  }

  bool IsLoggedIn() const override { return user_.has_value(); }
  // Points into user_, so it is good only until the next setUser().
  const AuthUserInfo* GetActiveUser() const override { return user_ ? &*user_ : nullptr; }
  bool IsLinkedToProvider(std::string_view) const override { return false; }
  Task<TaskResult> SignInAnonymously(CancelToken, PushLocal) override {
    // Somebody who is there already stays, and no change is reported.
    if (!user_) setUser(AuthUserInfo{"anonymous"});
    co_return TaskResult::Success;
  }
  Task<TaskResult> SignInWithWithCredential(CancelToken, AuthCredential) override { co_return TaskResult::Fail; }
  Task<LinkResult> LinkCredential(CancelToken, AuthCredential) override { co_return LinkResult{TaskResult::Fail}; }
  Task<TaskResult> UnlinkProvider(CancelToken, std::string) override { co_return TaskResult::Fail; }
  Task<TaskResult> UpdateProfile(CancelToken, UserProfile) override { co_return TaskResult::Fail; }
  AuthStateChange& OnAuthStateChange() override { return changed_; }

 private:
  // Nobody signed in gives an empty CloudId. ZephId is empty in either case.
  UserId id() const { return {user_ ? user_->userId : "", ""}; }

  std::optional<AuthUserInfo> user_;
  AuthStateChange changed_;
};

class LocalZephID final : public Lifetime, public IZephIDManager {
 public:
  explicit LocalZephID(std::string id) : id_(std::move(id)) {}
  void setId(std::string id) { id_ = std::move(id); }

  const std::string& ZephID() const override { return id_; }
  bool IsKnownToCloud() const override { return true; }
  Task<bool> IsZephIDExistInLocal() override { co_return ZephIDValid(); }
  Task<> SetZephID() override { co_return; }
  Task<> EraseSavedZephID() override { co_return id_.clear(); }
  void Forget() override { id_.clear(); }
  Task<bool> RefreshZephID(CancelToken, std::string, OverrideLocal, ForceRemoteData) override { co_return true; }
  // Takes the id as its own, whichever user it is pushed for.
  Task<> PushLocalZephID(CancelToken, std::string, std::string id, WhoWaits) override {
    co_return setId(std::move(id));
  }

 private:
  std::string id_;
};

}  // namespace ladle::zeph::inline authentication
