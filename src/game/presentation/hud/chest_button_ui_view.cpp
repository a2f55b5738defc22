/*
 * Offers the chest once the last mission is complete, and withdraws it when the reward is claimed.
 * One subscription serves both stages: it first waits for the last mission, then Offer replaces it
 * with the wait for the claim. Opening the chest takes the reward, renews it by the clock and
 * leaves Pay to run on its own.
 */
#include "game/presentation/hud/chest_button_ui_view.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/panels/scale_loop_tween_anim.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "kernel/class.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

FIELDS(ChestButtonUIView, button_, animator_)
METHODS(ChestButtonUIView, OpenRewardUI)

void ChestButtonUIView::started() {
  // If the missions are complete and the reward is claimed already, neither branch runs and
  // nothing is offered.
  if (!completion_->IsAllMissionsCompleted())
    listening_ = signals_->on<LastMissionComplete>([this](auto&) { Offer(); });
  else if (!completion_->IsWorldCompleteRewardClaimed())
    Offer();
}

void ChestButtonUIView::Offer() {
  // A popup pays the same reward.
  listening_ = signals_->on<WorldCompleteRewardClaimed>([this] { Withdraw(); });
  PopIn(*button_);
  animator_->StartAnimation();
}

void ChestButtonUIView::Withdraw() {
  listening_.end();
  animator_->StopAnimation();
  PopOut(*button_);
}

void ChestButtonUIView::OpenRewardUI() {
  if (!completion_->TakeWorldCompleteReward()) return;
  Reward reward = completion_->CurrentWorldCompleteReward();
  reward.Regenerate(Loop::current().clock());
  Pay(std::move(reward)).forget();
}

// The reward is taken by value, because the coroutine still reads it after OpenRewardUI has
// returned. The flights wait until the reward sequence is over.
Task<> ChestButtonUIView::Pay(Reward reward) {
  const RewardWrapper wrapper{reward, RewardType::MissionReward};
  co_await rewards_->RecognizedRewardSequence(wrapper);
  for (auto& value : reward.currencyReward)
    flights_->QueueFlight(value.Identifier(), value.Amount(), Rectangle::of(object()));
}

}  // namespace ladle::world::inline ui
