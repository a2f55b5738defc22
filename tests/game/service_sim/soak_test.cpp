/*
 * Plays a fully bought restaurant for simulated minutes or hours and fails when something stalls
 * or when coins arrive that match no served dish. Soak prepares the save, then repeats stretches
 * of restart, play, emptied stock and refill. Every stretch makes a new Watch, bound to the scene
 * and signals of that start, while one Totals lives across all stretches. Signals fill the Watch
 * with open orders and owed prices, and Run advances the game step by step and checks them against
 * the time that has passed.
 */
#include <deque>
#include <map>
#include <string>
#include <vector>

#include <glm/geometric.hpp>
#include <gtest/gtest.h>

#include "app/host/host.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/service_sim/guests/customer.hpp"
#include "game/service_sim/guests/table.hpp"
#include "game/service_sim/kitchen/order_manager.hpp"
#include "game/service_sim/kitchen/order_mono.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/controllers/stock_controller.hpp"
#include "kernel/signals.hpp"
#include "support/bought_restaurant.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

struct Totals {
  int paid = 0, cancelled = 0;
};

/// Looks at the restaurant from one start of the game to the next, and fails the test for whatever takes too long and
/// for every coin that is not the price of a dish.
class Watch {
 public:
  static constexpr double patience = 120;  // seconds

  // The handlers write into totals and into this object, so totals must outlive the Watch, and the
  // Watch must stay where it was built.
  Watch(RunningGame& game, Totals& totals) : game_(game), scene_(game.driver().world().WorldScene()) {
    SignalBus& signals = game.driver().container().signals();
    listening_ += signals.on<OrderUpdateEvent>([this](const OrderUpdateEvent& event) {
      // The first sighting of an order is kept, so later updates do not renew its patience; only
      // delivery ends the wait.
      orderedAt_.try_emplace(event.Data->ID, now_);
      if (event.Data->Status == BixOrderStatus::Delivered) orderedAt_.erase(event.Data->ID);
    });
    listening_ += signals.on<NotEnoughIngredientEvent>([&totals] { ++totals.cancelled; });
    listening_ += signals.on<CustomerServedEvent>([this](const CustomerServedEvent& event) {
      // The price is taken at the moment of serving, and the coins are expected in the order of
      // serving.
      auto& recipe = game_.Get<RecipeContextAccessor>().Get(event.servedRecipeIdentifier);
      owed_.push_back({recipe.GetFinalOrderPriceWithBoosts(VipPrice::No).Amount().ToFloat(), now_});
    });
    listening_ += signals.on<CurrencyChangedEvent>([this, &totals](const CurrencyChangedEvent& event) {
      if (event.CurrencyIdentifier != "SC" || isShopping_) return;
      // A failed ASSERT leaves just this handler, before front() would read an empty queue; Run
      // then stops because the test has a failure.
      ASSERT_FALSE(owed_.empty()) << "coins for nothing";
      // With 12 and then 20 owed, a payment of 20 fails, because it is held against the 12.
      EXPECT_NEAR((event.CurrentAmount - event.PreviousAmount).ToFloat(), owed_.front().price, 0.01);
      owed_.pop_front();
      ++totals.paid;
    });
  }

  /// With just enough coins: beside a fortune, the price of a dish would be rounded away.
  void Buy(const std::string& what, const CurrencyValue& price) {
    // The flag spans both commands, since the gold handed out and the price paid are coin changes
    // that no dish accounts for.
    isShopping_ = true;
    game_.Do("console add-gold " + std::to_string(price.Amount().ToInt()));
    game_.Do("console purchase-" + what);
    isShopping_ = false;
  }

  // The clock goes on from one call to the next. After a failure the loop ends and later calls
  // return at once, so one stall is not reported again every second.
  void Run(double seconds) {
    for (double end = now_ + seconds; now_ < end && !testing::Test::HasFailure(); ++now_) {
      game_.driver().host().loop().run(1);
      game_.driver().takeSignals();
      LookAtOrders();
      LookAtGuests();
    }
  }

 private:
  void LookAtOrders() {
    for (auto& [id, since] : orderedAt_) EXPECT_LT(now_ - since, patience) << "order " << id << " is stuck";
    if (!owed_.empty()) {
      EXPECT_LT(now_ - owed_.front().since, 10) << "a dish was not paid";
    }
    // A table with an order counts as busy, and a free one is renewed below, so what fails is a
    // table that stays reserved without an order for 120 seconds.
    for (auto& order : game_.Get<OrderManager>().Orders()) lastBusy_[order->Table.get()] = now_;
    int reserved = 0;
    for (Table* table : scene_.getAll<Table>()) {
      double& lastBusy = lastBusy_[table];
      if (!table->IsReserved()) lastBusy = now_;
      reserved += table->IsReserved();
      EXPECT_LT(now_ - lastBusy, patience) << table->object().path() << " is stuck";
    }
    // Compares counts only: with 3 tables reserved, a fourth tray on loan fails.
    EXPECT_LE(game_.Get<OrderMonoPool>().Lent(), reserved) << "a tray belongs to nobody";
  }

