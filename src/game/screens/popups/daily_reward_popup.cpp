/*
 * Shows the daily rewards and pays out the current one once it is due. Which day is current,
 * whether it is due and how long is left are worked out on each call from the reward accessor and
 * the clock, so the popup keeps no copy of them. Opening draws the week; if nothing is due, a
 * countdown runs until something is and draws it again, which enables the button. A claim first
 * settles the day and its content, then pays, moves the count on, requests a save, and at last
 * updates the cell and starts the flight.
 */
#include <chrono>
#include <string>
#include <vector>

#include "engine/ui/button.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/numbers/clock_text.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/rewards/daily_reward_accessor.hpp"
#include "game/economy/rewards/daily_reward_controller.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/cells/disableable_button.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/hud/hud_lift.hpp"
#include "game/screens/popups/daily_reward_item.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/time_zone.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// The week's rewards for coming back, of which one a day can be claimed.
class DailyRewardPopupUIView final : public UICanvasBase<DailyRewardCanvasData> {
 public:
  void ClaimReward();

 private:
  DESCRIBED(DailyRewardPopupUIView);
  void OnUIOpened(const DailyRewardCanvasData& data) override;
  DailyRewardCanvasData Sample() override { return {}; }
  void OnUIClosed(bool) override;

  bool IsDue() const { return clock_->utc() >= rewards_->GetNextClaimTime(); }
  std::chrono::seconds TimeLeft() const;
  // Wraps the number of claims round the cells: with seven cells, 6 claims give index 6, the last
  // day, and 7 give 0, the first of a new round. days_ must not be empty, since the remainder by
  // zero is undefined.
  std::size_t CurrentIndex() const { return std::size_t(rewards_->GetDailyRewardClaimedCount()) % days_.size(); }
  Utc CalculateNextRewardTime() const;

  DailyRewardTypes ContentOf(const DailyLoginReward& reward) const;
  void ShowWeek();
  void SetActiveClaimButton(bool claimable);
  Task<> CountDown(CancelToken token);
  void Pay(const DailyLoginReward& reward, DailyRewardTypes content);
  void Fly(const DailyLoginReward& reward, DailyRewardTypes content, const ImageView& picture);

  std::vector<Ref<DailyRewardItem>> days_;
  Ref<Button> claimButton_;
  Ref<DisableableButton> disableableButton_;
  Ref<Label> buttonText_, timeLeftText_, readyToClaimText_;
  std::string claimKey_, claimedKey_;
  Ref<SingleFlightManager> flights_;

  DailyRewardAccessor* rewards_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  UnlockAccessor* unlocks_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  const Clock* clock_ = nullptr;
  // Kept from opening because the HUD parts in it are needed later, when a claim sends its reward
  // flying.
  DailyRewardCanvasData hud_;
  HudLift bottomLift_, ticketLift_;
  WANTS(DailyRewardPopupUIView, rewards_, economy_, unlocks_, saves_, clock_);
};

FIELDS_OF(DailyRewardPopupUIView, CanvasUI, days_, claimButton_, disableableButton_, buttonText_, timeLeftText_,
          readyToClaimText_, claimKey_, claimedKey_, flights_)
METHODS(DailyRewardPopupUIView, ClaimReward)

namespace {

DailyRewardTypes TypeOf(const DailyLoginReward& reward) {
  // A type that cannot be parsed counts as currency; ShowWeek logs it.
  return parseEnum<DailyRewardTypes>(reward.type).value_or(DailyRewardTypes::Currency);
}

}  // namespace

/// What is in it; a mystery is one only until it is claimed, unless it names nothing. Whoever has its decoration
/// already gets its currency, if it names one.
DailyRewardTypes DailyRewardPopupUIView::ContentOf(const DailyLoginReward& reward) const {
  using enum DailyRewardTypes;
  // Past this point Decoration and Mystery are treated alike: what the reward names decides, not
  // its type.
  if (TypeOf(reward) == Currency) return Currency;
  const bool hasCurrency = economy_->IsCurrencyIdentifierValid(reward.currencyValue.Identifier());
  // A mystery that names just a valid currency becomes Currency. One that names neither stays a
  // Mystery, for which Pay and Fly do nothing.
  if (reward.decorationID.empty()) return hasCurrency ? Currency : Mystery;
  // Currency takes both conditions, a valid currency and a decoration that is already unlocked. An
  // unlocked decoration with no currency to replace it stays Decoration.
  return hasCurrency && unlocks_->IsDecorationUnlocked(reward.decorationID) ? Currency : Decoration;
}

// Showing

void DailyRewardPopupUIView::OnUIOpened(const DailyRewardCanvasData& data) {
  using namespace zeph::analytics;
  hud_ = data;
  ShowWeek();
  // The label joins the seconds left and the day counted from 1: "0-3" means that the third day
  // can be claimed now.
  Signals().fire(UIOpenAnalyticsEvent{
      JoinEventName(EventCategory::Visual, EventSubCategory::Open, EventName::DailyLogin), data.OpenType,
      toText(TimeLeft().count()) + "-" + toText(CurrentIndex() + 1), ScreenSequenceID()});
}

void DailyRewardPopupUIView::OnUIClosed(bool) {
  bottomLift_.Drop();
  ticketLift_.Drop();
}

