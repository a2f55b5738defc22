/*
 * Draws one product in a list row that is reused for different products, and carries out its
 * purchases. Setup stores a snapshot and draws either the locked or the unlocked state; Exit
 * empties the row for its next use. Coins go straight to Unlock or Upgrade, while gems first pass
 * through the spend panel, which calls back into the same two methods. Both report the purchase,
 * make the request and then play the effects from the data_ that the request has renewed.
 */
#include "game/screens/pantry/single_product_ui.hpp"

#include "engine/paint/markup.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/popup_data.hpp"
#include "game/presentation/cells/hc_spend_ui.hpp"
#include "game/presentation/cells/unlock_countdown.hpp"
#include "game/presentation/cells/upgrade_button.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/presentation/widgets/haptic_player.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/presentation/widgets/purchase_widgets.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(SingleProductUI, ground_, tile_, lockedState_, unlockedState_, maxMoneyButton_, reward_, lockedProductName_,
       productLabel_, productLevelLabel_, thresholdText_, slicePerMinText_, stockText_, rewardText_, onItsWay_,
       lockedProductIcon_, productIcon_, fillBar_, lockedStateMoneyButton_, upgradeButton_, unlockedFloatingText_,
       greenTextCode_, arrow_, upgradeHappenedAudioPlayer_, unlockHappenedAudioPlayer_, maxAudioPlayer_, haptic_,
       upgradeParticles_, maxParticle_, pulsing_, upgradeScale_, upgradeDuration_, rewardWidth_)
METHODS(SingleProductUI, UnlockPressed, OpenProductToRecipeUI, ActivateUnlockedFloatingText)

namespace {

const Colour lockedGround = Colour::parse("#F8EAD2"), softInk = Colour::parse("#7A5563");
const Colour plainTile = Colour::parse("#CDEEE0"), saleTile = Colour::parse("#E8DBFF");
const Colour maxTile = Colour::parse("#FFE9AE");

}  // namespace

// These handlers stay for the life of the row and read data_ only when they run, so they serve
// whichever product the row shows at that moment.
void SingleProductUI::created() {
  listening_ += upgradeButton_->UpgradeWanted().add([this](bool) { UpgradeWithCoins(); });
  listening_ += upgradeButton_->GemsWanted().add([this] { OfferGemsForUpgrade(); });
}

// What it shows

void SingleProductUI::Setup(const ProductUIData& data, const ProductRowContext& context) {
  // The context is taken over even when the data is the same and the drawing is skipped.
  context_ = context;
  ProductUIData before = std::exchange(data_, data);
  if (before == data_) return;
  bool isAnother = before.ProductIdentifier != data_.ProductIdentifier;
  // Only a change of product lets go of the button. An upgrade sets up the same product again and
  // must not disturb it.
  if (isAnother) upgradeButton_->LetGo();

  ground_->setFill(data_.IsUnlocked ? std::nullopt : std::optional(lockedGround));
  lockedState_->setActive(!data_.IsUnlocked);
  unlockedState_->setActive(data_.IsUnlocked);
  data_.IsUnlocked ? ShowUnlocked() : ShowLocked();
  fillBar_->SetMaxValue(data_.ThresholdLength);
  // A row that now shows another product sets the bar at once, so that it does not glide from the
  // former product's value. The added one turns the state back into a count: state 2 fills three
  // steps.
  fillBar_->SetValue(data_.IsUnlocked ? data_.ActiveThresholdState + 1 : 0, {.forceInstant = isAnother});

  // Gems are no longer offered for what the coins have come in for.
  if (data_.UnlockCanBeAfforded) context_.hcSpendUI->CloseCommonUI(lockedStateMoneyButton_->object());
  if (data_.UpgradeCanBeAfforded) context_.hcSpendUI->CloseCommonUI(upgradeButton_->object());
}

// The empty data makes the next Setup draw everything, and presses on the row find no product
// meanwhile. A row that was never set up has no spend panel to close.
void SingleProductUI::Exit() {
  data_ = {};
  upgradeButton_->LetGo();
  if (!context_.hcSpendUI) return;
  context_.hcSpendUI->CloseCommonUI(lockedStateMoneyButton_->object());
  context_.hcSpendUI->CloseCommonUI(upgradeButton_->object());
}

