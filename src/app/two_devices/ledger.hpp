#pragma once
#include <memory>

#include "game/data/forward.hpp"
#include "kernel/event.hpp"

namespace ladle {

class Driver;
class Host;

/// Gems don't come from nowhere, nor go there. What the player wins is noted in the universe's save, what he spends in
/// that of the world where he got something for it, and what he pays for is in his purchases. So in all saves that
/// belong together the sum is the same for ever, however he plays, and a universe that is played with the worlds of
/// another copy shows.
class Ledger {
 public:
  /// To be told of every frame. Notes what has changed between frames before the next one begins, and the rest before
  /// its saves.
  void keep(Driver& driver);

 private:
  void note(Driver& driver);

  Host* host_ = nullptr;
  Subscriptions noting_;
  std::shared_ptr<const PersistentUniverseStateData> universe_;  // that of the last frame, with so many gems
  long gems_ = 0;
};

/// That sum, of what the player would find if he went round his worlds now.
long sumOfLedger(Driver& driver);

}  // namespace ladle
