#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"

namespace ladle::universe {

/// Takes back what a world that fails has done to the universe's save. The player goes on in another one meanwhile,
/// which holds on to the records: so they stay the same objects, and a field that has changed once more is left to him.
/// Only rewards are taken back to the last gem, as they will be paid again.
class SharedSaveUndo final {
 public:
  /// The save as it is from now on.
  explicit SharedSaveUndo(PersistentUniverseStateData& state);
  /// The world has begun. Whatever changes from now on may be the other's work.
  void NoteChanges();
  void Run();

 private:
  std::vector<std::string> Fields() const;
  void TakeBackRewards(const PersistentUniverseStateData& old, const PersistentUniverseStateData& begun);

  PersistentUniverseStateData& state_;
  std::string old_, begun_;
  std::vector<std::string> before_, changed_;  // by field
};

}  // namespace ladle::universe
