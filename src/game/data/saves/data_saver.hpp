#pragma once
#include <string>

#include "game/data/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::inline data {

/// How a save differs from the usual one:
///
///   saver.AsyncSaveData({.forceToServer = true}).forget();
struct SaveOptions {
  bool forceToServer = false;  // to the cloud too, also where this is the player's only device
  bool onlyUniverseData = false;
  bool ignoreServer = false;  // on this device only
  bool firstSave = false;     // leaves the time stamps as they are
};

struct LocalSaveOptions {
  bool firstSave = false, onlyUniverse = false;
  bool overrideCurrentSave = false;  // ends the saves of this world that are under way
};
struct ServerSaveOptions {
  bool firstSave = false, onlyUniverse = false;
  bool atOnce = false;  // the player waits, so no pause after a save that has failed is kept
};

/// Keeps one loaded world and the universe, on the device and in the cloud. It takes the state as it is at the call;
/// what changes later is for the next save. Saves never throw: what goes wrong is logged, and the files and the cloud
/// keep what they had.
class IWorldBoundDataSaver {
 public:
  virtual ~IWorldBoundDataSaver() = default;

  // Locks last until they are taken away: nothing is saved at all, or nothing on this device.
  virtual void Lock() = 0;
  virtual void LockLocal() = 0;
  virtual void Unlock() = 0;
  virtual void UnlockLocal() = 0;

  /// On the device, and then in the cloud if that is due. Ends when both have.
  virtual Task<> AsyncSaveData(SaveOptions options = {}) = 0;

  /// Whether all of it is on the disk now. Of several saves that wait for their turn only the newest is written.
  virtual Task<bool> SaveDataToLocal(LocalSaveOptions options = {}) = 0;

  /// Whether the cloud has all of it now, or something newer. Tries again for two minutes.
  virtual Task<bool> QueueSaveDataToServer(ServerSaveOptions options = {}) = 0;

  /// True once it is sure that the cloud has no restaurant to which this player's must give way. If it has one, the
  /// game begins anew with that.
  virtual Task<bool> SettleWithCloud() = 0;

  /// While locked, saves do not change when the states say that they were saved.
  virtual void SetLockSaveTimeStamp(bool locked) = 0;
  virtual void SaveTimeStamp() = 0;

  /// For a player who has just signed in to an account with other saves: those are kept for the player he is now.
  virtual Task<bool> SaveDataToLocalAfterFacebookConnection(const PersistentStateData& stateData,
                                                            const PersistentUniverseStateData& universeStateData,
                                                            std::string worldIdentifier) = 0;
  virtual Task<bool> SaveDataToRemoteAfterFacebookConnection(const PersistentStateData& stateData,
                                                             std::string worldIdentifier) = 0;

  // For players who want to be forgotten, or to begin anew.
  virtual void RemoveUserDataAndLock() = 0;
  virtual void RemoveUserData() = 0;
  virtual void RemoveServerData() = 0;
  virtual void RemoveLocalData() = 0;
};

}  // namespace ladle::inline data
