#pragma once
#include <functional>
#include <optional>
#include <set>
#include <string>

#include "engine/forward.hpp"
#include "foundation/diagnostics/system_tracker.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/saves/user_document.hpp"
#include "kernel/injection/injected.hpp"
#include "services/documents/document_store.hpp"
#include "services/forward.hpp"

namespace ladle::inline data {

class UserDataAccess final : public Lifetime, public IUserDataAccess, public zeph::ITrackableSystem {
 public:
  INJECTED(UserDataAccess,
           (DocumentStore & store, const Device& device, zeph::IZephIDManager& zephidManager, zeph::IZephLogger& logger,
            zeph::IErrorHandler& errorHandler, const SessionInfo& sessionInfo,
            zeph::IAuthenticationManager& authenticationManager, zeph::SessionReloader* sessionReloader));

  Task<> SetupAccessForCurrentUser(CancelToken token, zeph::ForceDownload forceDownload) override;
  void BePatient() override { patience_ = mostPatience; }
  Task<bool> UpdateField(std::string field, JsonNode value) override;
  Task<bool> UpdateFields(JsonNode fields, Unless unless) override;
  Task<bool> RemoveFields(std::vector<std::string> fields) override;
  Task<bool> RemoveUserData() override;
  JsonNode GetField(const std::string& field) override;
  Task<bool> ContainsField(std::string field) override;
  bool IsFieldSettled(const std::string& field) const override { return settledFields_.contains(field); }
  bool SettleField(const std::string& field) override;
  Task<std::optional<JsonNode>> FetchChangesOfOtherDevices() override;
  void Lock() override { modificationLocked_ = true; }
  void Unlock() override { modificationLocked_ = false; }
  bool IsSnapshotValid() const override { return latestSnapshot_ && latestSnapshot_->exists; }
  Task<JsonNode> GetFieldOfUser(std::string user, std::string field) override;
  Task<std::optional<JsonNode>> FetchFieldsOfUser(std::string user) override;
  Task<> UpdateVersionNumber(std::string version) override;
  const std::string& CurrentZephUser() const override { return currentZephUser; }
  Task<> EnsureCurrentUser(std::string user, CancelToken token) override;
  Task<> EnsureLoggedInUser(CancelToken token) override;
  Task<> WaitForStateChange(CancelToken token) override;

  zeph::UnitSystemData GetSystemData() override;

 private:
  /// Nothing when the time limit has passed, or the token is cancelled.
  Task<std::optional<DocumentSnapshot>> Fetch(CancelToken token, std::string about = {});
  /// Nothing either when the cloud has refused.
  Task<std::optional<DocumentSnapshot>> FetchDocumentOf(std::string user, double patience);
  /// The same; true when the change has been made.
  Task<bool> Limited(Task<> change, double seconds, CancelToken token = {});
  Task<> CreateUserDocument(CancelToken token);
  Task<> HandleStateChange(zeph::ForceDownload forceDownload);
  Task<bool> Remove(std::function<Task<>()> change, std::string what);
  void Keep(std::optional<DocumentSnapshot> snapshot);
  /// Whatever is known belongs to somebody else.
  void Forget(const std::string& newUser);
  void WarnIfOnline(const std::string& text) const;

  DocumentStore& store_;
  const Device& device_;
  zeph::IZephIDManager& zephidManager_;
  zeph::IZephLogger& logger_;
  zeph::IErrorHandler& errorHandler_;
  const SessionInfo& sessionInfo_;
  zeph::IAuthenticationManager& authenticationManager_;
  const std::string collection_;  // development has players of its own

  std::string userDocument_;    // the id of the document that is used now
  std::string currentZephUser;  // and of the one that was read last
  std::optional<DocumentSnapshot> latestSnapshot_;
  std::set<std::string> settledFields_;
  std::set<std::string> confirmed_;        // updates that have succeeded when last tried, as the log names them
  JsonNode written_ = JsonNode::object();  // since it was read
  JsonNode seen_;                          // when other devices' changes were last asked for
  bool modificationLocked_ = false, attemptedInitialSetup_ = false;
  std::string documentSource_;
  static constexpr double usualPatience = 2, mostPatience = 20;  // seconds that the cloud has to send the document
  double patience_ = usualPatience;
  int stateChanges_ = 0;  // that are being handled
  CancelSource session_;  // a new one asks for the document by itself
  Subscription authState_, reloading_;
};

}  // namespace ladle::inline data
