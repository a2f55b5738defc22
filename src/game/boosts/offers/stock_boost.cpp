/*
 * Decides when a stock boost may go ahead, what product it brings and how much. While the boost
 * waits for its condition, this code looks for a needed product: first the scarcest ingredient of
 * a delivery, otherwise one that has run out. When the wait ends, the choice is written into the
 * boost's record, from which the second system passes it to the stock once the boost is active.
 */
#include "game/boosts/offers/stock_boost.hpp"

#include <algorithm>

#include "game/data/values/ingredient.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/controllers/stock_boost_stock_controller.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

using enum BoostStateEnum;

StockBoostConditionSystem::StockBoostConditionSystem(RestaurantBoostOfferManager& offers,
                                                     const BoostContextAccessor& boosts, RecipeContextAccessor& recipes,
                                                     ProductContextAccessor& products, SignalBus& signals)
    : offers_(offers), boosts_(boosts), recipes_(recipes), products_(products), signals_(signals) {}

void StockBoostConditionSystem::Initialize() {
  registered_ += offers_.RegisterToStockBoost(*this, {BoostWaitingForCondition});
  registered_ += offers_.RegisterToDeliveryBoost(*this, {BoostOffered, BoostDeactivating, BoostOfferRejecting});
}

void StockBoostConditionSystem::Dispose() {
  registered_.clear();
  shortages_.end();
}

void StockBoostConditionSystem::StateStarted(BoostStateEnum state, const DeliveryBoostData& boostData) {
  delivery_ = state == BoostOffered ? boostData.DeliveryId : "";
}

void StockBoostConditionSystem::StateStarted(BoostStateEnum, const StockBoostData&) {
  // The signal tells only of shortages from here on, so products that are empty already are looked
  // up first.
  stockIsEmpty_ = LastEmptyProduct();
  shortages_ = signals_.on<NotEnoughIngredientEvent>([this] { stockIsEmpty_ = true; });
}

Task<> StockBoostConditionSystem::ReadyToContinue(int id, BoostStateEnum) {
  // Only the stock boost is held; for any other id the condition is true at the first look.
  co_await nextFrameWhen([this, id] { return id != int(BoostId::StockBoost) || NeededProduct(); });
}

void StockBoostConditionSystem::StateEnded(BoostStateEnum, const StockBoostData& boostData) {
  // Asked afresh, so the choice follows the stock of this moment.
  const ProductAccessor* product = NeededProduct();
  if (!product)
    throw BoostException(
        "StockBoostConditionSystem: Trying to start stock boost while delivery is inactive and no empty stock.");
  boostData.ProductId = product->Identifier();
  boostData.ProductAmount = GetAmountForProduct(*product);
  stockIsEmpty_ = false;
  delivery_.clear();  // it attracts no second one
  shortages_.end();
}

// A shortage signal alone is not enough: if no product is at zero, or it was refilled meanwhile,
// the result is null and the wait goes on.
const ProductAccessor* StockBoostConditionSystem::NeededProduct() const {
  if (auto* product = ScarcestForDelivery()) return product;
  return stockIsEmpty_ ? LastEmptyProduct() : nullptr;
}

const ProductAccessor* StockBoostConditionSystem::ScarcestForDelivery() const {
  if (delivery_.empty()) return nullptr;
  const ProductAccessor* scarcest = nullptr;
  int fewestDishes = 0;
  for (const Ingredient& ingredient : recipes_.Get(delivery_).IngredientProducts()) {
    const ProductAccessor& product = products_.Get(ingredient.productIdentifier);
    // With 7 owned and 3 to a dish, 2 dishes can be made. An amount of 0 counts as 1, to avoid
    // dividing by zero.
    int dishes = product.OwnedAmount() / std::max(1, ingredient.amount);
    // On a tie the earlier ingredient stays. The first candidate is taken whatever its count,
    // since fewestDishes means nothing until then.
    if (product.HasBoostedStockProduct() || (scarcest && dishes >= fewestDishes)) continue;
    scarcest = &product;
    fewestDishes = dishes;
  }
  return scarcest;
}

const ProductAccessor* StockBoostConditionSystem::LastEmptyProduct() const {
  const ProductAccessor* last = nullptr;
  products_.ForAllProductAccessors([&](ProductAccessor& product) {
    if (product.IsUnlocked() && product.OwnedAmount() == 0 && !product.HasBoostedStockProduct()) last = &product;
  });
  return last;
}

int StockBoostConditionSystem::GetAmountForProduct(const ProductAccessor& product) const {
  float share = boosts_.StockBoostAmountCoeff() * float(product.GetCurrentMaxStock());
  // With a share of 50 and limits of 10 and 40 the result is 40. The upper limit is applied last
  // and wins; a fraction is cut off.
  return int(std::min<double>(std::max<double>(boosts_.StockBoostMinAmount(), share), boosts_.StockBoostMaxAmount()));
}

// The record may also come from a resumed debt, which enters this state with its product and
// amount already set.
void StockBoostStockSystem::StateStarted(BoostStateEnum, const StockBoostData& boostData) {
  stock_.BoostStarted(boostData.ProductId, boostData.ProductAmount);
}

}  // namespace ladle::world