void DailyRewardPopupUIView::ShowWeek() {
  using Look = DailyRewardItem::Look;
  std::vector<DailyLoginReward> week = rewards_->GetSevenDailyRewards();
  // Read once before the loop, so that the cells are judged by the same day and moment.
  std::size_t today = CurrentIndex();
  bool isDue = IsDue();
  for (std::size_t i = 0; i < days_.size(); ++i) {
    // There must be at least as many rewards as cells, or at() throws.
    const DailyLoginReward& reward = week.at(i);
    if (!parseEnum<DailyRewardTypes>(reward.type)) Logger().E("Couldn't find daily reward type in enums.");
    // ContentOf would reveal what a mystery holds, so from today onwards it is bypassed; days
    // already claimed show their content.
    const bool isSecret = i >= today && TypeOf(reward) == DailyRewardTypes::Mystery;
    days_[i]->LoadRewardData(reward, isSecret ? DailyRewardTypes::Mystery : ContentOf(reward), int(i + 1));
    // With today at 2 and a reward due, cells 0 and 1 are claimed, 2 is highlighted and the rest
    // are open. If it is not due yet, cell 2 is open too.
    days_[i]->SetLook(i < today ? Look::Claimed : i == today && isDue ? Look::Highlighted : Look::Open);
  }
  SetActiveClaimButton(isDue);
}

void DailyRewardPopupUIView::SetActiveClaimButton(bool claimable) {
  claimButton_->setInteractable(claimable);
  disableableButton_->SetVisualsEnabled(claimable);
  buttonText_->setKey(claimable ? claimKey_ : claimedKey_);
  readyToClaimText_->object().setActive(claimable);
  timeLeftText_->object().setActive(!claimable);
  // The countdown is detached and relies on the close token to end it when the popup closes. It
  // ends in ShowWeek, which comes back here with claimable true and so starts no second one.
  if (!claimable) CountDown(CloseCancellationToken()).forget();
}

/// By the same clock as the claim, so that the two never disagree.
Task<> DailyRewardPopupUIView::CountDown(CancelToken token) {
  while (!IsDue()) {
    std::chrono::seconds shown = TimeLeft();
    timeLeftText_->setArguments({{"time", zeph::ClockText(shown)}});
    // Checked each frame, but the text is set again just when the full second changes. TimeLeft()
    // gives zero once the reward is due, which differs from the at least one second shown, so the
    // wait also ends then.
    co_await nextFrameWhen([this, shown] { return TimeLeft() != shown; }, token);
  }
  ShowWeek();
}

std::chrono::seconds DailyRewardPopupUIView::TimeLeft() const {
  if (IsDue()) return {};
  // Rounded up, so that 0.2 seconds left reads as 1 and zero is reached just when the claim opens.
  return std::chrono::ceil<std::chrono::seconds>(rewards_->GetNextClaimTime() - clock_->utc());
}

// Claiming

/// The reward and the day that it uses up are both in the universe's save, and change before that is next written.
void DailyRewardPopupUIView::ClaimReward() {
  if (!IsDue()) return;
  // Day and reward are taken before the count goes up, as CurrentIndex() means the next day
  // afterwards.
  std::size_t today = CurrentIndex();
  DailyLoginReward reward = rewards_->GetSevenDailyRewards().at(today);
  // Must be settled before Pay: once the decoration is unlocked, ContentOf would answer Currency
  // for a reward that names both, and the cell and flight would show the wrong thing.
  const DailyRewardTypes content = ContentOf(reward);
  Pay(reward, content);
  rewards_->IncreaseClaimedRewardAmount(CalculateNextRewardTime());
  saves_->ForceSaveData(false, false).forget();
  Signals().fire(DailyLoginEvent{toText(today + 1)});

  SetActiveClaimButton(false);
  // Loaded again with its real content, which opens a mystery. ShowWeek would not do here: after
  // the last day the index wraps to 0 and no cell would look claimed.
  days_[today]->LoadRewardData(reward, content, int(today + 1));
  days_[today]->SetLook(DailyRewardItem::Look::Claimed);
  days_[today]->PlayCheckAnim();
  Fly(reward, content, days_[today]->GetImage());
}

Utc DailyRewardPopupUIView::CalculateNextRewardTime() const {
  // The next time is worked out in local time and then turned into UTC, because IsDue() compares
  // it with the UTC clock.
  Local next = DailyRewardController::NextClaimTimeAfter(clock_->local(), rewards_->GetClaimTime());
  return momentOf(next, *clock_);
}

void DailyRewardPopupUIView::Pay(const DailyLoginReward& reward, DailyRewardTypes content) {
  if (content == DailyRewardTypes::Decoration) unlocks_->AttemptUnlockDecoration(reward.decorationID);
  if (content == DailyRewardTypes::Currency)
    economy_->Get(reward.currencyValue.Identifier()).AddCurrency(reward.currencyValue.Amount());
}

void DailyRewardPopupUIView::Fly(const DailyLoginReward& reward, DailyRewardTypes content, const ImageView& picture) {
  auto lift = [](HudLift& how, CanvasGroup* part) {
    // The opening data may come without the HUD part, in which case the flight goes ahead without
    // a lift.
    if (part) how.Lift(*part, 0.3, 2.4);
  };
  Rectangle* start = Rectangle::of(picture.object());
  if (content == DailyRewardTypes::Decoration) {
    lift(bottomLift_, hud_.BottomCanvas.get());
    flights_->QueueFlight("DEC", picture, 1, {start, hud_.DecotPos});
  } else if (content == DailyRewardTypes::Currency) {
    const CurrencyValue& value = reward.currencyValue;
    if (value.Identifier() == "BT") lift(ticketLift_, hud_.Tickets.get());
    // Just the start is given here, whereas a decoration also names its target, taken from the
    // opening data.
    flights_->QueueFlight(value.Identifier(), value.Amount(), start);
  }
}

}  // namespace ladle::world::inline ui
