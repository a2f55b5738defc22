#pragma once
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/controllers/unlock_timer_controller.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class UnlockTimerController final : public IUnlockTimerController, public universe::IWorldDataFixer {
 public:
  INJECTED(UnlockTimerController, (PersistentStateData & state, PersistentUniverseStateData& universeState,
                                   const Clock& clock, zeph::IZephLogger& logger));

  void AddUnlockTimer(const std::string& identifier, Utc requestTime, Utc invocationTime, const std::string& prodID,
                      const std::string& eventName, bool isUniversal) override;
  void RemoveUnlockTimer(const std::string& identifier, bool isUniversal) override;
  bool HasIdentifier(const std::string& identifier) const override;
  void ReduceUnlockTimerInvocationTime(const std::string& identifier, Utc::duration amount) override;
  void IncreaseUnlockTimerInvocationTime(const std::string& identifier, Utc::duration amount) override;
  void PostponeUnlockTimer(const std::string& identifier, Utc::duration amount) override;

  /// A clock that shows less than when the game was last saved was set back: each timer has left what it had then.
  void FixData() override;

 private:
  /// Universal ones first.
  UnlockTimeData* Find(const std::string& identifier) const;

  PersistentStateData& state_;
  PersistentUniverseStateData& universeState_;
  const Clock& clock_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline controllers
