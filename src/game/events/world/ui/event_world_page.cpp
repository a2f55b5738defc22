/*
 * Shows one event world in full and lets the player travel there. Opening the page registers for
 * state changes, and the callback that comes at once picks the text, the length of the countdown
 * and the look of the button; the ticks that follow only move the time. The rewards are filled in
 * once at opening, the price of the pass at each valid state. A press works only while the event
 * is Active, and asks the passage before it switches worlds.
 */
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/events/pass/event_pass_purchase_system.hpp"
#include "game/events/world/event_world_activation_system.hpp"
#include "game/events/world/event_world_bundle_ensurer_system.hpp"
#include "game/events/world/event_world_screen_data.hpp"
#include "game/events/world/event_world_triggers.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/restaurant_cover.hpp"
#include "game/presentation/cells/disableable_button.hpp"
#include "game/presentation/cells/reward_cells.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/shop/ui/shop_ui.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "game/world_map/world_passage.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

// What the button can show. It splits Active in two, by whether the world has been opened before,
// and has no value for a state in which the page should not be open.
enum class EventWorldUIState { StartingSoon = 0, ActiveNotStarted = 10, Started = 20, Collectable = 30 };

/// Says what a press would do, and is grey when that is nothing.
class EventWorldUICanvasStartButton final : public Component {
 public:
  // Changes only the look: whether a press does anything is decided by the page in
  // OnButtonClicked. Collectable, for example, is grey with keyCollect_, and ActiveNotStarted is
  // the case that falls through to keyStart_.
  void SwitchState(EventWorldUIState state) {
    using enum EventWorldUIState;
    disableableButton_->SetVisualsEnabled(state == ActiveNotStarted || state == Started);
    disableableButtonText_->setKey(state == StartingSoon  ? keyStartingSoon_
                                   : state == Started     ? keyContinue_
                                   : state == Collectable ? keyCollect_
                                                          : keyStart_);
  }

 private:
  DESCRIBED(EventWorldUICanvasStartButton);
  Ref<DisableableButton> disableableButton_;
  Ref<Label> disableableButtonText_;
  std::string keyStart_, keyContinue_, keyStartingSoon_, keyCollect_;
};
FIELDS(EventWorldUICanvasStartButton, disableableButton_, disableableButtonText_, keyStart_, keyContinue_,
       keyStartingSoon_, keyCollect_)

/// An event world's own page, which comes with its bundles: the time, the best rewards of the pass and its price, and
/// the way in.
class EventWorldUICanvasView final : public UICanvasBase<EventWorldUICanvasViewData> {
 public:
  INJECT(EventWorldUICanvasView,
         (const EventWorldContextAccessor& events, QuorEventPassContextAccessor& passes,
          EventWorldBundleEnsurerSystem& bundles, EventWorldActivationSystem& activation,
          const EventWorldTriggerData& triggers, const EventPassPurchaseSystem& seller, WorldUnlockAccessor& worlds,
          WorldPassage& passage, ITimeline& timeline, const zeph::LocalizedTimeSpanToStringConverter& times)) {
    events_ = &events;
    passes_ = &passes;
    bundles_ = &bundles;
    activation_ = &activation;
    triggers_ = &triggers;
    seller_ = &seller;
    worlds_ = &worlds;
    passage_ = &passage;
    cover_ = RestaurantCover(timeline);
    times_ = &times;
  }
  void OnButtonClicked();

 private:
  DESCRIBED(EventWorldUICanvasView);
  // Takes the first event world in the universe's data; at() throws if there is none.
  EventWorldUICanvasViewData Sample() override { return {events_->GetAllIdentifiers().at(0)}; }
  void OnUIOpened(const EventWorldUICanvasViewData& data) override;
  void OnUIClosed(bool) override { cover_.Close(); }
  void OnEventWorldStateChanged(EventWorldState state);
  void ShowTime(Utc::duration left, Filling how);
  void LoadRewards(const QuorEventPassAccessor& pass);
  void ShowPass(const QuorEventPassAccessor& pass);
  bool WasOpenedBefore() const;
  Task<> GoToWorld();