void SingleProductUI::ShowLocked() {
  lockedProductIcon_->SetIcon(data_.ProductIcon);
  lockedProductName_->setKey("World/" + data_.ProductName);
  lockedProductName_->setColour(data_.DependenciesFulfilled ? std::nullopt : std::optional(softInk));
  // Follow stands first so that it is called even when the dependencies are not fulfilled; the
  // other way round, the condition would skip it. If it returns true, the price button is hidden.
  const bool isOffered =
      !onItsWay_->Follow(UnlockType::Product, data_.ProductIdentifier) && data_.DependenciesFulfilled;
  lockedStateMoneyButton_->object().setActive(isOffered);
  if (!isOffered) return;
  const CurrencyValue& price = data_.UnlockPrice;
  lockedStateMoneyButton_->SetPrice(price.Amount(), {data_.UnlockCanBeAfforded, true},
                                    economy_->Get(price.Identifier()).IconAddress());
}

void SingleProductUI::ShowUnlocked() {
  const bool isMax = data_.ReachedMaxUpgrade;
  productIcon_->SetIcon(data_.ProductIcon);
  // The colour for the highest level wins over the one for a boost.
  tile_->setFill(isMax ? maxTile : data_.IsBoosted ? saleTile : plainTile);
  productLabel_->setKey("World/" + data_.ProductName);
  productLevelLabel_->setArguments({{"0", toText(data_.CurrentLevel)}});
  thresholdText_->setText(toText(data_.ActiveThresholdState + 1) + "/" + toText(data_.ThresholdLength));
  need<Gauge>(fillBar_->object()).setTone(isMax ? Gauge::Tone::Claim : Gauge::Tone::Buy);

  // The small margin keeps a rounding difference between two floats from being shown as a gain.
  // The stock is a whole number and can be compared exactly.
  bool makesMore = data_.NextProduction - data_.CurrentProduction > 0.0001f;
  bool holdsMore = data_.NextMaxStock != data_.CurrentMaxStock;
  slicePerMinText_->setText(toText(data_.CurrentProduction, 1) +
                            (makesMore ? Gain(toText(data_.NextProduction, 1)) : ""));
  stockText_->setText(toText(data_.CurrentMaxStock) + (holdsMore ? Gain(toText(data_.NextMaxStock)) : ""));

  const CurrencyValue& reward = data_.MaxReward;
  const bool showsReward = !isMax && reward.Amount() > 0;
  reward_->setActive(showsReward);
  // The bar gives up rewardWidth_ at its right end while the reward is shown, and takes the full
  // width otherwise.
  need<Rectangle>(fillBar_->object()).setOffsets({0, 0}, {showsReward ? -rewardWidth_ : 0, 0});
  if (reward.Amount() > 0) {
    rewardText_->setText(iconTag(economy_->Get(reward.Identifier()).IconAddress()) + " +" +
                         reward.Amount().GetReadableName());
  }
  maxMoneyButton_->setActive(isMax);
  upgradeButton_->object().setActive(!isMax);
  // At the highest level the button is hidden and needs no price.
  if (isMax) return;
  upgradeButton_->Show(data_.CurrentUpgradePrice, data_.UpgradeCanBeAfforded,
                       data_.IsBoosted ? std::optional(boosts_->BoostedProductSalePriceMultiplier()) : std::nullopt);
}

// The colour tag is left open, so the gain has to come last in its text, as it does in both
// labels. The colour code is stored without its number sign.
std::string SingleProductUI::Gain(const std::string& next) const {
  return " <color=#" + greenTextCode_ + ">" + arrow_ + " " + next;
}

// Buying. A request sets the row up anew before it returns.

void SingleProductUI::UnlockPressed() {
  if (data_.ProductIdentifier.empty() || data_.IsUnlocked) return;
  ProductAccessor& product = products_->Get(data_.ProductIdentifier);
  if (data_.UnlockCanBeAfforded) return Unlock(data_.UnlockPrice, [&] { product.AttemptPurchase(); });
  // The spend panel calls this later, so the product is fixed now, by reference to the accessor
  // itself and not to a local variable. The amounts to pay come from the panel.
  auto spend = [this, &product](const CurrencyValue& soft, const CurrencyValue& hard) {
    Unlock(hard, [&] { product.AttemptPurchaseWithHC(soft, hard); });
  };
  context_.hcSpendUI->SetUp({data_.UnlockPrice, HCSpendType::Unlock, spend, &lockedStateMoneyButton_->object(),
                             data_.UnlockPriceHC.Amount()});
}

