#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/data/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/flights/forward.hpp"
#include "game/screens/recipes/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::world::inline ui {

/// A currency that lands on the menu's own counter, since the head-up display is covered.
struct FlightHolder {
  std::string currencyIdentifier;
  Ref<FlightMono> flightMono;  // with that counter as its assigned target
  int max = 12;                // pieces
  DESCRIBED(FlightHolder);
};

/// Lets what a recipe's threshold has paid fly from its row. It only shows: the economy has paid before.
class RecipeThresholdRewardFlightSystem final : public Component {
 public:
  INJECT(RecipeThresholdRewardFlightSystem, (RecipeContextAccessor & recipes, SingleFlightManager& flights));
  /// For as long as these are kept.
  void Follow(Subscriptions& subscriptions);

 private:
  DESCRIBED(RecipeThresholdRewardFlightSystem);
  void OnThresholdReward(const std::string& recipe, const CurrencyValue& reward);

  Ref<MenuListAdapter> menuListAdapter_;
  std::vector<FlightHolder> flightHolders_;
  Ref<Rectangle> defaultStartTransform_;  // for a row that is out of sight

  RecipeContextAccessor* recipes_ = nullptr;
  Ref<SingleFlightManager> flights_;  // the world's, for all other currencies
};

}  // namespace ladle::world::inline ui
