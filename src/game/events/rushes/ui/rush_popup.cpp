/*
 * Shows one rush in a popup and carries out what its button stands for. OnUIOpened chooses the
 * rush, fills in what stays the same while the popup is open, and leaves the rest to Refresh,
 * which reads the rush's state afresh on each call. While the popup is open, the rush's signals
 * lead back to Refresh, and so does the button after it has joined or collected. When opened with
 * ForceClaim, the popup settles what a rush still owes: it follows no signals and closes once the
 * button has paid.
 */
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/events/rushes/ui/threshold_item.hpp"
#include "game/events/rushes/weekly_events_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// What tells one rush from the others.
struct RushLook {
  std::string titleKey, startInfoKey, hurryUpKey, smallIcon;
  Ref<Object> picture;
  DESCRIBED(RushLook);
};
FIELDS(RushLook, titleKey, startInfoKey, hurryUpKey, smallIcon, picture)

/// A rush: all that can be won until the player joins, then his score and the three prizes. Its one button joins,
/// collects or closes.
class WeeklyEventsPopupUIView final : public UICanvasBase<WeeklyEventCanvasData> {
 public:
  void OnButtonClicked();
  void OnInfoBoxClicked(int index);

 private:
  DESCRIBED(WeeklyEventsPopupUIView);
  void OnUIOpened(const WeeklyEventCanvasData& data) override;
  WeeklyEventCanvasData Sample() override;
  /// What is owed is paid all the same.
  void OnDismissed() override { forceClaim_ ? OnButtonClicked() : RequestClose(); }

  void ShowLook(const RushLook& look);
  void ShowTotalPrize();
  void Refresh(Filling how);
  void Collect();

  // A rush without an entry here makes OnUIOpened throw.
  std::vector<RushLook> looks_;  // by WeeklyEventType
  Ref<Object> attendedState_, notAttendedState_, newTextObject_, allWonTextObject_, eventOverTextObject_;
  Ref<Label> titleText_, startText_, hurryUpText_, currentScoreText_, buttonText_;
  std::vector<Ref<Label>> remainingTimeTexts_;
  std::vector<Ref<ImageView>> smallIconImages_;
  std::vector<Ref<WeeklyEventThresholdItem>> items_;
  Ref<FillBar> fillBar_;
  std::vector<Ref<WeeklyEventRewardItem>> totalRewardItems_;
  Ref<SingleFlightManager> flights_;
  std::string claimKey_, playKey_, continueKey_, finishedKey_;

  const WeeklyEventsAccessor* events_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  // Null until OnUIOpened has set it. The methods that show or collect use it unchecked, so they
  // must not run earlier.
  IEventRushAccessor* rush_ = nullptr;
  bool forceClaim_ = false;
  WANTS(WeeklyEventsPopupUIView, events_, times_, saves_);
};

FIELDS_OF(WeeklyEventsPopupUIView, CanvasUI, looks_, attendedState_, notAttendedState_, newTextObject_,
          allWonTextObject_, eventOverTextObject_, titleText_, startText_, hurryUpText_, currentScoreText_, buttonText_,
          remainingTimeTexts_, smallIconImages_, items_, fillBar_, totalRewardItems_, flights_, claimKey_, playKey_,
          continueKey_, finishedKey_)
METHODS(WeeklyEventsPopupUIView, OnButtonClicked, OnInfoBoxClicked)

// Showing

void WeeklyEventsPopupUIView::OnUIOpened(const WeeklyEventCanvasData& data) {
  // Set before anything is shown, since ShowLook, ShowTotalPrize and Refresh all read from rush_.
  rush_ = &events_->Rush(data.EventType);
  forceClaim_ = data.ForceClaim;
  Signals().fire(LiveOpsAnalyticsEvent{"2", data.EventDataName});

  ShowLook(looks_.at(std::size_t(data.EventType)));
  // Items and goals are paired by position. More items than goals would throw here, while further
  // goals would have no item.
  for (std::size_t i = 0; i < items_.size(); ++i) items_[i]->SetThresholds(rush_->GetItemThresholds().at(i));
  ShowTotalPrize();
  Refresh({.forceInstant = true});
  // A popup that pays a debt stops here: it does not mark the player as invited, and no signal
  // repaints the prizes before they are collected.
  if (forceClaim_) return;
  rush_->SetInvited();

  whileOpen_ += rush_->RegisterToEventStart([this](auto&) { Refresh({}); });
  whileOpen_ += rush_->RegisterToEventEnd([this](auto&) { Refresh({}); });
  whileOpen_ += rush_->RegisterToCustomerServe([this] { Refresh({}); });
  whileOpen_ += rush_->RegisterToRemainingTime([this](Utc::duration left) {
    for (auto& text : remainingTimeTexts_) text->setText(times_->ConvertToStringAnchoredToMax(left, 2));
  });
}

// The loop does not stop at the first match, so the last running rush in the order of Rushes wins:
// with CutRush and CookRush both running, CookRush is shown. With none running it is CustomerRush.
WeeklyEventCanvasData WeeklyEventsPopupUIView::Sample() {
  WeeklyEventType shown = WeeklyEventType::CustomerRush;
  for (WeeklyEventType type : WeeklyEventsAccessor::Rushes)
    if (events_->Rush(type).IsRunning()) shown = type;
  return {shown, events_->Rush(shown).GetCurrentWeeklyEventDataName()};
}

