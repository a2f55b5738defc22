#pragma once
#include <optional>
#include <string>
#include <vector>

#include "kernel/json.hpp"
#include "services/online/authentication.hpp"

namespace ladle::inline data {

/// The player's document in the cloud: a copy of each of his saves, and a few facts about him. Whoever is signed in has
/// one. Questions are answered from the document as the game last read it, with what the game has written since.
///
/// Changes answer whether the cloud has confirmed them. They are refused while it cannot be reached, is too slow, or
/// the document is locked.
class IUserDataAccess {
 public:
  virtual ~IUserDataAccess() = default;

  /// Reads the document, or makes it for a new player. With a forced download the player has to try again until it has
  /// been read.
  virtual Task<> SetupAccessForCurrentUser(CancelToken token, zeph::ForceDownload forceDownload) = 0;
  /// In this session a slow cloud gets more time to answer: the game can't go on without the document.
  virtual void BePatient() = 0;

  virtual Task<bool> UpdateField(std::string field, JsonNode value) = 0;
  /// All members of the object, or none of them. As they were seen: none, too, when another device has written one of
  /// them since FetchChangesOfOtherDevices().
  enum class Unless { Never, ChangedSinceSeen };
  virtual Task<bool> UpdateFields(JsonNode fields, Unless unless = Unless::Never) = 0;
  virtual Task<bool> RemoveFields(std::vector<std::string> fields) = 0;
  virtual Task<bool> RemoveUserData() = 0;

  /// A null node where there is no such field or no document.
  virtual JsonNode GetField(const std::string& field) = 0;
  /// Reads the document if nobody has done that yet.
  virtual Task<bool> ContainsField(std::string field) = 0;
  /// Whether the game has chosen between the field and a save of its own. Before that, nobody may write over it: the
  /// document may just have been too slow to be looked at.
  virtual bool IsFieldSettled(const std::string& field) const = 0;
  /// Only possible, and true, when the document has been read.
  virtual bool SettleField(const std::string& field) = 0;

  /// Asks the cloud for the fields that are neither as this device has read them nor as it has written them. Nothing
  /// when it does not answer.
  virtual Task<std::optional<JsonNode>> FetchChangesOfOtherDevices() = 0;

  virtual void Lock() = 0;
  virtual void Unlock() = 0;
  virtual bool IsSnapshotValid() const = 0;
  virtual Task<JsonNode> GetFieldOfUser(std::string user, std::string field) = 0;
  /// All of them, none for somebody without a document; nothing when the cloud does not answer.
  virtual Task<std::optional<JsonNode>> FetchFieldsOfUser(std::string user) = 0;
  virtual Task<> UpdateVersionNumber(std::string version) = 0;

  // While somebody signs in
  virtual const std::string& CurrentZephUser() const = 0;
  /// Ends, too, when the cloud has not let him in.
  virtual Task<> EnsureCurrentUser(std::string user, CancelToken token) = 0;
  virtual Task<> EnsureLoggedInUser(CancelToken token) = 0;
  virtual Task<> WaitForStateChange(CancelToken token) = 0;
};

}  // namespace ladle::inline data
