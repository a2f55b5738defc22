/*
 * Shows the reward of a new level with its amounts and newly opened decorations, and lets the
 * player take it once or multiplied. Opening fills the widgets and subscribes to the reward's
 * payment, so that the amount already credited can be held back from the display until it flies
 * in. Closing, watching an advertisement and paying a ticket all end in Accept, and
 * readyToInteract_ lets just one of them through. The single amount is credited elsewhere; only
 * the rest of a multiple is credited here.
 */
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/decoration/ui/decoration_single_visual_item_ui.hpp"
#include "game/economy/decoration/decorations_data_holder.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/ui_openers.hpp"
#include "game/presentation/cells/reward_cells.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/presentation/widgets/rewarded_ad_button.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "game/world_core/level_accessor.hpp"
#include "game/world_core/reward_accessor.hpp"
#include "game/world_core/ticket_price.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world::inline ui {

/// Celebrates a new level. The reward system pays the reward as the popup opens, however that is closed; an
/// advertisement or a ticket adds the rest of a multiple of it.
class RewardUI final : public UICanvasBase<RewardWrapper> {
 public:
  INJECT(RewardUI, (const DecorationsDataHolder& decorations, const CurrencyDefinitionAccessor& currencies,
                    IUICanvasManager& canvases, const CanvasUIsAccessor& screens, zeph::IAdManager& ads,
                    EconomyContextAccessor& economy, const LevelAccessor& level, const RewardAccessor& rewards,
                    IDataSaveSystem& saves, const IUIElementGate* gate));

  void AcceptClicked();
  void TokenAcceptClicked();

 private:
  enum class Multiplied { No, ByAdvertisement, ByToken };  // as analytics counts them

  DESCRIBED(RewardUI);
  void OnAwake() override;
  void OnUIOpened(const RewardWrapper& data) override;
  void OnUIClosed(bool) override;
  // Dismissing counts as a plain accept, so the amounts fly and the event is fired in that case
  // too.
  void OnDismissed() override { AcceptClicked(); }
  RewardWrapper Sample() override;

  void ShowAmounts();
  void HoldBack(double share);
  void ShowDecorations(int level);
  Task<> ShowVideo(Reward reward, CancelToken opening);
  void PayTheRest(const Reward& reward);
  void Accept(Multiplied multiplied);

  Ref<Label> levelText_, buttonMultiplierText_, buttonBTMultiplierText_, invisibleItemsCountText_;
  // Slots for the currencies, matched by index with currencyReward of the reward. Both ShowAmounts
  // and Accept rely on that order.
  std::vector<Ref<CurrencyRewardVisualizer>> amounts_;
  Ref<Object> decorations_;
  std::vector<Ref<DecorationSingleVisualItemUI>> decorationSingleItems_;  // each on a tile of its own
  Ref<SingleFlightManager> flightManager_;
  Ref<RewardedAdButton> rewardedAdButton_;
  Ref<MoneyButton> tokenButton_;

  const DecorationsDataHolder* spots_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  zeph::IAdManager* ads_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  const LevelAccessor* level_ = nullptr;
  const RewardAccessor* rewards_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  // May be null, in which case nothing is held back and the ticket button is shown.
  const IUIElementGate* gate_ = nullptr;
  // The price of the multiple in tickets, set once at injection and used for the check, the
  // payment and the shop.
  CurrencyValue token_;

  // The reward on show. HoldBack works through its currencies, so an old hold must be released
  // before this is replaced.
  Reward reward_;
  bool readyToInteract_ = false;  // until the player has chosen
  Subscription listening_;
};

FIELDS_OF(RewardUI, CanvasUI, levelText_, buttonMultiplierText_, buttonBTMultiplierText_, invisibleItemsCountText_,
          amounts_, decorations_, decorationSingleItems_, flightManager_, rewardedAdButton_, tokenButton_)
METHODS(RewardUI, AcceptClicked, TokenAcceptClicked)

