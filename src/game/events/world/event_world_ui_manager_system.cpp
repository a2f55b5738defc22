/*
 * Shows event popups, the pass and the end of a visit, each from a signal and none before the
 * screen is free. Initialize chooses by the current world: inside an event world it listens to
 * that event and its pass, elsewhere to the state of each event. A listener starts a coroutine
 * that waits, checks again that its reason still holds, and then requests a canvas. The coroutines
 * share one cancel source, so a new request ends the one that waits.
 */
#include "game/events/world/event_world_ui_manager_system.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/events/world/event_world_activation_system.hpp"
#include "game/events/world/event_world_screen_data.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline systems {

EventWorldUIManagerSystem::EventWorldUIManagerSystem(const EventWorldContextAccessor& events,
                                                     QuorEventPassContextAccessor& passes,
                                                     const EventWorldActivationSystem& activation,
                                                     WorldUnlockAccessor& worlds, universe::IWorldManager& world,
                                                     IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                                                     const ITutorialManager* tutorials, const IUIElementGate* gate,
                                                     Invitations& invitations)
    : events_(events),
      passes_(passes),
      activation_(activation),
      worlds_(worlds),
      world_(world),
      canvases_(canvases),
      screens_(screens),
      tutorials_(tutorials),
      gate_(gate),
      invitations_(invitations) {}

void EventWorldUIManagerSystem::Initialize() {
  if (events_.IsEventWorld(world_.WorldIdentifier())) return WatchFromInside(events_.Get(world_.WorldIdentifier()));
  for (EventWorldAccessor* event : events_.GetAll()) WatchFromOutside(*event);
}

void EventWorldUIManagerSystem::Dispose() {
  // With the listeners gone first, no signal can start a request that the cancel below would miss.
  listening_.clear();
  request_.cancel();
}

// In an ordinary world

void EventWorldUIManagerSystem::WatchFromOutside(EventWorldAccessor& event) {
  // Registering calls the listener at once with the present state, so an event that already runs
  // is offered without waiting for a change.
  listening_ += event.RegisterToEventWorldStateChange([this, &event](auto&&...) {
    if (ShouldEventWorldStartedPopupBeShown(event)) RequestEventWorldPopup(&event, NewRequest()).forget();
  });
}

bool EventWorldUIManagerSystem::ShouldEventWorldStartedPopupBeShown(const EventWorldAccessor& event) const {
  return event.State() == EventWorldState::Active && !activation_.GetIsEventVisited(event.WorldId()) &&
         !world_.IsEventPopupShownInSession;
}

Task<> EventWorldUIManagerSystem::RequestEventWorldPopup(const EventWorldAccessor* event, CancelToken token) {
  co_await WaitUntilEventsAreTaught(*this, gate_, token);
  co_await FreeScreen(token, &invitations_);
  // The waits may be long. By now the event may have ended or the session's flag may be set, so
  // the question is asked a second time.
  if (!ShouldEventWorldStartedPopupBeShown(*event)) co_return;
  canvases_.RequestCanvas(screens_.EventWorldPopupUIIdentifier(), EventWorldPopupCanvasData{event->WorldId()});
  invitations_.NotePopup();
  world_.IsEventPopupShownInSession = true;
}

// In an event world

void EventWorldUIManagerSystem::WatchFromInside(EventWorldAccessor& event) {
  listening_ += passes_.Get(event.WorldId()).RegisterToThresholdSurpassed([this](int, int) {
    // After the end a late threshold must not get this far: NewRequest would cancel EndVisit, and
    // with it the way home.
    if (!isOver_) RequestEventPassUI(NewRequest()).forget();
  });
  listening_ += event.RegisterToEventWorldStateChange([this, &event](auto&, EventWorldState state, auto&) {
    // The exchange lets EndVisit start once, however often the state is signalled. As registering
    // also reports the present state, entering a world whose event is already over starts it
    // immediately.
    if (state == EventWorldState::CollectRewards && !std::exchange(isOver_, true))
      EndVisit(&event, NewRequest()).forget();
  });
}

Task<> EventWorldUIManagerSystem::RequestEventPassUI(CancelToken token) {
  co_await FreeScreen(token);
  if (!passes_.GetCurrent().HasClaimableReward()) co_return;  // he has been there by himself
  canvases_.RequestCanvas(screens_.EventPassCanvasUIIdentifier(), EventPassUIData{"Default", world_.WorldIdentifier()});
  invitations_.NotePopup();
  world_.IsEventPopupShownInSession = true;
}

Task<> EventWorldUIManagerSystem::EndVisit(const EventWorldAccessor* event, CancelToken token) {
  co_await FreeScreen(token);
  if (event->State() == EventWorldState::CollectRewards) {  // he may have collected in the pass meanwhile
    canvases_.RequestCanvas(screens_.EventWorldPopupUIIdentifier(), EventWorldPopupCanvasData{event->WorldId()});
    // The second wait leaves him time with the popup before the world is switched. If nothing was
    // left to collect, neither popup nor wait is needed.
    co_await FreeScreen(token);
  }
  worlds_.SwitchToWorld(std::string(events_.HomeWorld())).forget();
}

// Waiting

Task<> EventWorldUIManagerSystem::FreeScreen(CancelToken token, const Invitations* invitations) {
  constexpr double breath = 2;
  // The task outlives this call, so the lambda takes the pointer by value; a reference to the
  // parameter would dangle.
  auto isFree = [this, invitations] { return IsPlayerFree(canvases_, tutorials_, world_, invitations); };
  return WaitForFreeMoment(*this, isFree, breath, std::move(token));
}

CancelToken EventWorldUIManagerSystem::NewRequest() {
  request_.cancel();
  // A cancelled source stays cancelled, so a fresh one is needed before a token is handed out.
  request_ = {};
  return request_.token();
}

}  // namespace ladle::world::inline systems
