// The weekly events on the head-up display.
#include <map>

#include "engine/prefab/prefab.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/events/calendar/event_timer_accessor.hpp"
#include "game/events/rushes/rush_accessors.hpp"
#include "game/events/rushes/weekly_events_accessor.hpp"
#include "game/events/rushes/weekly_runs_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_manager.hpp"
#include "game/world_core/event_timer_key.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// Counts a rush down, shows the way to its next goal, and opens its popup. It calls until the player has joined, since
/// nothing counts before, and again when a reward waits.
class WeeklyRushEventButtonViewUI final : public Component {
 public:
  // The event type and the name of its current data go along in the canvas data, since the popup
  // serves more than one rush and picks the one to show from them.
  void OnButtonClicked() {
    canvases_->RequestCanvas(screens_->CustomerRushEventUIIdentifier(),
                             WeeklyEventCanvasData{currentWeeklyEventType_, Rush().GetCurrentWeeklyEventDataName()});
  }

 private:
  DESCRIBED(WeeklyRushEventButtonViewUI);
  IEventRushAccessor& Rush() const { return events_->Rush(currentWeeklyEventType_); }

  // Everything is subscribed anew each time the button is enabled, and dropped in disabled(), so a
  // hidden button does no work. ShowProgress runs once here because the listeners only tell of
  // changes from now on.
  void enabled() override {
    auto refresh = [this] { ShowProgress({}); };
    listening_ += Rush().RegisterToEventAttend(refresh);
    listening_ += Rush().RegisterToCustomerServe(refresh);
    listening_ += Rush().RegisterToRewardClaim(refresh);
    listening_ += Rush().RegisterToEventComplete([this] { ShowDone(); });
    ShowProgress({.forceInstant = true});
    // This comes before the countdown is subscribed: a finished rush keeps its completion text,
    // which the next tick would otherwise overwrite.
    if (Rush().IsEventComplete()) return ShowDone();
    // Held apart from listening_, so that ShowDone can stop the countdown alone while the other
    // listeners go on refreshing the button.
    timing_ = Rush().RegisterToRemainingTime(
        [this](Utc::duration left) { remainingTimeText_->setText(times_->ConvertToStringAnchoredToMax(left, 2)); });
  }

  void disabled() override {
    listening_.clear();
    timing_.end();
  }

  void ShowProgress(Filling how) {
    const int percent = Rush().GetThresholdsFillbarPercent();
    // The call shows for a waiting reward or for a rush not yet joined. The bar shows from joining
    // until completion, so both can be seen together when a reward waits halfway.
    claimState_->setActive(Rush().HasClaimableReward() || !Rush().IsAttendedToEvent());
    fillBarParent_->setActive(Rush().IsAttendedToEvent() && !Rush().IsEventComplete());
    fillBar_->SetValue(percent, how);
  }

  void ShowDone() {
    // The countdown ends before the text is set, for it writes to the same label.
    timing_.end();
    remainingTimeText_->setKey(completeKey_);
  }

  WeeklyEventType currentWeeklyEventType_ = WeeklyEventType::CustomerRush;
  Ref<Label> remainingTimeText_;
  Ref<Object> fillBarParent_, claimState_;
  Ref<FillBar> fillBar_;
  std::string completeKey_;

  const WeeklyEventsAccessor* events_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  Subscriptions listening_;
  Subscription timing_;
  WANTS(WeeklyRushEventButtonViewUI, events_, canvases_, screens_, times_);
};
FIELDS(WeeklyRushEventButtonViewUI, currentWeeklyEventType_, remainingTimeText_, fillBarParent_, claimState_, fillBar_,
       completeKey_)
METHODS(WeeklyRushEventButtonViewUI, OnButtonClicked)

/// Has a button as its neighbour for each rush that runs, from a moment after its start.
class WeeklyEventViewUI final : public Component {
  DESCRIBED(WeeklyEventViewUI);
  void started() override {
    for (WeeklyEventType type : WeeklyEventsAccessor::Rushes) {
      IEventRushAccessor& rush = events_->Rush(type);
      listening_ += rush.RegisterToEventStart([this](const WeeklyEventData& data) { ShowButton(data.event).forget(); });
      // The button is only hidden, so the next start can use it again. Where none was made yet,
      // the lookup adds an empty entry to the map, which the test passes over and ShowButton fills
      // later.
      listening_ += rush.RegisterToEventEnd([this](const WeeklyEventData& data) {
        if (Ref<Object> button = buttons_[data.event.buttonPrefabAddress]) button->setActive(false);
      });
    }
  }