void WeeklyEventsPopupUIView::ShowLook(const RushLook& look) {
  // Compares addresses, not contents, so the look must be an element of looks_ itself. With a
  // copy, every picture would be hidden.
  for (const RushLook& other : looks_) other.picture->setActive(&other == &look);
  for (auto& image : smallIconImages_) image->setIcon(look.smallIcon);
  titleText_->setKey(look.titleKey);
  hurryUpText_->setKey(look.hurryUpKey);
  // The amount named is the last goal's, the score that wins everything. There must be at least
  // one goal.
  startText_->setKey(look.startInfoKey, {{"amount", toText(rush_->GetItemThresholds().back().goalValue)}});
}

// Adds up each currency over all goals: 10, 20 and 30 of one make a single cell of 60. The cells
// follow the order of RewardCurrencies, and a reward in a currency not listed there is not
// counted. A sum of zero keeps its place in the list, and Fill hides its cell.
void WeeklyEventsPopupUIView::ShowTotalPrize() {
  std::vector<CurrencyValue> total;
  for (const char* currency : WeeklyEvent::RewardCurrencies) {
    zeph::BigNum sum = 0;
    for (const EventThreshold& threshold : rush_->GetItemThresholds())
      for (const CurrencyValue& reward : threshold.reward)
        if (reward.Identifier() == currency) sum = sum + reward.Amount();
    total.emplace_back(currency, sum);
  }
  WeeklyEventRewardItem::Fill(totalRewardItems_, total);
}

void WeeklyEventsPopupUIView::Refresh(Filling how) {
  // A rush is over when its time is up or when its last goal is reached. The lines below tell the
  // two apart by IsRunning: a completed rush says that all is won while it still runs, and that
  // the event is over afterwards.
  const bool isAttended = rush_->IsAttendedToEvent(), isOver = !rush_->IsRunning() || rush_->IsEventComplete();
  attendedState_->setActive(isAttended);
  notAttendedState_->setActive(!isAttended);
  newTextObject_->setActive(!isOver && !isAttended);
  hurryUpText_->object().setActive(!isOver && isAttended);
  allWonTextObject_->setActive(isOver && rush_->IsRunning());
  eventOverTextObject_->setActive(!rush_->IsRunning());
  if (!rush_->IsRunning())
    for (auto& text : remainingTimeTexts_) text->setKey(finishedKey_);

  currentScoreText_->setText(toText(rush_->GetScore()));
  fillBar_->SetValue(rush_->GetFillbarPercent(), how);
  const std::vector<int> states = rush_->GetRewardStates();
  // An item without a state, as when the list comes back empty, is drawn as not yet reached.
  for (std::size_t i = 0; i < items_.size(); ++i) items_[i]->SetState(i < states.size() ? states[i] : FirstState);
  // The order matches OnButtonClicked, where a waiting reward also comes first. Change both
  // together, or the label will promise something else than the click does.
  buttonText_->setKey(rush_->HasClaimableReward() ? claimKey_ : isOver ? continueKey_ : playKey_);
}

void WeeklyEventsPopupUIView::OnInfoBoxClicked(int index) {
  // Closes the other bubbles as it opens one, so at most one is opened by a click. An index that
  // fits no item closes them all.
  for (int i = 0; i < std::ssize(items_); ++i) items_[i]->ShowRewards(i == index);
}

// The button

void WeeklyEventsPopupUIView::OnButtonClicked() {
  // Rewards come before joining and closing, so a rush that has ended with something to collect
  // pays first and closes on a later click.
  if (rush_->HasClaimableReward())
    Collect();
  else if (rush_->IsRunning() && !rush_->IsAttendedToEvent())
    rush_->SetAttendedToEvent();
  else
    return RequestClose();
  // Reached only after joining or collecting, so that either is saved at once. Mere closing has
  // returned above.
  saves_->ForceSaveData(false, false).forget();
  forceClaim_ ? RequestClose() : Refresh({.forceInstant = true});
}

/// Rewards and the note that they are taken change together, before the save is next written.
void WeeklyEventsPopupUIView::Collect() {
  // A copy, so that marking rewards as taken inside the loop does not change what it walks over.
  const std::vector<int> states = rush_->GetRewardStates();
  for (int i = 0; i < std::ssize(states); ++i) {
    if (states[i] != CollectState) continue;
    // A run still open marks each reward as it is taken. A debt leaves the states alone and is
    // settled as a whole after the loop. With only the second goal waiting, index 1 alone is paid
    // either way.
    if (forceClaim_)
      Signals().fire(LiveOpsRewardAnalyticsEvent{toText(i), rush_->GetCurrentWeeklyEventDataName()});
    else
      rush_->SetRewardState(i);
    items_.at(i)->CollectRewards(*flights_);
  }
  if (forceClaim_) rush_->SetOwedRewardsPaid();
}

}  // namespace ladle::world::inline ui
