#pragma once
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/injection/injected.hpp"

/// Between the player's purchases and the timers for them, which go on while the game is closed.
namespace ladle::world::inline systems {

/// Keeps all such timers, whatever they are for.
class UnlockSaverSystem final : public IPersistentEventSaver {
 public:
  INJECTED(UnlockSaverSystem,
           (IUnlockTimerController & controller, const UnlockTimerAccessor& accessor, IDataSaveSystem& dataSaveSystem));

  /// And saves the world at once.
  void AddToPersistentData(const EventInfo& info) override;
  void RemoveFromPersistentData(const std::string& identifier, bool isUniversal) override;
  std::vector<EventInfo> GetSavedTimers() const override;
  void ReduceEventTime(const std::string& identifier, Utc::duration amount) override;
  void IncreaseEventTime(const std::string& identifier, Utc::duration amount) override;
  void PostponeEvent(const std::string& identifier, Utc::duration amount) override;

 private:
  IUnlockTimerController& controller_;
  const UnlockTimerAccessor& accessor_;
  IDataSaveSystem& dataSaveSystem_;
};

/// Unlocks the product or recipe whose time has come. Everything else then waits for the player's tap.
class UnlockRealizerSystem final {
 public:
  INJECTED(UnlockRealizerSystem,
           (const UnlockAccessor& unlocked, IUnlockController& unlocks, IUnlockReadyController& ready));
  bool RealizeEvent(const EventInfo& info);

 private:
  const UnlockAccessor& unlocked_;
  IUnlockController& unlocks_;
  IUnlockReadyController& ready_;
};

/// Passes on the timers of purchases, and agrees to all others: those who started them see to them. The restaurant
/// manager of another world is left to that world, which still has to count what he earned.
class PersistentTimelineEventRealizerSystem final : public IPersistentEventRealizer,
                                                    public IInitializable,
                                                    public IDisposable {
 public:
  INJECTED(PersistentTimelineEventRealizerSystem,
           (IPersistentTimelineRealizationRegistry & registry, UnlockRealizerSystem& unlocks,
            const universe::IWorldManager& world, zeph::IZephLogger& logger));

  void Initialize() override { registry_.RegisterListener(*this); }
  void Dispose() override { registry_.UnregisterListener(*this); }
  bool RealizeEvent(const EventInfo& info) override;

 private:
  IPersistentTimelineRealizationRegistry& registry_;
  UnlockRealizerSystem& unlocks_;
  const universe::IWorldManager& world_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline systems
