/*
 * Declares the controller behind IUnlockController, which decides whether something may be
 * unlocked and records it. The Can methods, along with VIPTableIsReadyToUnlock, only read; the
 * Unlock methods call them before they write. Keys that wait for a tap are looked up and removed
 * through ready_, while timers_ is only asked.
 */
#pragma once
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/controllers/unlock_controller.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

/// Lines, tables and staff that take time may be unlocked once they wait for the player's tap; products and recipes
/// while their timer is just ending. What takes no time may be unlocked at once.
class UnlockController final : public IUnlockController {
 public:
  INJECTED(UnlockController, (const EconomicData& economicData, zeph::IZephLogger& logger, PersistentStateData& state,
                              PersistentUniverseStateData& universeState, SignalBus& signals,
                              const IUnlockTimerController& timers, IUnlockReadyController& ready));

  void UnlockProductLine(const std::string& identifier) override;
  // Does not throw when the product may not be unlocked: it logs an error and changes nothing.
  void UnlockProduct(const std::string& identifier) override;
  void UnlockRecipe(const std::string& identifier) override;
  void UnlockTable(int tableId) override;
  void UnlockVIPTable() override;
  void UnlockCook() override;
  void UnlockWaiter() override;

  // The decoration methods below check no unlock time, and repeating a call with the same
  // arguments has no further effect on the state.
  void UnlockDecoration(const std::string& skinID) override;
  void UnlockDecorationSpot(const std::string& clusterID) override;
  void SetDecorationPref(const std::string& clusterID, int skinIndex) override;
  void SetDecorationSheening(const std::string& clusterID, bool sheening) override;
  bool IsAnyDecorationSheening() const override;
  bool IsDecorationUnlocked(const std::string& skinID) const override;

  bool IsProductLineUnlocked(const std::string& identifier) const;
  bool IsProductUnlocked(const std::string& identifier) const;
  bool IsRecipeUnlocked(const std::string& identifier) const;

  // These checks change nothing, so they can be called at any time to learn whether the matching
  // unlock would go through. The signature recipe is the exception, as UnlockRecipe takes it
  // without asking.
  bool CanProductLineBeUnlocked(const std::string& identifier) const;
  bool CanProductBeUnlocked(const std::string& identifier) const;
  bool CanRecipeBeUnlocked(const std::string& identifier) const;
  bool CanTableBeUnlocked(int tableId) const;
  bool VIPTableIsReadyToUnlock() const;
  bool CanCookBeUnlocked() const;
  bool CanWaiterBeUnlocked() const;

 private:
  /// For the player's tap.
  bool IsWaiting(UnlockType type, const std::string& identifier = "static") const;
  // Marked noreturn because it ends in a ControllerException, so the code after a failed check is
  // not reached.
  [[noreturn]] void Refuse(const std::string& message) const;
  void SendAnalyticsEvent(const std::string& eventName, const std::string& progId);

  const EconomicData& economicData_;
  zeph::IZephLogger& logger_;
  PersistentStateData& state_;
  // Holds the decoration unlocks, spots and preferences; the other unlocks are in state_.
  PersistentUniverseStateData& universeState_;
  SignalBus& signals_;
  // Const, since the controller only looks for keys here and leaves starting and ending timers to
  // others.
  const IUnlockTimerController& timers_;
  IUnlockReadyController& ready_;
};

}  // namespace ladle::world::inline controllers
