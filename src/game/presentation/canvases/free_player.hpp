#pragma once
#include <functional>

#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/task.hpp"

/// What opens by itself asks these first.
namespace ladle::world::inline ui {

class IUIElementGate;

/// No popup, tutorial or decoration mode has his attention, and no finger is on the screen.
bool IsPlayerFree(const IUICanvasManager& canvases, const ITutorialManager* tutorials);
/// And he is in this world.
bool IsPlayerFree(const IUICanvasManager& canvases, const ITutorialManager* tutorials,
                  const universe::IWorldManager& world);

/// Until `isFree` holds, and still does some seconds later: what he has earned comes first, and flies home.
Task<> WaitForFreeMoment(const Lifetime& owner, std::function<bool()> isFree, double breath, CancelToken token);

/// The first tutorials keep events out of sight: their buttons, their popups and the weekend's offer.
Task<> WaitUntilEventsAreTaught(const Lifetime& owner, const IUIElementGate* gate, CancelToken token);

}  // namespace ladle::world::inline ui
