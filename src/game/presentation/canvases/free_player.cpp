/*
 * Decides whether the player can be disturbed, and lets tasks wait for such a moment. The checks
 * are polled from the canvas manager, the tutorials and the world, while Invitations adds a pause
 * after each noted popup.
 */
#include "game/presentation/canvases/free_player.hpp"

#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/tutorial_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/clock.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

bool IsPlayerFree(const IUICanvasManager& canvases, const ITutorialManager* tutorials) {
  return !canvases.IsAnyPopupOpen() && !canvases.IsDecorationModeActive() && !canvases.IsPlayerTouching() &&
         !(tutorials && tutorials->ActiveTutorialExists());
}

bool IsPlayerFree(const IUICanvasManager& canvases, const ITutorialManager* tutorials,
                  const universe::IWorldManager& world, const Invitations* invitations) {
  // Without invitations the pause between popups is not asked for.
  return world.LoadingComplete() && world.IsActive() && (!invitations || invitations->IsTime()) &&
         IsPlayerFree(canvases, tutorials);
}

// With a breath of 3, a player free at second 10 is asked again at 13. If he is busy then, the
// wait starts over; what came and went in between goes unnoticed.
Task<> WaitForFreeMoment(const Lifetime&, std::function<bool()> isFree, double breath, CancelToken token) {
  do {
    co_await when([&isFree] { return isFree(); }, token);
    co_await seconds(breath, token);
  } while (!isFree());
}

void Invitations::NotePopup() {
  constexpr double playtime = 40;
  // A popup noted at second 100 blocks invitations until 140. As next_ starts at 0, the first one
  // need not wait.
  next_ = clock_.unscaledTime() + playtime;
}

bool Invitations::IsTime() const {
  return clock_.unscaledTime() >= next_;
}

Task<> WaitUntilEventsAreTaught(const Lifetime&, const IUIElementGate* gate, CancelToken token) {
  while (gate && gate->IsHeldBack("events")) co_await seconds(2, token);
}

}  // namespace ladle::world::inline ui
