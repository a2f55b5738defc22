#pragma once
#include "kernel/task.hpp"

namespace ladle::world::inline systems {

/// Saves the world now and then by itself; others can ask it to do so at once.
class IDataSaveSystem {
 public:
  virtual ~IDataSaveSystem() = default;
  /// Ends when the save has. Never throws.
  virtual Task<> ForceSaveData(bool forceToServer, bool ignoreServer) = 0;
};

}  // namespace ladle::world::inline systems
