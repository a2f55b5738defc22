/*
 * Shows the warning, the fine or the good result of an inspection, and lets the player settle a
 * fine. EvaluateState picks the page from the accessor when the popup opens and when the
 * inspection ends; settling then moves it on to Paid or SkippedFine. Each change of page goes
 * through SetUIObjects, which sets state_ together with the title, colour, sound and close button.
 * The settling methods and ClosePopup share interactable_, which holds taps off just after a fine
 * has appeared and while an advertisement runs.
 */
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/ui_openers.hpp"
#include "game/presentation/widgets/rewarded_ad_button.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "game/world_core/ticket_price.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world::inline ui {

/// The inspector's warning with the time that is left, and then how his visit has ended. A fine is settled with coins,
/// a ticket or an advertisement; dismissing it pays.
class InspectorPopupUI final : public UICanvasBase<> {
 public:
  INJECT(InspectorPopupUI,
         (InspectorAccessor & accessor, zeph::IAdManager& ads, EconomyContextAccessor& economy,
          IUICanvasManager& canvases, const CanvasUIsAccessor& screens, const CurrencyDefinitionAccessor& currencies,
          const zeph::LocalizedTimeSpanToStringConverter& times, IDataSaveSystem& saves));

  void PayClicked();
  void PayWithBTClicked();
  void GoToShopClicked();
  void GoToDecorationClicked();
  void ClosePopup();

 private:
  // The order has to match the rows of looks in SetUIObjects, which takes the value as an index:
  // Fine is 1 and picks the second row.
  enum class State { Warning, Fine, Success, Paid, SkippedFine };

  DESCRIBED(InspectorPopupUI);
  void OnUIOpened() override;
  void OnDismissed() override { ClosePopup(); }
  void EvaluateState();
  void SetUIObjects(State state);
  void ShowAmounts();
  void ShowTime(float seconds);
  void ShowTokenButtons();
  /// So that a tap that was meant for what stood there before does not pay.
  Task<> IgnoreTapsForASecond();
  // Guards the ways to settle and the way to the shop. Once a fine is settled, state_ is no longer
  // Fine, so a further tap does nothing.
  bool CanSettle() const { return interactable_ && state_ == State::Fine; }
  Task<> DontPayClicked();

  Ref<Label> title_, timerText_;
  std::vector<Ref<Label>> amountTexts_;  // each has an {Amount}
  Ref<Object> warningUI_, fineUI_, successUI_, paidUI_, skippedFineUI_;
  Ref<Object> closeButton_, payWithBTButton_, goToShopButton_;
  Ref<CanvasGroup> backgroundButtonText_;
  Ref<RewardedAdButton> dontPayAdButton_;
  Ref<zeph::ZephAudioPlayer> finedSound_, reliefSound_;

  InspectorAccessor* accessor_ = nullptr;
  zeph::IAdManager* ads_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  CurrencyValue token_;
  State state_ = State::Success;
  bool interactable_ = true;
  Tween fade_;
};

FIELDS_OF(InspectorPopupUI, CanvasUI, title_, timerText_, amountTexts_, warningUI_, fineUI_, successUI_, paidUI_,
          skippedFineUI_, closeButton_, payWithBTButton_, goToShopButton_, backgroundButtonText_, dontPayAdButton_,
          finedSound_, reliefSound_)
METHODS(InspectorPopupUI, PayClicked, PayWithBTClicked, GoToShopClicked, GoToDecorationClicked, ClosePopup)

void InspectorPopupUI::Inject(InspectorAccessor& accessor, zeph::IAdManager& ads, EconomyContextAccessor& economy,
                              IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                              const CurrencyDefinitionAccessor& currencies,
                              const zeph::LocalizedTimeSpanToStringConverter& times, IDataSaveSystem& saves) {
  accessor_ = &accessor;
  ads_ = &ads;
  economy_ = &economy;
  canvases_ = &canvases;
  screens_ = &screens;
  times_ = &times;
  saves_ = &saves;
  token_ = TicketPrice(currencies);
}

// What it shows

void InspectorPopupUI::OnUIOpened() {
  // A close during the second in which taps are ignored can leave this false, and the popup would
  // then open deaf to taps. It has to come before EvaluateState, which may start such a second
  // again.
  interactable_ = true;
  whileOpen_ += dontPayAdButton_->RewardedAdClicked().add([this] { DontPayClicked().forget(); });
  whileOpen_ += Signals().on<InspectionEndedEvent>([this](auto&) { EvaluateState(); });
  whileOpen_ += Signals().on<InspectionTimeUpdateEvent>([this](auto& event) { ShowTime(event.RemainingTime); });
  whileOpen_ += economy_->Get(token_.Identifier()).RegisterToDataChange([this](auto&) { ShowTokenButtons(); });
  // With no time on the timer, the full duration stands there until an update event brings another
  // value.
  ShowTime(accessor_->TimerTime > 0 ? accessor_->TimerTime : float(accessor_->InspectingDurationSeconds()));
  EvaluateState();
}

void InspectorPopupUI::EvaluateState() {
  ShowAmounts();
  if (accessor_->IsInspecting()) return SetUIObjects(State::Warning);
  // The stored fine decides, not what the popup showed before, so the page is also right when it
  // opens after the visit has ended.
  SetUIObjects(accessor_->CheckIfZeroFineFromPersistentData() ? State::Success : State::Fine);
}

