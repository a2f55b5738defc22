/*
 * Puts buttons for announced event worlds on the display and keeps them in step with the cycle.
 * The manager listens to the event worlds, loads a button's prefab when an event is announced, and
 * takes the button away when the state falls back below VisibleTimer. A button that has been made
 * listens for itself from Setup on, and changes its text with the state, the purchase of the pass
 * and the countdown. A press leads to the page if the world's bundles are loaded, or can be loaded
 * from the device, and otherwise to the popup.
 */
#include <map>

#include "engine/prefab/prefab.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/events/world/event_world_bundle_ensurer_system.hpp"
#include "game/events/world/event_world_screen_data.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/hud/exclamations.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/while.hpp"

/// The event worlds on the head-up display of an ordinary world.
namespace ladle::world::inline ui {

using enum EventWorldState;

/// Tells that an event comes, how long it runs or that it is over, and leads to its page or its popup.
class EventWorldNotificationItemUI final : public Component {
 public:
  void Setup(EventWorldAccessor& event);
  void OnButtonClicked();

 private:
  DESCRIBED(EventWorldNotificationItemUI);
  void OnStateChange(EventWorldState state);
  void ShowTime(Utc::duration left);
  Task<> EnsureBundles();
  void OpenPage();
  void OpenPopup();

  Ref<Label> infoText_;
  Ref<ExclamationAnimation> exclamation_;
  std::string soonKey_, claimKey_ = "Universal UI Table/CUI_Claim", finishedKey_ = "Universal UI Table/EV_Finished";

  QuorEventPassContextAccessor* passes_ = nullptr;
  EventWorldBundleEnsurerSystem* bundles_ = nullptr;
  zeph::IAssetProvider* assets_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  EventWorldAccessor* event_ = nullptr;
  // True while EnsureBundles runs, so that further presses do not start it again.
  bool isEnsuringBundles_ = false;
  // The first two last as long as the button has its event; counting_ is ended at each change of
  // state and made anew for Active.
  Subscription following_, selling_, counting_;
  WANTS(EventWorldNotificationItemUI, passes_, bundles_, assets_, canvases_, screens_, times_);
};
FIELDS(EventWorldNotificationItemUI, infoText_, exclamation_, soonKey_, claimKey_, finishedKey_)
METHODS(EventWorldNotificationItemUI, OnButtonClicked)

void EventWorldNotificationItemUI::Setup(EventWorldAccessor& event) {
  // Must be set before the registration, which calls back at once and so runs OnStateChange, which
  // reads it.
  event_ = &event;
  following_ = event.RegisterToEventWorldStateChange([this](auto&, auto state, auto&) { OnStateChange(state); });
  // A purchase can change what is claimable, so the present state is shown once more.
  selling_ = passes_->Get(event.WorldId()).RegisterToPassPurchased([this] { OnStateChange(event_->State()); });
  PopIn(object(), 0.3);
}

void EventWorldNotificationItemUI::OnStateChange(EventWorldState state) {
  // Ends the old countdown first, or its next tick would write a time over the text of the new
  // state.
  counting_.end();
  if (isEnding()) return;  // it listens until the end of the frame
  const bool isClaimable = !passes_->Get(event_->WorldId()).RewardsOnEventEnd().empty();
  exclamation_->Show(state == CollectRewards && isClaimable);
  if (state == VisibleTimer) infoText_->setKey(soonKey_);
  if (state == CollectRewards) infoText_->setKey(isClaimable ? claimKey_ : finishedKey_);
  if (state != Active) return;
  counting_ = event_->RegisterToTimers([this](Utc::duration left) { ShowTime(left); });
  // Registering for the timer does not call back, so the last known time fills the label until the
  // next tick, up to half a second later.
  ShowTime(event_->RemainingTime());
}

void EventWorldNotificationItemUI::ShowTime(Utc::duration left) {
  if (!isEnding()) infoText_->setText(times_->ConvertToStringAnchoredToMax(left, 2));
}

void EventWorldNotificationItemUI::OnButtonClicked() {
  const std::string& world = event_->WorldId();
  // Asked first, because the rewards are paid in the popup, even if the world's bundles are
  // loaded.
  if (event_->State() == CollectRewards) return OpenPopup();
  if (bundles_->GetData(world).EnsuredWorldBundles) return OpenPage();
  // What is not yet on the device goes through the popup, which shows the progress of the
  // download.
  if (!assets_->BundleGroupIsOnlyDownloaded(world)) return OpenPopup();
  if (!isEnsuringBundles_) EnsureBundles().forget();
}

/// What is on the device is loaded in a moment. Should that fail, the popup can say why.
Task<> EventWorldNotificationItemUI::EnsureBundles() {
  While ensuring(isEnsuringBundles_);
  const bool isThere = co_await bundles_->TryEnsureEventWorld(event_->WorldId(), token());
  if (canvases_->IsAnyPopupOpen()) co_return;  // he has turned to something else
  // The state is asked again, since the event may have ended during the wait; the popup then pays
  // the rewards.
  isThere && event_->State() != CollectRewards ? OpenPage() : OpenPopup();
}

void EventWorldNotificationItemUI::OpenPage() {
  canvases_->RequestCanvas(event_->FullscreenUIAddress(), EventWorldUICanvasViewData{event_->WorldId()},
                           CanvasOpenType::ClearStack);
}

void EventWorldNotificationItemUI::OpenPopup() {
  canvases_->RequestCanvas(screens_->EventWorldPopupUIIdentifier(), EventWorldPopupCanvasData{event_->WorldId()});
}

/// Has a button as its neighbour for each event world, from its announcement until its rewards are collected.
class EventWorldNotificationManager final : public Component {
  DESCRIBED(EventWorldNotificationManager);
  struct Item {
    // Cancels the load if the event goes away before its button is made.
    CancelSource loading;
    // Empty until the prefab has been loaded and the button made.
    Ref<Object> button;
  };
  void started() override;
  void OnEventWorldStateChanged(EventWorldAccessor& event);
  Task<> SpawnNotificationItemAsync(EventWorldAccessor* event, CancelToken token);
  void DespawnNotificationItem(const EventWorldAccessor& event);