  void LookAtGuests() {
    for (Customer* party : scene_.getAll<Customer>()) {
      auto& [place, since] = standing_[party];
      // Being inactive or having moved more than 0.01 since the last look restarts the clock of a
      // party.
      if (!party->object().isActive() || glm::distance(place, party->object().position()) > 0.01f) since = now_;
      place = party->object().position();
      EXPECT_LT(now_ - since, patience) << "a party is stuck at " << place.x << ", " << place.z;
    }
    // Entries are never removed, so this counts the different Customer objects met since this
    // start, not the parties present now.
    EXPECT_LT(standing_.size(), 40u) << "parties do not go home";
  }

  struct Debt {
    float price;
    double since;
  };
  RunningGame& game_;
  Scene& scene_;
  double now_ = 0;
  bool isShopping_ = false;
  std::map<int, double> orderedAt_;
  std::map<const Table*, double> lastBusy_;
  std::map<const Customer*, std::pair<glm::vec3, double>> standing_;
  std::deque<Debt> owed_;
  // Declared last and so destroyed first, while the containers that the handlers use still exist.
  Subscriptions listening_;
};

/// The last table, cook and waiter are bought while all is busy; before each stretch the player is away for an hour.
void Soak(std::uint64_t seed, int stretches, double secondsEach) {
  RunningGame game({.seed = seed, .tutorials = Tutorials::Off});
  PersistentStateData& save = BuyEverything(game.driver().world());
  // Takes back one of each before the first restart, so that the first stretch has them left to
  // buy at the last price of each list.
  save.persistentTablesData.isUnlocked.back() = false;
  --save.persistentCooksData.ownedAmount;
  --save.persistentWaitersData.ownedAmount;
  std::string lastTable = std::to_string(save.persistentTablesData.isUnlocked.size() - 1);

  Totals totals;
  for (int stretch = 0; stretch < stretches; ++stretch) {
    game.Restart(3600);
    Watch watch(game, totals);
    watch.Run(20);
    if (stretch == 0) {
      auto& economy = game.Get<const EconomicData>();
      watch.Buy("cook", economy.cooks.purchasePrices.back());
      watch.Buy("waiter", economy.waiters.purchasePrices.back());
      watch.Buy("table " + lastTable, economy.tables.unlockPrices.back());
    } else if (stretch == 1) {
      for (auto& key : std::vector<std::string>{"static@4", "static@5", lastTable + "@3"})
        game.Do("console unlock " + key);
    }
    watch.Run(secondsEach / 2);
    // Emptied halfway, so that orders in the second half meet missing ingredients; the check on
    // cancelled at the end depends on it.
    for (auto& product : game.driver().world().Data().StateData->persistentProductData)
      game.Get<IStockController>().RemoveStock(product.identifier, product.ownedAmount);
    watch.Run(secondsEach / 2);
    // Refills every product, so that the next stretch can serve again.
    for (auto& product : game.driver().world().Data().StateData->persistentProductData)
      game.Get<IStockController>().AddStock(product.identifier, 10);
  }
  EXPECT_GT(totals.cancelled, 0) << "stock never ran out";
  // More than one paid dish per 20 seconds on average: over 16 for 2 stretches of 160 seconds,
  // over 1800 for 10 of 3600. The first 20 seconds of each stretch are not reckoned in.
  EXPECT_GT(totals.paid, stretches * secondsEach / 20);
  testing::Test::RecordProperty("paid", totals.paid);
  testing::Test::RecordProperty("cancelled", totals.cancelled);
}

struct BoughtRestaurant : testing::TestWithParam<int> {};

// Two stretches are the fewest that reach both the purchases of the first and the unlocks of the
// second.
TEST_P(BoughtRestaurant, NeverSticksAndIsPaidWhatItServes) {
  Soak(GetParam(), 2, 160);
}

// Too long under the sanitizers: see docs/performance.md.
TEST_P(BoughtRestaurant, DISABLED_ForTenHours) {
  Soak(GetParam(), 10, 3600);
}

INSTANTIATE_TEST_SUITE_P(Seeds, BoughtRestaurant, testing::Values(1, 2, 3));

}  // namespace
}  // namespace ladle::world