  Ref<FillBar> rewardfillBar_, remainingFillBar_;
  Ref<Label> rewardFillBarText_, remainingFillBarText_, passText_;
  Ref<EventWorldUICanvasStartButton> button_;
  // Active while the switch to the world is under way, and also read by OnButtonClicked to turn
  // away a second press.
  Ref<Object> blocker_;
  std::vector<Ref<EventWorldRewardItem>> rewards_;
  Ref<FloatingText> messageText_;
  std::string keyStartingIn_, keyEndingIn_, keyRewards_, keyEventWorldOver_;
  std::string passName_, keyPass_, keyPassForPrice_;

  const EventWorldContextAccessor* events_ = nullptr;
  QuorEventPassContextAccessor* passes_ = nullptr;
  EventWorldBundleEnsurerSystem* bundles_ = nullptr;
  EventWorldActivationSystem* activation_ = nullptr;
  const EventWorldTriggerData* triggers_ = nullptr;
  const EventPassPurchaseSystem* seller_ = nullptr;
  WorldUnlockAccessor* worlds_ = nullptr;
  WorldPassage* passage_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  RestaurantCover cover_;
  EventWorldAccessor* event_ = nullptr;
  // Set by OnEventWorldStateChanged and used by ShowTime at every tick, which knows nothing of the
  // state itself.
  std::string remainingKey_;
  // The whole length of the present countdown, against which the remaining time is measured.
  double totalHours_ = 0;
};
FIELDS_OF(EventWorldUICanvasView, CanvasUI, rewardfillBar_, remainingFillBar_, rewardFillBarText_,
          remainingFillBarText_, passText_, button_, blocker_, rewards_, messageText_, keyStartingIn_, keyEndingIn_,
          keyRewards_, keyEventWorldOver_, passName_, keyPass_, keyPassForPrice_)
METHODS(EventWorldUICanvasView, OnButtonClicked)

void EventWorldUICanvasView::OnUIOpened(const EventWorldUICanvasViewData& data) {
  cover_.Open();
  // Comes before the registrations, as the first of them calls back at once and needs the event.
  // That call also sets the key and the total hours before the first tick can come.
  event_ = &events_->Get(data.WorldIdentifier);
  whileOpen_ +=
      event_->RegisterToEventWorldStateChange([this](auto&, auto state, auto&) { OnEventWorldStateChanged(state); });
  whileOpen_ += event_->RegisterToTimers([this](Utc::duration left) { ShowTime(left, {}); });
  LoadRewards(passes_->Get(data.WorldIdentifier));
}

void EventWorldUICanvasView::OnEventWorldStateChanged(EventWorldState state) {
  using enum EventWorldUIState;
  if (state == EventWorldState::VisibleTimer) {
    const EventWorldTrigger* trigger = triggers_->Find(event_->WorldId(), event_->TriggerId());
    remainingKey_ = keyStartingIn_;
    // Without a matching trigger the longest countdown stands in. With 6 hours left, a
    // visibleTimer of 12 fills half the bar, while the fallback of 24 fills a quarter.
    totalHours_ = trigger ? trigger->visibleTimer : double(EventWorldAccessor::LongestCountdown.count());
    button_->SwitchState(StartingSoon);
  } else if (state == EventWorldState::Active) {
    remainingKey_ = keyEndingIn_;
    totalHours_ = event_->ActiveDuration();
    button_->SwitchState(WasOpenedBefore() ? Started : ActiveNotStarted);
  } else if (state == EventWorldState::CollectRewards) {
    remainingKey_ = keyEventWorldOver_;
    button_->SwitchState(Collectable);
  } else {
    // In a state without a layout the exception is not thrown but goes along with the log entry,
    // and neither time nor pass is updated.
    const std::string text =
        "EventWorldUICanvasView shouldn't have been opened with state " + std::string(enumName(state)) + ".";
    return Logger().E(text, {}, std::make_exception_ptr(InvalidEventWorldStateException(text)));
  }
  // A new state can have another total, so the bar jumps to its value at once; the ticks
  // afterwards use the ordinary filling.
  ShowTime(event_->RemainingTime(), {.forceInstant = true});
  ShowPass(passes_->Get(event_->WorldId()));
}

