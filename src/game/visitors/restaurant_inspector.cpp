/*
 * Runs a visit of the inspector as one coroutine, from his first walk to his way out. His manager
 * steers it from outside through two flags, canInspect_ and getAngry_, which the coroutine reads
 * between its steps. A click on him takes the other direction, up to the manager.
 */
#include "game/visitors/restaurant_inspector.hpp"

#include "foundation/audio/zeph_audio_player.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/production/signs/customer_world_ui_shower.hpp"
#include "game/visitors/inspector_manager.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS_OF(RestaurantInspector, Visitor, reactionBubble_, happySound_, angrySound_)

static constexpr double firstLookShare = 0.15;  // of the countdown
static constexpr double breathSeconds = 0.15, lookSeconds = 1.15, verdictSeconds = 4;

void RestaurantInspector::SetInspector(Ref<Object> spawnPoint, InspectorManager& manager) {
  SetSpawnPoint(spawnPoint);
  manager_ = &manager;
}

Task<> RestaurantInspector::InspectDecor(std::vector<Ref<Object>> roamPoints) {
  CancelToken stay = BeginStay();
  Appear();
  // Both flags start anew with each visit. A canInspect_ still false from StopInspection would
  // skip the roaming, and a getAngry_ still true would spoil a good visit.
  canInspect_ = true;
  getAngry_ = false;
  co_await WalkTo(stay, NextRoamPoint(roamPoints), {.rotate = true});
  co_await when([this] { return !accessor_->FreezeInspection(); }, stay);
  if (accessor_->CheckIfRestaurantHadBeenCleanedWhenInspectorWasOnItsWay()) {
    manager_->RestaurantGotCleanedWhileInspectorArriving();
  } else {
    signals_->fire(InspectionStartedEvent{});
    co_await Roam(stay, roamPoints);
    co_await when([this] { return accessor_->InspectorCanLeave(); }, stay);
    // The verdict is read only after he may leave, so FailInspection still counts while he waits.
    getAngry_ ? GetAngry() : GetHappy();
    co_await seconds(verdictSeconds, stay);
  }
  co_await WalkOut(stay);
}

Task<> RestaurantInspector::Roam(CancelToken stay, std::vector<Ref<Object>> roamPoints) {
  // For a countdown of 60 seconds this is 60 * 0.15 + 0.15, or 9.15 seconds.
  co_await seconds(accessor_->InspectingDurationSeconds() * firstLookShare + breathSeconds, stay);
  // StopInspection is noticed only here, so he first ends the walk and the look that he has begun.
  while (canInspect_) {
    co_await WalkTo(stay, NextRoamPoint(roamPoints), {.rotate = true});
    co_await seconds(lookSeconds, stay);
  }
  co_await seconds(breathSeconds, stay);
}

void RestaurantInspector::GetHappy() {
  Show("Happy");
  reactionBubble_->ShowSuccessful();
  happySound_->Play();
}

void RestaurantInspector::GetAngry() {
  Show("Angry");
  reactionBubble_->ShowFailed();
  angrySound_->Play();
}

class RestaurantInspectorClickable final : public ClickableMono {
  DESCRIBED(RestaurantInspectorClickable);
  void OnObjectClicked() override {
    // Without an InspectorManager above him the click does nothing.
    if (auto* manager = object().getAbove<InspectorManager>()) manager->InspectorClicked();
  }
};

FIELDS_OF(RestaurantInspectorClickable, ClickableMono)

}  // namespace ladle::world