void InspectorPopupUI::SetUIObjects(State state) {
  struct Look {
    Ref<Object> page;
    const char* title;
    Frame::Hue hue;
  };
  const Look looks[] = {{warningUI_, "Common/inspectorWarningTitle", Frame::Hue::Teal},
                        {fineUI_, "Common/inspectorFineTitle", Frame::Hue::Red},
                        {successUI_, "Common/inspectorSuccessTitle", Frame::Hue::Gold},
                        {paidUI_, "Common/inspectorPaidTitle", Frame::Hue::Teal},
                        {skippedFineUI_, "Common/inspectorSkippedTitle", Frame::Hue::Gold}};
  const Look& look = looks[int(state)];
  state_ = state;
  // Comparing addresses leaves just the chosen page on and turns the other four off.
  for (const Look& each : looks) each.page->setActive(&each == &look);
  title_->setKey(look.title);
  need<Frame>(object()).setHue(look.hue);
  // A fine offers no close button. It goes by being settled or by a dismissal, which ClosePopup
  // takes as payment.
  closeButton_->setActive(state != State::Fine);
  // A fade still running from an earlier fine would raise the alpha again after it has been set to
  // 0.
  fade_.kill();
  backgroundButtonText_->setAlpha(0);
  if (state == State::Fine) finedSound_->Play();
  if (state == State::Success || state == State::SkippedFine) reliefSound_->Play();
  // SkippedFine is held as well, so that a hasty tap does not close the page before it has been
  // seen.
  if (state == State::Fine || state == State::SkippedFine) IgnoreTapsForASecond().forget();
}

Task<> InspectorPopupUI::IgnoreTapsForASecond() {
  interactable_ = false;
  // The wait is tied to the popup, so it does not go on to change a closed one.
  co_await seconds(1, CloseCancellationToken());
  interactable_ = true;
  // SkippedFine comes this way too, but only a fine fades in the text of the background button,
  // over half a second.
  if (state_ != State::Fine) co_return;
  fade_ = tweenValue(*this, 0, 1, 0.5, [this](float alpha) { backgroundButtonText_->setAlpha(alpha); });
  fade_.ease(Ease::InQuad);
}

void InspectorPopupUI::ShowAmounts() {
  for (auto& text : amountTexts_) text->setArguments({{"Amount", accessor_->SavedFine.Amount().GetReadableName()}});
}

void InspectorPopupUI::ShowTime(float seconds) {
  // Fractions are cut off, not rounded: 59.9 shows as 59 seconds.
  timerText_->setText(times_->ConvertToString(std::chrono::seconds(int(seconds))));
}

void InspectorPopupUI::ShowTokenButtons() {
  // Exactly one of the two buttons is on. The subscription in OnUIOpened calls this again when the
  // balance changes, so a ticket gained while the popup is open swaps them.
  bool hasToken = economy_->CanAfford(token_);
  payWithBTButton_->setActive(hasToken);
  goToShopButton_->setActive(!hasToken);
}

// The ways out

void InspectorPopupUI::PayClicked() {
  if (!CanSettle()) return;
  accessor_->Pay();
  // Leaving Fine at once makes CanSettle false, so a second tap cannot pay again.
  SetUIObjects(State::Paid);
}

void InspectorPopupUI::PayWithBTClicked() {
  // The balance is checked at the tap as well, not just when the button is shown.
  if (!CanSettle() || !economy_->CanAfford(token_)) return;
  accessor_->PayWithBT();
  SetUIObjects(State::SkippedFine);
}

/// What was watched counts, also if the popup has had to give way meanwhile.
Task<> InspectorPopupUI::DontPayClicked() {
  if (!CanSettle()) co_return;
  // While the advertisement runs, no other way to settle is open, and ClosePopup returns before it
  // could pay the fine.
  interactable_ = false;
  bool isWatched = co_await ads_->ShowRewardedAd();
  interactable_ = true;
  // An advertisement that was not watched leaves the fine as it was, with the buttons working
  // again. A fine that is zero by now was settled meanwhile, so there is nothing to skip.
  if (!isWatched || accessor_->CheckIfZeroFineFromPersistentData()) co_return;
  accessor_->SkipPay();
  // Saved right away, so that a game which ends soon after does not lose what the player has
  // watched for. The page does not wait for the save.
  saves_->ForceSaveData(false, false).forget();
  SetUIObjects(State::SkippedFine);
}

void InspectorPopupUI::GoToShopClicked() {
  constexpr int sentToShop = 2;
  // Going to the shop settles nothing: state_ stays Fine and the amount is still owed.
  if (!CanSettle()) return;
  Signals().fire(RestaurantInspectorAnalyticsEvent{sentToShop, AnalyticsText(accessor_->Fine)});
  OpenShopOverPopup(*canvases_, *screens_, Signals(), token_.Identifier());
}

void InspectorPopupUI::GoToDecorationClicked() {
  RequestClose();  // a second tap would lead out of the decoration mode again
  Signals().fire(DecorationSwitching{true});
}

void InspectorPopupUI::ClosePopup() {
  // In the second after a fine appears, or during an advertisement, a dismissal is ignored, since
  // it would otherwise pay.
  if (!interactable_) return;
  // Only an open fine is paid. From the warning, or from a page that shows a result, this just
  // closes.
  if (state_ == State::Fine) accessor_->Pay();
  RequestClose();
}

}  // namespace ladle::world::inline ui
