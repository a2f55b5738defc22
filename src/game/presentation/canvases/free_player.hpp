#pragma once
#include <functional>

#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

/// What opens by itself asks these first.
namespace ladle::world::inline ui {

class IUIElementGate;

/// Keeps popups that only invite the player apart, so that he can play between them. He gets at once what he has earned
/// or paid for; but that opens by itself too, and is to be noted.
class Invitations final {
 public:
  INJECTED(Invitations, (const Clock& clock)) : clock_(clock) {}
  void NotePopup();
  bool IsTime() const;

 private:
  const Clock& clock_;
  double next_ = 0;
};

/// No popup, tutorial or decoration mode has his attention, and no finger is on the screen.
bool IsPlayerFree(const IUICanvasManager& canvases, const ITutorialManager* tutorials);
/// And he is in this world. For a popup that only invites him, it must be time by the invitations too.
bool IsPlayerFree(const IUICanvasManager& canvases, const ITutorialManager* tutorials,
                  const universe::IWorldManager& world, const Invitations* invitations = nullptr);

/// Until `isFree` holds, and still does some seconds later: what he has earned comes first, and flies home.
Task<> WaitForFreeMoment(const Lifetime& owner, std::function<bool()> isFree, double breath, CancelToken token);

/// The first tutorials keep events out of sight: their buttons, their popups and the weekend's offer.
Task<> WaitUntilEventsAreTaught(const Lifetime& owner, const IUIElementGate* gate, CancelToken token);

}  // namespace ladle::world::inline ui