void RewardUI::Inject(const DecorationsDataHolder& decorations, const CurrencyDefinitionAccessor& currencies,
                      IUICanvasManager& canvases, const CanvasUIsAccessor& screens, zeph::IAdManager& ads,
                      EconomyContextAccessor& economy, const LevelAccessor& level, const RewardAccessor& rewards,
                      IDataSaveSystem& saves, const IUIElementGate* gate) {
  spots_ = &decorations;
  canvases_ = &canvases;
  screens_ = &screens;
  ads_ = &ads;
  economy_ = &economy;
  level_ = &level;
  rewards_ = &rewards;
  saves_ = &saves;
  gate_ = gate;
  token_ = TicketPrice(currencies);
}

// What it shows

void RewardUI::OnAwake() {
  listening_ = rewardedAdButton_->RewardedAdClicked().add([this] {
    // The flag is cleared before the video starts, so a second tap or another button does nothing
    // while it runs. The token belongs to this opening and tells ShowVideo later whether the popup
    // is still the same one.
    if (std::exchange(readyToInteract_, false)) ShowVideo(reward_, CloseCancellationToken()).forget();
  });
}

RewardWrapper RewardUI::Sample() {
  const std::vector<Reward>& table = rewards_->LevelUpReward();
  // The table begins with level 2, so a player at level 1 is shown that one.
  int level = std::max(level_->Level(), 2);
  // Levels past the end repeat the last entry: with 10 entries, level 15 asks for index 13 and
  // gets 9, while the level shown remains 15.
  return {table.at(std::min(std::size_t(level - 2), table.size() - 1)), RewardType::LevelUpReward, level};
}

void RewardUI::OnUIOpened(const RewardWrapper& data) {
  // Has to come before reward_ is replaced, since it releases the currencies of the reward held
  // until now.
  HoldBack(0);  // it may have shown another one until now
  reward_ = data.Reward;
  readyToInteract_ = true;
  levelText_->setText(toText(data.Level));
  ShowAmounts();
  ShowDecorations(data.Level);
  for (auto& label : {buttonMultiplierText_, buttonBTMultiplierText_})
    label->setArguments({{"Amount", toText(level_->LevelRewardedAdMultiplier())}});
  tokenButton_->object().setActive(!gate_ || !gate_->IsHeldBack("tickets"));  // he can't see yet that he has any
  whileOpen_ += economy_->Get(token_.Identifier()).RegisterToDataChange([this](auto&) {
    // Once a choice is made the button is left alone, so the ticket spent by TokenAcceptClicked
    // doesn't change it while the popup closes.
    if (readyToInteract_) tokenButton_->SetCanPurchase({economy_->CanAfford(token_), true});
  });
  whileOpen_ += Signals().on<universe::RewardConsumedEvent>([this](const universe::RewardConsumedEvent& event) {
    // Compared by id, since other rewards may be consumed while this popup is open, and their
    // amounts don't fly from here.
    if (event.Reward.id == reward_.id) HoldBack(1);
  });
  Signals().fire(UIOpenAnalyticsEvent{"Visual_Open_LevelUI", "null", toText(data.Level), ScreenSequenceID()});
}

void RewardUI::OnUIClosed(bool) {
  // From here on a late click can no longer accept or spend a ticket.
  readyToInteract_ = false;
  HoldBack(0);  // in case that it had to give way
}

/// He has it already, but is to see it land.
void RewardUI::HoldBack(double share) {
  // A share of 1 withholds the whole single amount and 0 releases it. With an empty reward, as
  // before the first opening, this does nothing.
  for (const CurrencyValue& value : reward_.currencyReward)
    flightManager_->HoldBack(value.Identifier(), value.Amount() * share);
}

void RewardUI::ShowAmounts() {
  for (std::size_t i = 0; i < amounts_.size(); ++i) {
    // Slots without a currency are hidden. With 2 currencies and 3 slots, the third disappears; a
    // currency beyond the last slot is not shown here but still flies in Accept.
    amounts_[i]->object().setActive(i < reward_.currencyReward.size());
    if (i >= reward_.currencyReward.size()) continue;
    const CurrencyValue& value = reward_.currencyReward[i];
    amounts_[i]->SetCurrency(value.Identifier(), "×" + value.Amount().GetReadableName());
  }
}

