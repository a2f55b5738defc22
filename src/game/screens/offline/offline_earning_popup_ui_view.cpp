#include <algorithm>

#include "engine/scene/need.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/rewards/offline_earning_system.hpp"
#include "game/economy/rewards/restaurant_manager_system.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/presentation/widgets/rewarded_ad_button.hpp"
#include "game/screens/popups/time_bars.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "game/world_core/interfaces/manager_market.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world::inline ui {

/// What a button of the popup below may give, both in hours.
struct ManagerHours {
  float durationIncrease = 0;  // for which she stays
  float extraHours = 0;        // for which the restaurant earns with her
  DESCRIBED(ManagerHours);
};

FIELDS(ManagerHours, durationIncrease, extraHours)

/// Tells what the restaurant has earned while the player was away, which he has had since the world was loaded, and
/// what a manager would change. An advertisement pays a multiple of it on top, once for each absence.
class OfflineEarningPopupUIView final : public UICanvasBase<> {
 public:
  INJECT(OfflineEarningPopupUIView,
         (OfflineEarningAccessor & earnings, const zeph::LocalizedTimeSpanToStringConverter& times,
          const IVisualAccessor& visuals, const CurrencyDefinitionAccessor& currencies, zeph::IAdManager& ads,
          IDataSaveSystem& saves, const OfflineEarningSystem& incomes, RestaurantManagerSystem& manager,
          Named<int, "ManagerOfflineImpactTime"> managerHours, const IManagerMarket* market,
          const IUIElementGate* gate));

  void CollectPressed();
  void AddHoursToManager(ManagerHours hours) {
    manager_->IncreaseManagerDuration(hours.durationIncrease, hours.extraHours);
  }

 private:
  using Hours = std::chrono::duration<double, std::ratio<3600>>;

  DESCRIBED(OfflineEarningPopupUIView);
  void OnAwake() override;
  void OnUIOpened() override;
  void OnUIClosed(bool) override;
  void OnDismissed() override { CollectPressed(); }

  std::string Written(float hours) const;
  void ShowManagerCard(bool isShown);
  void ShowEarnedTime(bool hasManager);
  void ShowManagerOffer();
  void ShowRemainingTime(std::chrono::microseconds remaining);
  Task<> CollectWithAdPressed(CancelToken opening);
  void Fly(zeph::BigNum amount);

  Ref<Label> offlineTimeText_, accumulatedIncomeText_, progressText_;
  Ref<FillBar> fillbarEarned_, fillbarManager_;
  Ref<zeph::AssetIcon> managerImage_;
  Ref<Rectangle> panel_, managerCard_;
  Ref<Object> activeState_, deactiveState_;  // of the card, with a manager and without
  Ref<Label> managerRemainingText_, getManagerText_, inactiveManagerEarningText_;
  Ref<Label> buttonText_, adButtonText_;
  Ref<RewardedAdButton> rewardedAdButton_;
  Ref<SingleFlightManager> flightManager_;

  OfflineEarningAccessor* earnings_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  const IVisualAccessor* visuals_ = nullptr;
  zeph::IAdManager* ads_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  const OfflineEarningSystem* incomes_ = nullptr;
  RestaurantManagerSystem* manager_ = nullptr;
  const IManagerMarket* market_ = nullptr;
  const IUIElementGate* gate_ = nullptr;
  std::string currency_;
  int managerOfflineImpactTime_ = 0;

  bool interactable_ = false, claimable_ = true, isMultiplied_ = false;
  Subscription listening_;
};

FIELDS_OF(OfflineEarningPopupUIView, CanvasUI, offlineTimeText_, accumulatedIncomeText_, progressText_, fillbarEarned_,
          fillbarManager_, managerImage_, panel_, managerCard_, activeState_, deactiveState_, managerRemainingText_,
          getManagerText_, inactiveManagerEarningText_, buttonText_, adButtonText_, rewardedAdButton_, flightManager_)
METHODS(OfflineEarningPopupUIView, CollectPressed, AddHoursToManager)

void OfflineEarningPopupUIView::Inject(OfflineEarningAccessor& earnings,
                                       const zeph::LocalizedTimeSpanToStringConverter& times,
                                       const IVisualAccessor& visuals, const CurrencyDefinitionAccessor& currencies,
                                       zeph::IAdManager& ads, IDataSaveSystem& saves,
                                       const OfflineEarningSystem& incomes, RestaurantManagerSystem& manager,
                                       Named<int, "ManagerOfflineImpactTime"> managerHours,
                                       const IManagerMarket* market, const IUIElementGate* gate) {
  earnings_ = &earnings;
  times_ = &times;
  visuals_ = &visuals;
  ads_ = &ads;
  saves_ = &saves;
  incomes_ = &incomes;
  manager_ = &manager;
  currency_ = currencies.GetDefinedCurrency(DefinedCurrency::SoftCurrency);
  managerOfflineImpactTime_ = managerHours.value;
  market_ = market;
  gate_ = gate;
}

// What it shows

void OfflineEarningPopupUIView::OnAwake() {
  listening_ = rewardedAdButton_->RewardedAdClicked().add([this] {
    if (!isMultiplied_ && std::exchange(interactable_, false)) CollectWithAdPressed(CloseCancellationToken()).forget();
  });
}

