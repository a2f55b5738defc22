#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/object.hpp"
#include "foundation/collections/pool.hpp"
#include "game/economy/forward.hpp"
#include "game/production/unlocks/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

class UnlockReadyWorldUI;
class UnlockTimerWorldUI;

/// Puts a countdown where a line, a table or a worker that was bought will stand, and a tick when the time is over.
/// Meanwhile the plus of that kind is hidden. Products and recipes show their timers on their screens.
class UnlockTimerWorldUIManager final : public Component {
 public:
  using Points = std::vector<Object*>;

  UnlockTimerWorldUIManager();
  ~UnlockTimerWorldUIManager() override;
  INJECT(UnlockTimerWorldUIManager,
         (Named<Points, "ProductLineUIPoints"> linePoints, Named<Points, "TablePoints"> tablePoints,
          Named<Points, "WaiterPoints"> waiterPoints, Named<Points, "CookTimerUIPoints"> cookTimerPoints,
          Named<Points, "CookPlusUIPoints"> cookPoints, Named<Object*, "VIPTablePlusPoint"> vipPoint,
          const UnlockTimerAccessor& timers, UnlockReadyAccessor& ready, const ProductLineContextAccessor& lines,
          const WorkersContextAccessor& workers, SignalBus& signals, Prefabs& prefabs));

  /// The plus of a kind, at any time. Throws for products and recipes.
  void SetUnlockableUI(UnlockType type, UnlockableWorldUIShowerView& plus);

  /// It is paid for, and a countdown or a tick stands in its place. Of staff there is only one at a time.
  bool IsUnderWay(UnlockType type, const std::string& identifier = "static") const;
  /// Calls back whenever that has changed for anything.
  Subscription RegisterToUnderWay(std::function<void()> callback) { return underWayChanged_.add(std::move(callback)); }

 private:
  DESCRIBED(UnlockTimerWorldUIManager);
  template <class Sign>
  using Pool = zeph::Pool<Sign, Ref<Sign>>;
  enum class Stage { Timer, Ready };

  void started() override;
  void destroyed() override;
  template <class Sign>
  std::unique_ptr<Pool<Sign>> MakePool(const std::string& prefab, const std::string& name);

  Task<> AddTimerSoon(EventInfo timer);
  void AddTimer(const EventInfo& timer);
  Task<> RemoveTimerSoon(std::string key);
  void OnUnlockReadyListChanged(const std::string& key);
  Object& GetParentForTimerUI(UnlockType type, const std::string& identifier, Stage stage) const;
  void CoverPlus(UnlockType type);

  std::string timerBubble_, readyBubble_;  // prefabs

  std::vector<Ref<Object>> linePoints_, tablePoints_, waiterPoints_, cookTimerPoints_, cookPoints_, vipPoints_;
  const UnlockTimerAccessor* timers_ = nullptr;
  UnlockReadyAccessor* ready_ = nullptr;
  const ProductLineContextAccessor* lines_ = nullptr;
  const WorkersContextAccessor* workers_ = nullptr;
  SignalBus* signals_ = nullptr;
  Prefabs* prefabs_ = nullptr;

  std::map<UnlockType, Ref<UnlockableWorldUIShowerView>> pluses_;
  std::unique_ptr<Pool<UnlockTimerWorldUI>> timerPool_;
  std::unique_ptr<Pool<UnlockReadyWorldUI>> readyPool_;
  std::map<std::string, Ref<UnlockTimerWorldUI>> timerSigns_;  // by their keys
  std::map<std::string, Ref<UnlockReadyWorldUI>> readySigns_;
  Event<> underWayChanged_;
  Subscriptions listening_;
};

}  // namespace ladle::world
