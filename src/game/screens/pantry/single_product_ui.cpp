#include "game/screens/pantry/single_product_ui.hpp"

#include "engine/ui/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/boosts/boost_accessors.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/cells/hc_spend_ui.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/presentation/widgets/haptic_player.hpp"
#include "game/presentation/widgets/hold_repeater.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/presentation/widgets/purchase_widgets.hpp"
#include "game/screens/popups/popup_data.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/event_timeline.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(SingleProductUI, ground_, tile_, lockedState_, unlockedState_, maxMoneyButton_, reward_, lockedProductName_,
       productLabel_, productLevelLabel_, thresholdText_, slicePerMinText_, stockText_, rewardText_, timeLeftText_,
       onItsWay_, lockedProductIcon_, productIcon_, fillBar_, lockedStateMoneyButton_, upgradeMoneyButton_, hold_,
       unlockedFloatingText_, greenTextCode_, arrow_, upgradeHappenedAudioPlayer_, unlockHappenedAudioPlayer_,
       maxAudioPlayer_, haptic_, upgradeParticles_, maxParticle_, pulsing_, upgradeScale_, upgradeDuration_)
METHODS(SingleProductUI, UnlockPressed, UpgradePressed, OpenProductToRecipeUI, ActivateUnlockedFloatingText)

namespace {

const Colour lockedGround = Colour::parse("#F8EAD2"), softInk = Colour::parse("#7A5563");
const Colour plainTile = Colour::parse("#CDEEE0"), saleTile = Colour::parse("#E8DBFF");
const Colour maxTile = Colour::parse("#FFE9AE");

}  // namespace

void SingleProductUI::Inject(ProductContextAccessor& products, EconomyContextAccessor& economy,
                             const BoostContextAccessor& boosts, const UnlockTimerAccessor& timers,
                             const zeph::LocalizedTimeSpanToStringConverter& times, IUICanvasManager& canvases,
                             const CanvasUIsAccessor& screens, SignalBus& signals) {
  products_ = &products;
  economy_ = &economy;
  boosts_ = &boosts;
  timers_ = &timers;
  times_ = &times;
  canvases_ = &canvases;
  screens_ = &screens;
  signals_ = &signals;
}

void SingleProductUI::created() {
  listening_ = hold_->Repeated().add([this] {
    if (data_.UpgradeCanBeAfforded) return UpgradeWithCoins();
    hold_->Stop();
    upgradeMoneyButton_->ActivateCantUseText();
  });
}

// What it shows

void SingleProductUI::Setup(const ProductUIData& data, const ProductRowContext& context) {
  context_ = context;
  ProductUIData before = std::exchange(data_, data);
  if (before == data_) return;
  bool isAnother = before.ProductIdentifier != data_.ProductIdentifier;
  if (isAnother) hold_->Stop();
  countdown_.end();

  ground_->setFill(data_.IsUnlocked ? std::nullopt : std::optional(lockedGround));
  lockedState_->setActive(!data_.IsUnlocked);
  unlockedState_->setActive(data_.IsUnlocked);
  data_.IsUnlocked ? ShowUnlocked() : ShowLocked();
  fillBar_->SetMaxValue(data_.ThresholdLength);
  fillBar_->SetValue(data_.IsUnlocked ? data_.ActiveThresholdState + 1 : 0, {.forceInstant = isAnother});

  // Gems are no longer offered for what the coins have come in for.
  if (data_.UnlockCanBeAfforded) context_.hcSpendUI->CloseCommonUI(lockedStateMoneyButton_->object());
  if (data_.UpgradeCanBeAfforded) context_.hcSpendUI->CloseCommonUI(upgradeMoneyButton_->object());
}

void SingleProductUI::Exit() {
  data_ = {};
  countdown_.end();
  hold_->Stop();
  if (!context_.hcSpendUI) return;
  for (auto& button : {lockedStateMoneyButton_, upgradeMoneyButton_})
    context_.hcSpendUI->CloseCommonUI(button->object());
}