  const EventWorldContextAccessor* events_ = nullptr;
  QuorEventPassContextAccessor* passes_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  zeph::IZephLogger* logger_ = nullptr;
  std::map<std::string, Item> items_;  // one whose prefab has failed stays here, and is not tried again
  Subscriptions listening_;
  WANTS(EventWorldNotificationManager, events_, passes_, assets_, logger_);
};
FIELDS(EventWorldNotificationManager)

void EventWorldNotificationManager::started() {
  // In an event world nothing is registered, so no button is ever made there.
  if (passes_->IsCurrentEventWorld()) return;
  for (EventWorldAccessor* event : events_->GetAll())
    listening_ +=
        event->RegisterToEventWorldStateChange([this, event](auto&&...) { OnEventWorldStateChanged(*event); });
}

void EventWorldNotificationManager::OnEventWorldStateChanged(EventWorldAccessor& event) {
  if (isEnding()) return;
  // Relies on the order of the states: whatever comes before VisibleTimer has no button.
  if (event.State() < VisibleTimer) return DespawnNotificationItem(event);
  // Inserts only if the world has no entry. VisibleTimer makes one and starts the load; the later
  // change to Active finds it and does nothing, so there is no second button.
  if (auto [item, isNew] = items_.try_emplace(event.WorldId()); isNew)
    SpawnNotificationItemAsync(&event, item->second.loading.token()).forget();
}

Task<> EventWorldNotificationManager::SpawnNotificationItemAsync(EventWorldAccessor* event, CancelToken token) {
  auto loading = assets_->LoadAsync<Prefab>(event->NotificationItemAddress());
  zeph::Asset<Prefab> prefab = co_await loading->GetAwaiter(token);
  // The entry may have been removed during the wait. Without this check, items_[...] below would
  // put it back, with a button for an event that is gone.
  token.throwIfCancelled();
  if (!prefab) co_return logger_->E("EventWorldNotificationManager: there is no button for " + event->WorldId());
  Object& made = prefab->make(scene(), object().parent(), [&](Object& it) { it.setName(event->WorldId() + "Event"); });
  // The button takes the manager's own place among the children of their common parent.
  made.setSiblingIndex(object().siblingIndex());
  items_[event->WorldId()].button = made;
  if (auto* button = made.get<EventWorldNotificationItemUI>()) button->Setup(*event);
}

void EventWorldNotificationManager::DespawnNotificationItem(const EventWorldAccessor& event) {
  // Taking the entry out of the map lets the next announcement of this world count as new.
  auto item = items_.extract(event.WorldId());
  if (!item) return;
  item.mapped().loading.cancel();
  // The load was still under way or has failed, so there is no object to destroy.
  if (!item.mapped().button) return;
  item.mapped().button->destroy();
  assets_->ReleaseAsset(event.NotificationItemAddress());
}

}  // namespace ladle::world::inline ui