bool EventWorldUICanvasView::WasOpenedBefore() const {
  const universe::DataForWorld* data = bundles_->GetData(event_->WorldId()).worldData;
  // While the world's data is not there, the world counts as not opened, and the button says start
  // rather than continue.
  return data && data->StateData->worldOpenedBefore;
}

void EventWorldUICanvasView::ShowTime(Utc::duration left, Filling how) {
  // Keeps fractions: 90 minutes are 1.5 hours.
  const double hours = std::chrono::duration<double, std::chrono::hours::period>(left).count();
  remainingFillBarText_->setKey(remainingKey_, {{"0", times_->ConvertToStringAnchoredToMax(left, 3)}});
  // In whole percent, rounded down: 5 of 24 hours give 20. More time than the total still gives
  // 100, and a total of zero gives an empty bar instead of a division by zero.
  remainingFillBar_->SetValue(totalHours_ > 0 ? int(std::min(hours / totalHours_, 1.0) * 100) : 0, how);
}

void EventWorldUICanvasView::LoadRewards(const QuorEventPassAccessor& pass) {
  const auto& steps = pass.ThresholdDatas();
  // Cells and steps may differ in number. With 10 steps and 4 cells, the cells show steps 6 to 9
  // counted from 0, the last of the pass. With 2 steps, the first two cells show both and the
  // other two are hidden.
  const std::size_t shown = std::min(steps.size(), rewards_.size());
  for (std::size_t cell = 0; cell < rewards_.size(); ++cell) {
    rewards_[cell]->object().setActive(cell < shown);
    if (cell < shown) rewards_[cell]->SetUp(steps[steps.size() - shown + cell].passReward);
  }
  const int reached = pass.CurrentSurpassedThresholdCount(), all = pass.ThresholdCount();
  // The division is done in float, since in whole numbers it would give 0 until the last step: 3
  // of 8 gives 37. A pass without thresholds shows an empty bar.
  rewardfillBar_->SetValue(all > 0 ? int(float(reached) / float(all) * 100) : 0, {.forceInstant = true});
  rewardFillBarText_->setKey(keyRewards_, {{"0", toText(reached)}, {"1", toText(all)}});
}

void EventWorldUICanvasView::ShowPass(const QuorEventPassAccessor& pass) {
  // Before the event starts the price is shown as well, even if the pass does not count as on sale
  // yet.
  const bool isForSale = pass.IsOnSale() || event_->State() == EventWorldState::VisibleTimer;
  const std::optional<StorePrice> price = isForSale ? seller_->PriceOf(pass) : std::nullopt;
  // Not for sale and no price to be had look the same: the name of the pass stands alone.
  if (!price) return passText_->setKey(keyPass_, {}, {{"pass", passName_}});
  passText_->setKey(keyPassForPrice_, {{"price", ShopUI::GetCurrencyString(price->amount, price->currencyCode)}},
                    {{"pass", passName_}});
}

void EventWorldUICanvasView::OnButtonClicked() {
  // The grey look of the button does not stop a press, so the state is checked here, and the
  // blocker keeps a second switch from starting during the first.
  if (event_->State() != EventWorldState::Active || blocker_->isActive()) return;
  // Offline gets a message and Free sets off; after any other answer nothing more is done here.
  const Passage passage = passage_->Ask(event_->WorldId(), ScreenSequenceID());
  if (passage == Passage::Offline) messageText_->Float();
  if (passage == Passage::Free) GoToWorld().forget();
}

Task<> EventWorldUICanvasView::GoToWorld() {
  blocker_->setActive(true);
  // Noted before the wait, so the visit is saved whatever comes of the switch.
  activation_->SetIsEventVisited(true, event_->WorldId());
  co_await worlds_->SwitchToWorld(event_->WorldId());
  blocker_->setActive(false);  // he is still here
}

}  // namespace ladle::world::inline ui
