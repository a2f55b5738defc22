#include <algorithm>

#include "engine/motion/tween.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "foundation/numbers/clock_text.hpp"
#include "game/boosts/offers/revenue_offers.hpp"
#include "game/boosts/ui/offer_panel.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

/// Double revenue as the player sees it: its buttons, its offer, and the popup of one that he has bought.
namespace ladle::world::inline ui {

/// Calls back at once and at each tick, with nothing while it does not run.
static Subscription FollowTime(RevenueBoostAccessor& revenue, std::function<void(Utc::duration)> show) {
  return revenue.RegisterToRemainingTimeChange(
      [&revenue, show](Utc::duration left) { show(revenue.IsActive() ? left : Utc::duration{}); });
}

static float Minutes(Utc::duration time) {
  return std::chrono::duration<float, std::chrono::minutes::period>(time).count();
}

/// How much time there is, and how much there can be.
class RevenueBoostOfferUI final : public OfferUIItemMono {
  DESCRIBED(RevenueBoostOfferUI);
  const std::string& Title() const override { return Boosts().DoubleRevenueBoostUI().title; }
  /// Less where there is no room for all of it.
  float AdAmount() const override {
    const float increase = revenue_->DurationIncrease();
    return revenue_->IsActive() && CanBeAccepted() ? std::min(increase, float(room_)) : increase;
  }
  /// Nobody watches an advertisement for a few seconds more.
  bool CanBeAccepted() const override { return !revenue_->IsActive() || room_ >= 2; }
  Afterwards AfterAccepting() const override { return Afterwards::OffersAgain; }
  std::string GetContent(const IBoostData& offer) const override { return "Duration: " + toText(offer.BoostDuration); }

  void Show(const IBoostData&, Subscriptions& whileOpen) override {
    int most = saturate<int>(revenue_->MaxDuration());
    descriptionText_->setKey("World/" + Boosts().DoubleRevenueBoostUI().description,
                             {{"BoostTime", toText(saturate<int>(revenue_->DurationIncrease()))}});
    maxRevenueLimitText_->setKey(most % 60 ? cumTimeWithMinutesKey_ : cumTimeKey_,
                                 {{"Hour", toText(most / 60)}, {"Minute", toText(most % 60)}});
    whileOpen += FollowTime(*revenue_, [this](Utc::duration left) { OnRemainingTimeChanged(left); });
  }
  void OnRemainingTimeChanged(Utc::duration left) {
    remainingTimeFillBar_->object().setActive(left > Utc::duration{});
    remainingTimeText_->setText(zeph::ClockText(std::chrono::floor<std::chrono::seconds>(left)));
    int percent = std::min(100, saturate<int>(Minutes(left) / revenue_->MaxDuration() * 100));
    remainingTimeFillBar_->SetValue(percent > 1 ? std::max(percent, 10) : percent);  // less would hide behind the clock
    const int room = saturate<int>(revenue_->MaxDuration() - Minutes(left));
    if (std::exchange(room_, room) != room) ChoiceChanged()();
  }

  int room_ = 0;  // whole minutes that could still be added
  Ref<Label> maxRevenueLimitText_, remainingTimeText_;
  Ref<FillBar> remainingTimeFillBar_;
  std::string cumTimeKey_, cumTimeWithMinutesKey_;
  RevenueBoostAccessor* revenue_ = nullptr;
  WANTS(RevenueBoostOfferUI, revenue_);
};
FIELDS_OF(RevenueBoostOfferUI, OfferUIItemMono, maxRevenueLimitText_, remainingTimeText_, remainingTimeFillBar_,
          cumTimeKey_, cumTimeWithMinutesKey_)

/// Turns gold and tells the time while double revenue runs. It leads to the offer, or to what was bought.
class RevenueBoostOfferButton final : public Component {
 public:
  void SetShopOfferIdentifier(std::string identifier) { identifier_ = std::move(identifier); }
  void OnButtonClicked() {
    // Only a purchase goes beyond the most, here one of another world. An advertisement would add nothing to it.
    if (isSpecialButton_ || Minutes(revenue_->RemainingTime()) > revenue_->MaxDuration())
      canvases_->RequestCanvas(screens_->PurchasedRevenuePopupUIData(), identifier_);
    else
      prompter_->PromptRevenueBoostOffer("SideUI");
  }