// The cost may be a reference into data_, which the request replaces, so the event is fired first,
// while cost and identifier still belong to this purchase.
void SingleProductUI::Unlock(const CurrencyValue& cost, const std::function<void()>& request) {
  signals_->fire(UnlockHappenedAnalyticsEvent{"Progression_Unlock_Product", data_.ProductIdentifier,
                                              AnalyticsText(cost), context_.screenSequenceID});
  request();
  unlockHappenedAudioPlayer_->Play();
  haptic_->Play();
  // A product that is still locked after the request is on its way. Its row is drawn again even if
  // Setup found no difference, and the countdown pops in if it is active.
  if (data_.IsUnlocked) return void(PopIn(productIcon_->object(), 0.35));
  ShowLocked();
  if (onItsWay_->object().isActive()) PopIn(onItsWay_->object(), 0.35);
}

void SingleProductUI::OfferGemsForUpgrade() {
  if (!data_.IsUnlocked) return;
  auto spend = [this, &product = products_->Get(data_.ProductIdentifier)](const CurrencyValue& soft,
                                                                          const CurrencyValue& hard) {
    Upgrade(hard, [&] { product.AttemptUpgradeWithHC(soft, hard); });
  };
  context_.hcSpendUI->SetUp({data_.CurrentUpgradePrice, HCSpendType::Upgrade, spend, &upgradeButton_->object()});
}

// The particles belong to upgrades with coins; the way through gems calls Upgrade directly and
// plays none.
void SingleProductUI::UpgradeWithCoins() {
  if (!data_.UpgradeCanBeAfforded) return;
  Upgrade(data_.CurrentUpgradePrice, [this] { products_->Get(data_.ProductIdentifier).AttemptUpgrade(); });
  for (auto& particles : upgradeParticles_) particles->play();
}

void SingleProductUI::Upgrade(const CurrencyValue& cost, const std::function<void()>& request) {
  // The level reported is the one being bought, so one is added before the request. As in Unlock,
  // the cost has to be read before data_ changes.
  signals_->fire(UpgradeHappenedAnalyticsEvent{"Progression_Upgrade_Product", data_.ProductIdentifier,
                                               AnalyticsText(cost), data_.CurrentLevel + 1, context_.screenSequenceID});
  request();
  // By now data_ holds the new level: going from 2 to 3 plays note 1, and reaching level 2 plays
  // note 0.
  upgradeHappenedAudioPlayer_->PlayNote(data_.CurrentLevel - 2);
  haptic_->Play();
  for (auto& part : pulsing_) Pulse(*part, upgradeScale_, upgradeDuration_);
  if (!data_.ReachedMaxUpgrade) return;
  PopIn(*maxMoneyButton_, 0.35);
  maxParticle_->play();
  maxAudioPlayer_->Play();
  PayMaxReward();
}

void SingleProductUI::PayMaxReward() {
  // This is a copy because adding the currency can set the row up anew and replace data_, while
  // the flight still needs the same identifier and amount.
  const CurrencyValue reward = data_.MaxReward;
  if (!(reward.Amount() > 0)) return;
  // The balance is credited before the flight is queued and does not wait for it to land.
  economy_->Get(reward.Identifier()).AddCurrency(reward.Amount());
  context_.flights->QueueFlight(reward.Identifier(), reward.Amount(), Rectangle::of(*maxMoneyButton_));
}

// Asking

void SingleProductUI::OpenProductToRecipeUI() {
  // An emptied row has no product to open. A locked product can be opened like any other.
  if (data_.ProductIdentifier.empty()) return;
  canvases_->RequestCanvas(screens_->ProductToRecipeUIIdentifier(),
                           ProductToRecipeUICanvasData{data_.ProductIdentifier});
}

void SingleProductUI::ActivateUnlockedFloatingText() {
  Pulse(*reward_, upgradeScale_);
  unlockedFloatingText_->Float();
}

}  // namespace ladle::world::inline ui