  // The event is taken by value because the coroutine goes on after the listener has returned,
  // when the reference it was given may no longer hold.
  Task<> ShowButton(WeeklyEvent event) {
    co_await seconds(3);
    // The rush may have ended during the wait. Its end was then handled before there was a button
    // to hide, so one shown now would stay.
    if (!events_->Rush(event.eventType).IsRunning()) co_return;
    // A reference into the map, so that a button made below is kept for the next start. It is
    // taken after the wait, and nothing is awaited while it is in use.
    Ref<Object>& button = buttons_[event.buttonPrefabAddress];
    if (button && button->isOn()) co_return;  // the start is told anew whenever somebody else begins to listen
    if (!button) button = CreateButtonPrefab(event);
    button->setActive(true);
    PopIn(*button, 0.3);
  }

  Object& CreateButtonPrefab(const WeeklyEvent& event) {
    auto prefab = assets_->Load<Prefab>(event.buttonPrefabAddress);
    if (!prefab) throw std::runtime_error("there is no button " + event.buttonPrefabAddress);
    Object& made = prefab->make(scene(), object().parent(),
                                [&](Object& it) { it.setName(std::string(enumName(event.eventType))); });
    // The new button takes this object's own place among its siblings, so where this object stands
    // in the scene decides where the buttons appear.
    made.setSiblingIndex(object().siblingIndex());
    return made;
  }

  const WeeklyEventsAccessor* events_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  // Entries stay after a rush has ended. Rushes that share an address would share one button.
  std::map<std::string, Ref<Object>> buttons_;  // by their addresses
  Subscriptions listening_;
  WANTS(WeeklyEventViewUI, events_, assets_);
};
FIELDS(WeeklyEventViewUI)

/// Brings the weekend's offer, for as long as the weekend's window is open. It can be bought once a weekend.
class WeeklyOfferEventsViewUI final : public Component {
  DESCRIBED(WeeklyOfferEventsViewUI);
  void started() override {
    // The weekend's accessor tells its first listener of a start that came earlier, so Offer can
    // begin inside this call, before listening_ is assigned.
    listening_ = weekend_->RegisterToEventStart([this](const WeeklyEventData& data) { Offer(data.event).forget(); });
  }

  /// Called each time a world is entered within the window.
  Task<> Offer(WeeklyEvent event) {
    co_await WaitUntilEventsAreTaught(*this, gate_, {});
    const ShopOfferAccessor* offer = offers_->GetAccessorFromTriggerId(event.offerID);
    // Asked only after the wait, in which the window may have closed. An event whose offerID leads
    // to no offer ends here too.
    if (!offer || !calendar_->IsOpen(event.eventType)) co_return;
    using enum ShopOfferState;
    const ShopOfferState state = offer->OfferState();
    // An offer that is already bought, active or over is noted as a gain before IsSpent is asked,
    // so that the answer can take it into account.
    if (state == IsPurchased || state == IsActive || state == Over) runs_->NoteGain(event.eventType);
    if (runs_->IsSpent(event.eventType)) co_return;
    // The key is made from the event's type and the End edge, which ties the offer to the close of
    // the weekend's window.
    manager_->TriggerOffer(event.offerID,
                           EventTimerKeyGenerator::Generate(enumName(event.eventType), EventTimerEdge::End));
    // Triggering need not lead to an offer, so the run is noted only once the offer says that it
    // is being offered.
    if (offer->IsOffered()) runs_->NoteRun(event.eventType);
  }

  WeeklyOfferEventAccessor* weekend_ = nullptr;
  const QuorEventTimerAccessor* calendar_ = nullptr;
  WeeklyRunsAccessor* runs_ = nullptr;
  ShopOfferManager* manager_ = nullptr;
  const ShopOfferContextAccessor* offers_ = nullptr;
  // Wanted through maybe(), unlike the other dependencies, so a world may do without it.
  const IUIElementGate* gate_ = nullptr;
  Subscription listening_;
  WANTS(WeeklyOfferEventsViewUI, weekend_, calendar_, runs_, manager_, offers_, maybe(gate_));
};
FIELDS(WeeklyOfferEventsViewUI)

}  // namespace ladle::world::inline ui
