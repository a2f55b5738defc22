#pragma once
#include <string>

#include "game/events/world/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline accessors {
class WorldUnlockAccessor;
}

namespace ladle::world::inline ui {
class IUIElementGate;
}

namespace ladle::world::inline systems {

/// Shows the player what he has not asked for, once nothing else has his attention; a newer request replaces one that
/// waits. In an ordinary world that is the popup of an event that runs, once a load and until he has been there.
/// In an event world it is the pass at each threshold, and at the event's end his rewards and the way home.
class EventWorldUIManagerSystem final : public Lifetime, public IInitializable, public IDisposable {
 public:
  INJECTED(EventWorldUIManagerSystem,
           (const EventWorldContextAccessor& events, QuorEventPassContextAccessor& passes,
            const EventWorldActivationSystem& activation, WorldUnlockAccessor& worlds, universe::IWorldManager& world,
            IUICanvasManager& canvases, const CanvasUIsAccessor& screens, const ITutorialManager* tutorials,
            const IUIElementGate* gate, Invitations& invitations));
  void Initialize() override;
  void Dispose() override;

 private:
  void WatchFromOutside(EventWorldAccessor& event);
  void WatchFromInside(EventWorldAccessor& event);
  bool ShouldEventWorldStartedPopupBeShown(const EventWorldAccessor& event) const;
  Task<> RequestEventWorldPopup(const EventWorldAccessor* event, CancelToken token);
  Task<> RequestEventPassUI(CancelToken token);
  Task<> EndVisit(const EventWorldAccessor* event, CancelToken token);
  Task<> FreeScreen(CancelToken token, const Invitations* invitations = nullptr);
  CancelToken NewRequest();

  const EventWorldContextAccessor& events_;
  QuorEventPassContextAccessor& passes_;
  const EventWorldActivationSystem& activation_;
  WorldUnlockAccessor& worlds_;
  universe::IWorldManager& world_;
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  const ITutorialManager* tutorials_;
  const IUIElementGate* gate_;
  Invitations& invitations_;

  bool isOver_ = false;
  CancelSource request_;
  Subscriptions listening_;
};

}  // namespace ladle::world::inline systems
