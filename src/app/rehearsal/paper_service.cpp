/*
 * Runs each party of guests as a coroutine that waits out the time of walking, cooking and eating,
 * while counters stand for the places in line, tables, waiters and cooks in use. A spawn request
 * starts Serve, which picks the dishes, has Cook take their ingredients from stock and lets Pay
 * credit the money after the meal. The coroutines share the counters and the world's accessors, so
 * whatever one of them takes it must give back, or later guests wait for it forever.
 */
#include "app/rehearsal/paper_service.hpp"

#include <algorithm>

#include "game/data/ingredient.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/service/customer_spawn_loop_system.hpp"
#include "game/service_sim/cashier_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/container.hpp"
#include "kernel/random.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::rehearsal {

using namespace world;

PaperService::PaperService(Container& world)
    : signals_(world.signals()),
      random_(world.get<Random>()),
      cashier_(world.get<CashierAccessor>()),
      economy_(world.get<EconomyContextAccessor>()),
      menu_(world.get<MenuDeckAccessor>()),
      products_(world.get<ProductContextAccessor>()),
      recipes_(world.get<RecipeContextAccessor>()),
      tables_(world.get<TablesContextAccessor>()),
      workers_(world.get<WorkersContextAccessor>()),
      guests_(world.get<CustomerSpawnLoopSystem>()) {
  listening_ += signals_.on<ProductCutSignal>(
      [this](const ProductCutSignal& event) { products_.Get(event.ProductId).AddStock(1); });
  listening_ += signals_.on<CustomerSpawnRequestEvent>([this] { Serve().forget(); });
  // The handlers are in place before the spawner starts, so a request raised at once is heard.
  guests_.SetSpawnerState(true);
  signals_.fire(CustomerSpawnerInitializedEvent());
}

PaperService::~PaperService() {
  guests_.SetSpawnerState(false);
}

/// Ends as soon as one of `count` is free, and takes it. Who waits longest gets it.
template <class Count>
static auto free(int& inUse, Count count) {
  // Test and increment are one expression, so no other coroutine can take the same place in
  // between. The count is asked anew each time, so staff or tables bought meanwhile can end a
  // wait.
  return nextFrameWhen([&inUse, count] { return inUse < count() && ++inUse; });
}

Task<> PaperService::Serve() {
  // Only those without a table count as in line. With six waiting, the seventh leaves at once.
  if (inLine_ == placesInLine) co_return;
  ++inLine_;
  co_await free(tablesInUse_, [this] { return tables_.GetUnlockedTableCount(); });
  --inLine_;
  co_await seconds(toTable);

  auto waiters = [this] { return workers_.GetOwnedWaiterCount(); };
  co_await free(busyWaiters_, waiters);
  co_await seconds(takingOrder);
  --busyWaiters_;

  RecipeAccessor *order[dishes] = {&AnyDish(), &AnyDish()}, *served[dishes] = {};
  Task<bool> cooking[dishes] = {Cook(*order[0]), Cook(*order[1])};
  int success = 0;
  // Moves the dishes that worked out to the front: if only the second did, success is 1 and
  // served[0] is order[1].
  for (int i = 0; i < dishes; ++i)
    if (co_await std::move(cooking[i])) served[success++] = order[i];

  if (success) {
    co_await free(busyWaiters_, waiters);
    co_await seconds(delivering);
    --busyWaiters_;
    co_await seconds(tables_.GetEatingTime());
  } else {
    co_await seconds(beingAngry);
  }
  for (int i = 0; i < success; ++i) Pay(*served[i]);
  --tablesInUse_;
  signals_.fire(TableEmptiedEvent{float(success) / dishes});
}

RecipeAccessor& PaperService::AnyDish() {
  auto& menu = menu_.RecipesAtDeck();
  return recipes_.Get(menu[random_.index(menu.size())]);
}

Task<bool> PaperService::Cook(RecipeAccessor& recipe) {
  co_await free(busyCooks_, [this] { return workers_.GetOwnedCookCount(); });
  auto& ingredients = recipe.IngredientProducts();
  bool isPossible = std::all_of(ingredients.begin(), ingredients.end(), [this](const Ingredient& ingredient) {
    return products_.Get(ingredient.productIdentifier).OwnedAmount() >= ingredient.amount;
  });
  // Nothing is awaited between the check and the spending, so no other dish can use up the stock
  // in between. If one ingredient is short, none is spent.
  if (isPossible)
    for (auto& ingredient : ingredients) products_.Get(ingredient.productIdentifier).SpendIngredient(ingredient.amount);
  co_await seconds(isPossible ? recipe.PreparationTime() + betweenDishes : beingAngry);
  --busyCooks_;
  co_return isPossible;
}

void PaperService::Pay(const RecipeAccessor& recipe) {
  CurrencyValue price = recipe.GetFinalOrderPriceWithBoosts(VipPrice::No);
  zeph::BigNum tip = price.Amount() * (cashier_.TipPercentage() / 100.0);
  // With a price of 200, a tip of 5 percent and a cap of 8, the tip of 10 is cut to 8 and 208 is
  // credited.
  economy_.Get(price.Identifier()).AddCurrency(price.Amount() + std::min(tip, cashier_.MaxTipAmount()));
  signals_.fire(CustomerServedEvent{recipe.Identifier(), CustomerType::NORMAL});
}

}  // namespace ladle::rehearsal
