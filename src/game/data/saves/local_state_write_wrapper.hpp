#pragma once
#include <optional>
#include <string>
#include <system_error>

#include "foundation/diagnostics/system_tracker.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/saves/data_file_name.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::inline data {

/// Thrown to those whose save a later one makes needless.
struct DiscardedFromQueue : OperationCancelled {};

/// Writes one world of a player, and the universe, on this device. While a write is under way one more may wait; it
/// takes the states as they are when its turn comes. Other worlds that have changed since they were written are written
/// along, since the universe may have paid for what they have.
class LocalStateWriteWrapper final : public Lifetime, public zeph::ITrackableSystem {
 public:
  LocalStateWriteWrapper(std::string_view userIdentifier, std::string_view worldIdentifier,
                         LocalDataHandlers& localDataHandlers, zeph::IZephLogger& logger);
  ~LocalStateWriteWrapper();

  /// Without a world only the universe is written, and a world whose write was discarded, cancelled or failed before.
  /// The states stay with the caller, until Dispose(). True once all is on the disk; false when it could not be written
  /// or was cancelled meanwhile. Throws OperationCancelled to those who were cancelled, or discarded, while they
  /// waited.
  Task<bool> EnqueueWriteObject(const PersistentStateData* worldStateData,
                                const PersistentUniverseStateData& universeStateData, CancelToken token);

  /// Why the disk has refused the last write that came to its end, if it has.
  const std::optional<std::error_code>& LastFailure() const { return lastFailure_; }

  /// Both saves with their backups.
  void RemoveTargetFile();
  /// Looks at the states for the last time: who waits for his turn is written now.
  void Dispose();

  zeph::UnitSystemData GetSystemData() override;

 private:
  struct Snapshot;
  Task<bool> WriteObject(CancelToken token);
  Snapshot TakeSnapshot();

  LocalDataHandlers& localDataHandlers_;
  zeph::IZephLogger& logger_;
  SavePaths universePaths_, worldPaths_;

  const PersistentStateData* worldStateData_ = nullptr;
  const PersistentUniverseStateData* universeStateData_ = nullptr;
  bool worldIsUnsaved_ = false;
  std::string worldStateDataSnapshot_, universeStateDataSnapshot_;  // as they were written last
  bool lastUniverseWriteSuccess_ = false, lastWorldWriteSuccess_ = false;

  bool alreadySaving_ = false, isGathering_ = false, isDisposed_ = false;
  long lastSaveRequestId_ = 0, lastWrittenId_ = 0;
  std::optional<std::error_code> lastFailure_;
  Subscription gathering_;
};

}  // namespace ladle::inline data
