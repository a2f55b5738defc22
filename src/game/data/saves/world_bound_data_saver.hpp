#pragma once
#include <memory>
#include <optional>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/saves/data_file_name.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/data/values/world_session_identifier.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/json.hpp"
#include "services/forward.hpp"

namespace ladle::inline data {

class SaveTrouble;

/// Holds the save of the universe, until he is told that the player has removed it.
struct IUserDataHolder {
  virtual ~IUserDataHolder() = default;
  virtual void OffloadUserData() = 0;
};

/// Saves only what belongs to the player who is there now. Cloud saves take turns: all requests that come during one
/// share the next, which begins when the first has ended. A save that fails is tried again until it succeeds, also on
/// the disk.
class WorldBoundDataSaver final : public Lifetime, public IWorldBoundDataSaver, public IDisposable {
 public:
  static constexpr const char* DeviceIDField = "DeviceIDs";

  INJECTED(WorldBoundDataSaver,
           (WorldSessionIdentifier worldSessionIdentifier, std::shared_ptr<PersistentStateData> persistentStateData,
            std::shared_ptr<PersistentUniverseStateData> persistentUniverseStateData,
            LocalDataHandlers& localDataHandlers, IUserDataAccess& userDataAccess, zeph::IZephIDManager& zephIdManager,
            zeph::IAuthenticationManager& authenticationManager, const Device& device, const Clock& clock,
            zeph::IZephLogger& logger, SavesUnderWay& savesUnderWay, SaveTrouble& trouble,
            zeph::SessionReloader* sessionReloader, IUserDataHolder* userDataHolder));
  ~WorldBoundDataSaver();

  void Lock() override { isLocked_ = true; }
  void LockLocal() override { isLocalLocked_ = true; }
  void Unlock() override { isLocked_ = false; }
  void UnlockLocal() override { isLocalLocked_ = false; }

  Task<> AsyncSaveData(SaveOptions options) override;
  Task<bool> SaveDataToLocal(LocalSaveOptions options) override;
  Task<bool> QueueSaveDataToServer(ServerSaveOptions options) override;
  Task<bool> SettleWithCloud() override;
  void SetLockSaveTimeStamp(bool locked) override { isSaveTimeStampLocked_ = locked; }
  void SaveTimeStamp() override;

  Task<bool> SaveDataToLocalAfterFacebookConnection(const PersistentStateData& stateData,
                                                    const PersistentUniverseStateData& universeStateData,
                                                    std::string worldIdentifier) override;
  Task<bool> SaveDataToRemoteAfterFacebookConnection(const PersistentStateData& stateData,
                                                     std::string worldIdentifier) override;
  void RemoveUserDataAndLock() override;
  void RemoveUserData() override;
  void RemoveServerData() override;
  void RemoveLocalData() override;

  /// A local save that waits for its turn is still written.
  void Dispose() override;

 private:
  /// What the cloud is still to get, and up to which request it has all.
  struct ServerQueue {
    long asked = 0, saved = 0;
    bool withWorld = false, withTimeStamp = false;
  };
  void DetermineOwner();
  void JoinUniverse();
  bool KnowsItsWorlds() const;
  Task<> CountDevices();
  Task<bool> Write(LocalStateWriteWrapper& writer, const PersistentStateData* stateData,
                   const PersistentUniverseStateData& universeStateData);
  Task<> SaveWhenTheDiskAllows();
  Task<> StartSaveDataToServerQueue();
  Task<bool> SaveDataToServer(ServerSaveOptions options);
  Task<bool> SaveOnDeviceFirst();
  Task<JsonNode> WithWorldsThatTheCloudLacks(JsonNode fields);
  Task<bool> MayReplaceField(std::string field, const IPersistentData& state);
  Task<std::optional<IUserDataAccess::Unless>> LookForOtherDevices();
  bool HasPurchases(const std::string& field, const JsonNode& save) const;
  void ReadProgress(const std::string& field, const JsonNode& save, IPersistentData& progress) const;
  void YieldTo(const std::string& field);
  SavePaths PathsOf(const std::string& field) const;

  const WorldSessionIdentifier worldSessionIdentifier_;
  const std::shared_ptr<PersistentStateData> persistentStateData_;
  const std::shared_ptr<PersistentUniverseStateData> persistentUniverseStateData_;
  LocalDataHandlers& localDataHandlers_;
  IUserDataAccess& userDataAccess_;
  zeph::IZephIDManager& zephIdManager_;
  zeph::IAuthenticationManager& authenticationManager_;
  const Device& device_;
  const Clock& clock_;
  zeph::IZephLogger& logger_;
  SavesUnderWay& savesUnderWay_;
  SaveTrouble& trouble_;
  zeph::SessionReloader* sessionReloader_;
  IUserDataHolder* userDataHolder_;

  Owned<LocalStateWriteWrapper> localStateWriteWrapper_;
  CancelSource overrideCts_;
  ServerQueue serverQueue_;
  CancelSource pause_;         // after a cloud save that has failed
  JsonNode changesElsewhere_;  // fields of the cloud's document that other devices have written, when last asked
  int deviceAmount_ = 0;       // that share the player's document; 0 until they were counted
  bool isOwnedByUser_ = false, isLocked_ = false, isLocalLocked_ = false, isSaveTimeStampLocked_ = false;
  bool runningTaskQueue = false, isWaitingForDisk_ = false;
  Subscription authState_;
};

}  // namespace ladle::inline data