void OfflineEarningPopupUIView::OnUIOpened() {
  interactable_ = true;
  offlineTimeText_->setArguments({{"amount", Written(earnings_->AwayDuration)}});
  accumulatedIncomeText_->setText(earnings_->EarnedAmount.GetReadableName());
  managerImage_->SetIcon(visuals_->GetManagerIconAddress());

  bool hasManager = earnings_->HasOfflineManagerEventInData();
  const bool isOnOffer =
      market_ && market_->SellsManagers() && !earnings_->IsManagerPaidFor() && !(gate_ && gate_->IsHeldBack("manager"));
  ShowManagerCard(hasManager || isOnOffer);
  activeState_->setActive(hasManager);
  deactiveState_->setActive(!hasManager);
  ShowEarnedTime(hasManager);
  if (hasManager)
    whileOpen_ += earnings_->RegisterToRemainingTimeChange([this](auto remaining) { ShowRemainingTime(remaining); });
  else
    ShowManagerOffer();

  buttonText_->setKey(claimable_ ? "Common/rewardCollect" : "Common/rewardCollected");
  adButtonText_->setArguments({{"Amount", toText(earnings_->RewardedVideoMultiplier() + claimable_)}});
  rewardedAdButton_->object().parent()->setActive(!isMultiplied_ && earnings_->EarnedAmount > 0);
  if (claimable_) flightManager_->HoldBack(currency_, earnings_->EarnedAmount);
}

void OfflineEarningPopupUIView::OnUIClosed(bool) {
  interactable_ = false;
  flightManager_->HoldBack(currency_, 0);  // in case that it had to give way
}

std::string OfflineEarningPopupUIView::Written(float hours) const {
  auto span = std::chrono::round<std::chrono::seconds>(Hours(std::max(hours, 0.f)));
  return times_->ConvertToStringLimited(span, 2);
}

/// Without it the panel is so much lower. A new player has no way to a manager yet.
void OfflineEarningPopupUIView::ShowManagerCard(bool isShown) {
  if (managerCard_->object().isOn() == isShown) return;
  managerCard_->object().setActive(isShown);
  const float height = managerCard_->sizeDelta().y;
  panel_->setSizeDelta(panel_->sizeDelta() + glm::vec2(0, isShown ? height : -height));
}

void OfflineEarningPopupUIView::ShowEarnedTime(bool hasManager) {
  float earned = earnings_->EarnedDuration, most = earnings_->MaximumOfflineEarningHour();
  if (hasManager) most = std::max(most, float(managerOfflineImpactTime_));
  bool isFull = earned > most - 0.01f;
  progressText_->setKey(isFull ? "Common/offlineEarnedMax" : "Common/offlineEarnedTime", {{"amount", Written(earned)}});
  need<Gauge>(fillbarEarned_->object()).setTone(isFull ? Gauge::Tone::Alert : Gauge::Tone::Buy);
  fillbarEarned_->SetValue(0, {.forceInstant = true});
  fillbarEarned_->SetValue(isFull ? 100 : TimeBarPercent(earned / most));
}

/// With the sum that he would have brought, where that is more.
void OfflineEarningPopupUIView::ShowManagerOffer() {
  float managed = std::min(earnings_->AwayDuration, float(managerOfflineImpactTime_));
  const zeph::BigNum income = incomes_->GetIncomeOfAbsence(managed);
  bool isMore = managed > earnings_->EarnedDuration && income > earnings_->EarnedAmount;
  getManagerText_->setKey(isMore ? "Common/offlineGetManager" : "Common/offlineGetManagerLessMoney",
                          {{"amount", toText(managerOfflineImpactTime_)}});
  inactiveManagerEarningText_->setText(income.GetReadableName());
  inactiveManagerEarningText_->object().parent()->setActive(isMore);
}

void OfflineEarningPopupUIView::ShowRemainingTime(std::chrono::microseconds remaining) {
  fillbarManager_->SetValue(ManagerBarPercent(remaining), {.forceInstant = true});
  managerRemainingText_->setArguments({{"amount", times_->ConvertToStringLimited(remaining, 3)}});
}

// Collecting

void OfflineEarningPopupUIView::CollectPressed() {
  if (!interactable_) return;
  if (std::exchange(claimable_, false)) {
    earnings_->NoThanksClicked();
    Fly(earnings_->EarnedAmount);
  }
  RequestClose();
}

/// What was watched is paid, also if the popup has had to give way meanwhile.
Task<> OfflineEarningPopupUIView::CollectWithAdPressed(CancelToken opening) {
  if (!co_await ads_->ShowRewardedAd()) {
    if (!opening.isCancelled()) interactable_ = true;
    co_return;
  }
  if (std::exchange(isMultiplied_, true)) co_return;
  const int shares = earnings_->RewardedVideoMultiplier() + std::exchange(claimable_, false);
  earnings_->CollectIncome(true);
  saves_->ForceSaveData(false, false).forget();  // the offer does not come again
  Signals().fire(UICloseAnalyticsEvent{"Visual_Closed_OfflineEarning", "Success",
                                       earnings_->EarnedAmount.GetReadableName(), ScreenSequenceID(),
                                       int(TimeOpen().count())});
  if (opening.isCancelled()) co_return;
  Fly(earnings_->EarnedAmount * double(shares));
  RequestClose();
}

void OfflineEarningPopupUIView::Fly(zeph::BigNum amount) {
  if (amount > 0) flightManager_->QueueFlight(currency_, amount, Rectangle::of(accumulatedIncomeText_->object()));
}

}  // namespace ladle::world::inline ui