bool SingleProductUI::IsOnItsWay() const {
  return timers_->IsRunning(UnlockType::Product, data_.ProductIdentifier);
}

void SingleProductUI::ShowLocked() {
  lockedProductIcon_->SetIcon(data_.ProductIcon);
  lockedProductName_->setKey("World/" + data_.ProductName);
  lockedProductName_->setColour(data_.DependenciesFulfilled ? std::nullopt : std::optional(softInk));
  const bool isOnItsWay = IsOnItsWay(), isOffered = data_.DependenciesFulfilled && !isOnItsWay;
  onItsWay_->setActive(isOnItsWay);
  if (isOnItsWay) {
    countdown_ =
        timers_->GetTracker(UnlockType::Product, data_.ProductIdentifier)->BindToRemainingTime([this](auto left) {
          timeLeftText_->setText(times_->ConvertToStringAnchoredToMax(left, 2));
        });
  }
  lockedStateMoneyButton_->object().setActive(isOffered);
  if (!isOffered) return;
  const CurrencyValue& price = data_.UnlockPrice;
  lockedStateMoneyButton_->SetPrice(price.Amount(), {data_.UnlockCanBeAfforded, true},
                                    economy_->Get(price.Identifier()).IconAddress());
}

void SingleProductUI::ShowUnlocked() {
  const bool isMax = data_.ReachedMaxUpgrade;
  productIcon_->SetIcon(data_.ProductIcon);
  tile_->setFill(isMax ? maxTile : data_.IsBoosted ? saleTile : plainTile);
  productLabel_->setKey("World/" + data_.ProductName);
  productLevelLabel_->setArguments({{"0", toText(data_.CurrentLevel)}});
  thresholdText_->setText(toText(data_.ActiveThresholdState + 1) + "/" + toText(data_.ThresholdLength));
  fillBar_->object().get<Gauge>()->setTone(isMax ? Gauge::Tone::Claim : Gauge::Tone::Buy);

  bool makesMore = data_.NextProduction - data_.CurrentProduction > 0.0001f;
  bool holdsMore = data_.NextMaxStock != data_.CurrentMaxStock;
  slicePerMinText_->setText(toText(data_.CurrentProduction, 1) +
                            (makesMore ? Gain(toText(data_.NextProduction, 1)) : ""));
  stockText_->setText(toText(data_.CurrentMaxStock) + (holdsMore ? Gain(toText(double(data_.NextMaxStock), 1)) : ""));

  const CurrencyValue& reward = data_.MaxReward;
  reward_->setActive(!isMax && reward.Amount() > 0);
  if (reward.Amount() > 0) {
    rewardText_->setText("<sprite name=" + economy_->Get(reward.Identifier()).IconAddress() + "> +" +
                         reward.Amount().GetReadableName());
  }
  maxMoneyButton_->setActive(isMax);
  upgradeMoneyButton_->object().setActive(!isMax);
  if (!isMax) ShowUpgradePrice();
}

std::string SingleProductUI::Gain(const std::string& next) const {
  return " <color=#" + greenTextCode_ + ">" + arrow_ + next;
}

void SingleProductUI::ShowUpgradePrice() {
  const CurrencyValue& price = data_.CurrentUpgradePrice;
  Means means{data_.UpgradeCanBeAfforded, context_.hcUpgradeEnabled};
  upgradeMoneyButton_->SetPrice(price.Amount(), means, economy_->Get(price.Identifier()).IconAddress());
  if (data_.IsBoosted)
    upgradeMoneyButton_->SetDiscountPrice(price.Amount(),
                                          -DiscountPercent(boosts_->BoostedProductSalePriceMultiplier()), means);
}

// Buying. A request sets the row up anew before it returns.

