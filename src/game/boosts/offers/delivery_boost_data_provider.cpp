/*
 * Sizes a delivery by the number of owned cooks, picks the unlocked recipe with the highest
 * unboosted price, and keeps both until the next choice.
 */
#include "game/boosts/offers/delivery_boost_data_provider.hpp"

#include <algorithm>

#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/boosts/boost_data.hpp"

namespace ladle::world {

void DeliveryBoostDataProvider::SetDeliveryVariables() {
  // Three cooks give 6; two give 4, which is raised to 5.
  deliveryAmount_ = std::max(2 * workers_.GetOwnedCookCount(), MinDeliveryAmount);
  auto unlocked = recipes_.GetAllUnlockedRecipes();
  if (unlocked.empty())
    throw BoostException(
        "DeliveryBoostDataProvider: Couldn't set delivery boost identifier. No recipe that costs more than -1");
  auto isCheaper = [](const RecipeAccessor* one, const RecipeAccessor* other) {
    return one->GetFinalOrderPriceWithoutBoosts().Amount() < other->GetFinalOrderPriceWithoutBoosts().Amount();
  };
  // Of equally dear recipes the first wins. The iterator can be dereferenced only because an empty
  // list has thrown above.
  currentDeliveryId_ = (*std::max_element(unlocked.begin(), unlocked.end(), isCheaper))->Identifier();
}

void DeliveryBoostDataProvider::Fill(IBoostData& data) {
  auto* delivery = dynamic_cast<DeliveryBoostData*>(&data);
  // Other boosts leave before the choice, so a lack of recipes cannot stop them.
  if (!delivery) return;
  SetDeliveryVariables();
  delivery->DeliveryAmount = deliveryAmount_;
  delivery->DeliveryId = currentDeliveryId_;
}

}  // namespace ladle::world