 private:
  DESCRIBED(RevenueBoostOfferButton);
  void enabled() override {
    counting_ = FollowTime(*revenue_, [this](Utc::duration left) { OnRemainingTimeChanged(left); });
  }
  void disabled() override { counting_.end(); }
  void OnRemainingTimeChanged(Utc::duration left) {
    bool isActive = revenue_->IsActive();
    if (isActive) remainingDurationText_->setText(times_->ConvertToStringAnchoredToMax(left, maxTimeElementCount_));
    if (std::exchange(wasActive_, isActive) == isActive) return;
    time_->setActive(isActive);
    invitation_->setActive(!isActive);
    colorFade_.kill();
    auto fade = [this, from = activeBackground_->alpha(), to = float(isActive)](float way) {
      activeBackground_->setAlpha(from + (to - from) * way);
    };
    colorFade_ = scene().part<Tweens>().run(*this, fadeDuration_, fade);
  }

  Ref<Label> remainingDurationText_;
  Ref<Object> time_, invitation_;
  Ref<CanvasGroup> activeBackground_;
  float fadeDuration_ = 0.4f;
  bool isSpecialButton_ = false;
  int maxTimeElementCount_ = 2;

  OfferRequestPrompter* prompter_ = nullptr;
  RevenueBoostAccessor* revenue_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  std::string identifier_;
  std::optional<bool> wasActive_;
  Tween colorFade_;
  Subscription counting_;
  WANTS(RevenueBoostOfferButton, prompter_, revenue_, canvases_, screens_, times_);
};
FIELDS(RevenueBoostOfferButton, remainingDurationText_, time_, invitation_, activeBackground_, fadeDuration_,
       isSpecialButton_, maxTimeElementCount_)
METHODS(RevenueBoostOfferButton, OnButtonClicked)

/// Shows one of the two buttons: the second while double revenue from the shop runs.
class RevenueButtonManager final : public Component {
  DESCRIBED(RevenueButtonManager);
  void started() override {
    registered_ = offers_->RegisterToActiveOffer([this](const std::string& identifier, bool isActive) {
      purchasedRevenueButton_->SetShopOfferIdentifier(identifier);
      purchasedRevenueButton_->object().setActive(isActive);
      normalRevenueButton_->object().setActive(!isActive);
    });
  }

  Ref<RevenueBoostOfferButton> normalRevenueButton_, purchasedRevenueButton_;
  IRevenueOffers* offers_ = nullptr;
  Subscription registered_;
  WANTS(RevenueButtonManager, offers_);
};
FIELDS(RevenueButtonManager, normalRevenueButton_, purchasedRevenueButton_)

/// How much is left of the hours that the shop's offer of this identifier has brought.
class PurchasedRevenueBoostUIPopupCanvasView final : public UICanvasBase<std::string> {
  static constexpr int full = 200;
  DESCRIBED(PurchasedRevenueBoostUIPopupCanvasView);
  std::string Sample() override { return ""; }
  void OnAwake() override { remainingTimeFillBar_->SetMaxValue(full); }
  void OnUIOpened(const std::string& identifier) override {
    float bought = 60 * offers_->OfferActivationDuration(identifier);
    whileOpen_ += FollowTime(*revenue_, [this, bought](Utc::duration left) {
      remainingTimeText_->setText(times_->ConvertToStringAnchoredToMax(left, 2));
      float minutes = Minutes(left);
      remainingTimeFillBar_->SetValue(minutes > 0 ? saturate<int>(minutes / std::max(bought, minutes) * full) : 0);
    });
  }

  Ref<Label> remainingTimeText_;
  Ref<FillBar> remainingTimeFillBar_;
  RevenueBoostAccessor* revenue_ = nullptr;
  const IRevenueOffers* offers_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  WANTS(PurchasedRevenueBoostUIPopupCanvasView, revenue_, offers_, times_);
};
FIELDS_OF(PurchasedRevenueBoostUIPopupCanvasView, CanvasUI, remainingTimeText_, remainingTimeFillBar_)

}  // namespace ladle::world::inline ui