void RewardUI::ShowDecorations(int level) {
  std::vector<const SkinCluster*> opened = spots_->GetDecorationsAtLevel(level);
  // A spot without skins has nothing to show. It must go before the counting below, or it would
  // take a tile and raise the number of those left over.
  std::erase_if(opened, [](const SkinCluster* spot) { return spot->skins.empty(); });
  decorations_->setActive(!opened.empty());
  for (std::size_t i = 0; i < decorationSingleItems_.size(); ++i) {
    // The parent is the tile, so an unused one vanishes with its frame and not just its picture.
    decorationSingleItems_[i]->object().parent()->setActive(i < opened.size());
    if (i < opened.size()) decorationSingleItems_[i]->SetDecoration(spots_->ShowpieceOf(*opened[i]), *opened[i]);
  }
  // Cast to int because the difference may be negative: 5 spots on 3 tiles leave 2 to be counted
  // in the text, while 1 spot gives -2 and hides it.
  int extra = int(opened.size()) - int(decorationSingleItems_.size());
  invisibleItemsCountText_->object().parent()->setActive(extra > 0);
  invisibleItemsCountText_->setArguments({{"Amount", toText(extra)}});
}

// The three ways to take it

void RewardUI::AcceptClicked() {
  if (std::exchange(readyToInteract_, false)) Accept(Multiplied::No);
}

/// What was watched is paid, also if the popup has had to give way meanwhile.
Task<> RewardUI::ShowVideo(Reward reward, CancelToken opening) {
  // The reward came by value because reward_ may belong to another opening by the time the video
  // ends.
  bool isWatched = co_await ads_->ShowRewardedAd();
  if (isWatched) PayTheRest(reward);
  // A video that was broken off still accepts the single reward. If this opening is over, Accept
  // is skipped, as it would send off the amounts of whatever is shown now and close it.
  if (!opening.isCancelled()) Accept(isWatched ? Multiplied::ByAdvertisement : Multiplied::No);
}

void RewardUI::TokenAcceptClicked() {
  if (!readyToInteract_) return;
  // The flag is still set here, so after a visit to the shop the player can choose again.
  if (!economy_->CanAfford(token_)) return OpenShopOverPopup(*canvases_, *screens_, Signals(), token_.Identifier());
  // Cleared before the ticket is taken, so that a second tap can't spend another and the change of
  // the balance doesn't reach the button.
  readyToInteract_ = false;
  economy_->ReduceToken(token_);
  PayTheRest(reward_);
  Accept(Multiplied::ByToken);
}

/// Saved at once, since the offer does not come again.
void RewardUI::PayTheRest(const Reward& reward) {
  // The reward system credits the single amount, so one share is left out: 100 with a multiplier
  // of 3 adds 200 here, for 300 in all.
  for (const CurrencyValue& value : reward.currencyReward)
    economy_->Get(value.Identifier()).AddCurrency(value.Amount() * double(level_->LevelRewardedAdMultiplier() - 1));
  saves_->ForceSaveData(false, false).forget();
}

void RewardUI::Accept(Multiplied multiplied) {
  if (ads_->IsInterstitialReady()) ads_->ShowInterstitialAd().forget();
  // Unlike in PayTheRest this is the whole multiple, since the flight is to show all that was won:
  // 300 in the example of 100 times 3.
  int factor = multiplied == Multiplied::No ? 1 : level_->LevelRewardedAdMultiplier();
  for (std::size_t i = 0; i < reward_.currencyReward.size(); ++i) {
    const CurrencyValue& value = reward_.currencyReward[i];
    Signals().fire(LevelRewardCollected{
        "Progression_Level_Reward", value.Amount().GetReadableName() + "-" + value.Identifier() + "-" + toText(factor),
        int(multiplied)});
    // Nothing is credited by this method. A currency without a slot has no place to start from and
    // passes null.
    flightManager_->QueueFlight(value.Identifier(), value.Amount() * double(factor),
                                i < amounts_.size() ? Rectangle::of(amounts_[i]->object()) : nullptr);
  }
  RequestClose();
}

}  // namespace ladle::world::inline ui