void SingleProductUI::UnlockPressed() {
  if (data_.ProductIdentifier.empty() || data_.IsUnlocked || IsOnItsWay()) return;
  ProductAccessor& product = products_->Get(data_.ProductIdentifier);
  if (data_.UnlockCanBeAfforded) return Unlock(data_.UnlockPrice, [&] { product.AttemptPurchase(); });
  auto spend = [this, &product](const CurrencyValue& soft, const CurrencyValue& hard) {
    Unlock(hard, [&] { product.AttemptPurchaseWithHC(soft, hard); });
  };
  context_.hcSpendUI->SetUp({data_.UnlockPrice, HCSpendType::Unlock, spend, &lockedStateMoneyButton_->object(),
                             data_.UnlockPriceHC.Amount()});
}

void SingleProductUI::Unlock(const CurrencyValue& cost, const std::function<void()>& request) {
  signals_->fire(UnlockHappenedAnalyticsEvent{"Progression_Unlock_Product", data_.ProductIdentifier, CostText(cost),
                                              context_.screenSequenceID});
  request();
  unlockHappenedAudioPlayer_->Play();
  haptic_->Play();
  if (!data_.IsUnlocked) ShowLocked();
  if (data_.IsUnlocked || IsOnItsWay()) PopIn(data_.IsUnlocked ? productIcon_->object() : *onItsWay_, 0.35);
}

void SingleProductUI::UpgradePressed() {
  if (!data_.IsUnlocked || data_.ReachedMaxUpgrade || hold_->HasRepeated()) return;
  if (data_.UpgradeCanBeAfforded) return UpgradeWithCoins();
  if (!context_.hcUpgradeEnabled) return upgradeMoneyButton_->ActivateCantUseText("Not Enough Money");
  auto spend = [this, &product = products_->Get(data_.ProductIdentifier)](const CurrencyValue& soft,
                                                                          const CurrencyValue& hard) {
    Upgrade(hard, [&] { product.AttemptUpgradeWithHC(soft, hard); });
  };
  context_.hcSpendUI->SetUp({data_.CurrentUpgradePrice, HCSpendType::Upgrade, spend, &upgradeMoneyButton_->object()});
}

/// Only coins earn the reward of the last level.
void SingleProductUI::UpgradeWithCoins() {
  Upgrade(data_.CurrentUpgradePrice, [this] { products_->Get(data_.ProductIdentifier).AttemptUpgrade(); });
  for (auto& particles : upgradeParticles_) particles->play();
  if (data_.ReachedMaxUpgrade) PayMaxReward();
}

void SingleProductUI::Upgrade(const CurrencyValue& cost, const std::function<void()>& request) {
  signals_->fire(UpgradeHappenedAnalyticsEvent{"Progression_Upgrade_Product", data_.ProductIdentifier, CostText(cost),
                                               data_.CurrentLevel + 1, context_.screenSequenceID});
  request();
  upgradeHappenedAudioPlayer_->PlayNote(data_.CurrentLevel - 2);
  haptic_->Play();
  for (auto& part : pulsing_) Pulse(*part, upgradeScale_, upgradeDuration_);
  if (!data_.ReachedMaxUpgrade) return;
  PopIn(*maxMoneyButton_, 0.35);
  maxParticle_->play();
  maxAudioPlayer_->Play();
}

void SingleProductUI::PayMaxReward() {
  const CurrencyValue reward = data_.MaxReward;
  if (!(reward.Amount() > 0)) return;
  economy_->Get(reward.Identifier()).AddCurrency(reward.Amount());
  context_.flights->QueueFlight(reward.Identifier(), reward.Amount(), Rectangle::of(*maxMoneyButton_));
}

// Asking

void SingleProductUI::OpenProductToRecipeUI() {
  if (data_.ProductIdentifier.empty()) return;
  canvases_->RequestCanvas(screens_->ProductToRecipeUIIdentifier(),
                           ProductToRecipeUICanvasData{data_.ProductIdentifier});
}

void SingleProductUI::ActivateUnlockedFloatingText() {
  Pulse(*reward_, upgradeScale_);
  unlockedFloatingText_->Float();
}

}  // namespace ladle::world::inline ui
