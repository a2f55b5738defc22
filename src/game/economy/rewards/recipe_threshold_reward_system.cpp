/*
 * Pays a currency reward when an upgrade lifts a recipe's threshold state above the highest one
 * known since Initialize. Each upgrade callback leads to Check, which compares, remembers, pays
 * through the reward system and then fires a signal.
 */
#include "game/economy/rewards/recipe_threshold_reward_system.hpp"

#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

RecipeThresholdRewardSystem::RecipeThresholdRewardSystem(RecipeContextAccessor& recipes, IRewardSystem& rewards,
                                                         const Clock& clock, SignalBus& signals)
    : recipes_(recipes), rewards_(rewards), clock_(clock), signals_(signals) {}

void RecipeThresholdRewardSystem::Initialize() {
  for (auto& identifier : recipes_.GetAllRecipeIdentifiers()) {
    RecipeAccessor& recipe = recipes_.Get(identifier);
    // The present state is the starting point, so thresholds reached in earlier sessions are not
    // paid again.
    activeThresholdStates_[identifier] = recipe.ActiveThresholdState();
    listening_ += recipe.RegisterToUpgrade([this, &recipe](const std::string&) { Check(recipe); });
  }
}

void RecipeThresholdRewardSystem::Check(const RecipeAccessor& recipe) {
  int state = recipe.ActiveThresholdState(), &known = activeThresholdStates_[recipe.Identifier()];
  if (state <= known) return;
  // Remembered before the amount is looked at, so a threshold without a reward counts as passed
  // too.
  known = state;
  const CurrencyValue& amount = recipe.GetCurrentThresholdCurrencyReward();
  if (!(amount.Amount() > 0)) return;
  Reward reward;
  reward.AddCurrency(amount).Regenerate(clock_);
  // Must come before ApplyReward: recognising writes the id by which the reward is found among the
  // pending ones.
  rewards_.RecogniseReward(reward);
  rewards_.ApplyReward(reward);
  signals_.fire(RecipeThresholdRewardEarnedEvent{recipe.Identifier(), amount});
}

}  // namespace ladle::world
