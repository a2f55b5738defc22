#include "game/service_sim/kitchen/order_manager.hpp"

#include <algorithm>
#include <string>

#include "foundation/logging/logger.hpp"
#include "game/data/values/ingredient.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/service_sim/kitchen/order_table.hpp"
#include "game/service_sim/orders/order.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

OrderManager::OrderManager(SignalBus& signals, zeph::IZephLogger& logger, RestaurantBoostOfferManager& offers,
                           RecipeContextAccessor& recipes, ProductContextAccessor& products)
    : signals_(signals), logger_(logger), offers_(offers), recipes_(recipes), products_(products) {}

void OrderManager::Initialize() {
  listening_ += signals_.on<StockChangedEvent>([this](const StockChangedEvent& change) {
    if (change.CurrentAmount > change.PreviousAmount && std::ranges::any_of(orders_, &Order::IsPromised)) OfferFood();
  });
  listening_ += offers_.RegisterToDeliveryBoost(*this, {BoostStateEnum::BoostActive});
}

void OrderManager::SetOrderTable(OrderTable& orderTable) {
  orderTable_ = orderTable;
  orderTable.RegisterEmptiedCallback([self = Ref(*this)] {
    if (self) self->OfferFood();
  });
}

void OrderManager::OfferFood() {
  if (newFoodAvailable_) newFoodAvailable_();
}

void OrderManager::AddNewOrder(std::shared_ptr<Order> order) {
  orders_.push_back(order);
  OfferFood();
  order->FireOrderUpdateEvent(signals_);
}

bool OrderManager::EnsureTray(const std::shared_ptr<Order>& order) {
  return order->HasTray || (orderTable_ && orderTable_->TryCreateNewTray(order));
}

/// What a dish that is paid for has already while it waits for the rest is kept for it, or it might never get all at
/// once.
static void Keep(const std::vector<Ingredient>& needed, std::map<std::string, int>& kept) {
  for (auto& ingredient : needed) {
    int& amount = kept[ingredient.productIdentifier];
    amount = std::max(amount, ingredient.amount);
  }
}

std::shared_ptr<Food> OrderManager::GetNextFoodToCook() {
  std::map<std::string, int> kept;
  for (std::size_t i = 0; i < orders_.size(); ++i) {
    auto order = orders_[i];  // a copy: those who hear of its tray may add orders
    if (order->Status > OrderStatus::InProgress || !EnsureTray(order)) continue;
    bool isWaiting = false;
    for (auto& food : order->Foods) {
      if (food->Status() != FoodStatus::InQueue) continue;
      if (CanBeCooked(*food, kept)) return food;
      if (food->IsPromised) Keep(recipes_.Get(food->Identifier).IngredientProducts(), kept);
      isWaiting = true;
    }
    if (!isWaiting) logger_.W("Tried to get new food in an order that doesnt have any foods InQueue!");
  }
  return nullptr;
}

/// A dish that is paid for waits for all its ingredients. Any other is tried even if something is short, since the cook
/// tells what, but not with what is kept.
bool OrderManager::CanBeCooked(const Food& food, const std::map<std::string, int>& kept) const {
  const std::vector<Ingredient>& needed = recipes_.Get(food.Identifier).IngredientProducts();
  auto isLeft = [this](const Ingredient& ingredient, int others) {
    return products_.Get(ingredient.productIdentifier).InStock() - others >= ingredient.amount;
  };
  const bool hasAll = std::ranges::all_of(needed, [&](auto& ingredient) { return isLeft(ingredient, 0); });
  if (food.IsPromised) return hasAll;
  return !hasAll || std::ranges::all_of(needed, [&](auto& ingredient) {
    auto own = kept.find(ingredient.productIdentifier);
    return own == kept.end() || isLeft(ingredient, own->second);
  });
}

void OrderManager::OrderOnDelivery(const std::shared_ptr<Order>& order) {
  order->FireOrderUpdateEvent(signals_);
  std::erase(orders_, order);
}

void OrderManager::StateStarted(BoostStateEnum, const DeliveryBoostData& boostData) {
  auto order = std::make_shared<Order>(Order{.ID = Order::deliveryID, .IsDelivery = true});
  std::string told = "Delivery Amount : " + std::to_string(boostData.DeliveryAmount) + " = ";
  for (int number = 1; number <= boostData.DeliveryAmount; ++number) {
    order->Foods.push_back(std::make_shared<Food>(boostData.DeliveryId));
    order->Foods.back()->IsPromised = true;
    told += "[Food" + std::to_string(number) + " : '" + boostData.DeliveryId + "'] ";
  }
  logger_.I(told);
  if (order->Foods.empty()) return DeliveryFinished();

  if (deliveryFinished_.isDone()) deliveryFinished_ = {};
  orders_.push_back(order);
  order->FireOrderUpdateEvent(signals_);
  EnsureTray(order);
  OfferFood();
}

Task<> OrderManager::ReadyToContinue(int, BoostStateEnum state) {
  if (state == BoostStateEnum::BoostActive) co_await deliveryFinished_;
}

}  // namespace ladle::world
