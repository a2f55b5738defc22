/*
 * Draws the goals of a rush with their prizes, and pays a prize out. SetThresholds has to come
 * first, because it keeps the rewards that ShowRewards and CollectRewards use later. An item does
 * not check whether its goal is reached or already paid: the caller must know that, and must
 * record the payment.
 */
#include "game/events/rushes/ui/threshold_item.hpp"

#include "engine/scene/need.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/events/rushes/data/weekly_event_data.hpp"
#include "game/presentation/cells/reward_cells.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/panels/shop_info_box.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(WeeklyEventThresholdItem, firstState_, collectState_, completeState_, check_, goalValueText_, infoBox_,
       rewardItems_)
FIELDS(WeeklyEventRewardItem)

void WeeklyEventRewardItem::Fill(const std::vector<Ref<WeeklyEventRewardItem>>& cells,
                                 const std::vector<CurrencyValue>& rewards) {
  for (std::size_t i = 0; i < cells.size(); ++i) {
    // Cells and rewards are paired by position, so a zero amount leaves a gap and later rewards do
    // not move up. Of three cells given 50 and 0, only the first shows.
    const bool isShown = i < rewards.size() && rewards[i].Amount() > 0;
    cells[i]->object().setActive(isShown);
    if (isShown) cells[i]->SetupReward(rewards[i]);
  }
}

void WeeklyEventRewardItem::SetupReward(const CurrencyValue& reward) {
  // Only the text uses the amount as an int. CollectRewards pays the full value.
  need<CurrencyRewardVisualizer>(object()).SetCurrency(reward.Identifier(), "×" + toText(reward.Amount().ToInt()));
}

void WeeklyEventThresholdItem::SetThresholds(const EventThreshold& threshold) {
  goalValueText_->setText(toText(threshold.goalValue));
  rewards_ = threshold.reward;
}

void WeeklyEventThresholdItem::SetState(int state) {
  firstState_->setActive(state == FirstState);
  collectState_->setActive(state == CollectState);
  completeState_->setActive(state == CompleteState);
}

void WeeklyEventThresholdItem::ShowRewards(bool isShown) {
  if (!isShown) return infoBox_->Close();
  infoBox_->Open();
  WeeklyEventRewardItem::Fill(rewardItems_, rewards_);
}

void WeeklyEventThresholdItem::CollectRewards(SingleFlightManager& flights) {
  for (const CurrencyValue& reward : rewards_) {
    // The currency is added here, before the flight is queued, so the payment does not wait for
    // the animation.
    economy_->Get(reward.Identifier()).AddCurrency(reward.Amount());
    flights.QueueFlight(reward.Identifier(), reward.Amount(), Rectangle::of(object()));
  }
  // Changes only what is drawn. The stored state is the caller's to set.
  SetState(CompleteState);
  PopIn(*check_, 0.3);
}

}  // namespace ladle::world::inline ui
