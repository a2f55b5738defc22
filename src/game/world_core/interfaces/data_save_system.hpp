#pragma once
#include "kernel/task.hpp"

namespace ladle::world::inline systems {

/// Saves the world now and then by itself; others can ask it to do so sooner.
class IDataSaveSystem {
 public:
  virtual ~IDataSaveSystem() = default;
  /// In the end of this frame: whoever asks may be in the midst of a change of which others have yet to hear, as when a
  /// new level's reward comes only after the offers that it brings. Ends when the save has. Never throws.
  virtual Task<> ForceSaveData(bool forceToServer, bool ignoreServer) = 0;
  /// For the moment in which the player leaves, since there may be no other frame. Otherwise the same.
  virtual Task<> SaveAtOnce(bool forceToServer, bool ignoreServer) = 0;
};

}  // namespace ladle::world::inline systems
