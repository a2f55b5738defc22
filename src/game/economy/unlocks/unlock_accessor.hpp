#pragma once
#include <string>

#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

class DecorationAccessor;

/// What the player has already, and how he gets what waits for his tap. Of what the world does not know he has nothing.
class UnlockAccessor final {
 public:
  INJECTED(UnlockAccessor,
           (const PersistentStateData& state, const DecorationAccessor& decorations, IUnlockController& controller));

  bool IsProductLineUnlocked(const std::string& identifier) const;
  bool IsProductUnlocked(const std::string& identifier) const;
  bool IsRecipeUnlocked(const std::string& identifier) const;
  bool IsTableUnlocked(int tableId) const;
  bool IsVIPBoostUnlocked() const;
  bool IsDecorationUnlocked(const std::string& skinID) const;
  bool IsDecorationSpotUnlocked(const std::string& clusterID) const;

  // These throw when it may not be unlocked yet.
  /// Whatever has this key of the UnlockableEventKeyGenerator.
  void AttemptUnlock(const std::string& hashedIdentifier);
  void AttemptUnlockProductLine(const std::string& identifier);
  void AttemptUnlockProduct(const std::string& identifier);
  void AttemptUnlockRecipe(const std::string& identifier);
  /// Takes the number as it stands in the table's key.
  void AttemptUnlockTable(const std::string& tableId);
  void AttemptUnlockVIPTable();
  void AttemptUnlockCook();
  void AttemptUnlockWaiter();
  void AttemptUnlockDecoration(const std::string& skinID);
  void AttemptUnlockDecorationSpot(const std::string& clusterID);

 private:
  const PersistentStateData& state_;
  const DecorationAccessor& decorations_;
  IUnlockController& controller_;
};

}  // namespace ladle::world::inline accessors
