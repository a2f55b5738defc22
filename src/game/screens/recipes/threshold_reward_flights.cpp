/*
 * Listens to every recipe for rewards earned at a threshold and sends the currency flying from
 * that recipe's row. Inject has to come before Follow. The handlers hold this component by
 * pointer, so the subscriptions handed to Follow must not outlive it.
 */
#include "game/screens/recipes/threshold_reward_flights.hpp"

#include <algorithm>

#include "engine/ui/rectangle.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/presentation/flights/flight_mono.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/screens/recipes/menu_list_adapter.hpp"
#include "game/screens/recipes/single_food_ui.hpp"

namespace ladle::world::inline ui {

FIELDS(FlightHolder, currencyIdentifier, flightMono, max)
FIELDS(RecipeThresholdRewardFlightSystem, menuListAdapter_, flightHolders_, defaultStartTransform_)

void RecipeThresholdRewardFlightSystem::Inject(RecipeContextAccessor& recipes, SingleFlightManager& flights) {
  recipes_ = &recipes;
  flights_ = &flights;
}

void RecipeThresholdRewardFlightSystem::Follow(Subscriptions& subscriptions) {
  for (const std::string& identifier : recipes_->GetAllRecipeIdentifiers())
    subscriptions +=
        recipes_->Get(identifier)
            .RegisterToThresholdRewardEarned(
                [this](const std::string& recipe, const CurrencyValue& reward) { OnThresholdReward(recipe, reward); });
}

void RecipeThresholdRewardFlightSystem::OnThresholdReward(const std::string& recipe, const CurrencyValue& reward) {
  // Null when the list has no row for the recipe at the moment; the flight then starts from the
  // default place.
  SingleFoodUI* row = menuListAdapter_->RowOf(recipes_->GetRecipeIndex(recipe));
  Rectangle& start = row ? row->GetThresholdRewardFlightStartTransform() : *defaultStartTransform_;
  auto holder = std::ranges::find(flightHolders_, reward.Identifier(), &FlightHolder::currencyIdentifier);
  if (holder == flightHolders_.end()) return flights_->QueueFlight(reward.Identifier(), reward.Amount(), &start);
  // The pieces are limited but the amount is passed whole: 500 with a max of 12 flies as 12
  // pieces, and 0 as one. The clamp needs a max of at least 1.
  holder->flightMono->FlyToAssigned(std::clamp(reward.Amount().ToInt(), 1, holder->max), reward.Amount(), &start);
}

}  // namespace ladle::world::inline ui
