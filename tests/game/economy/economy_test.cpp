/*
 * Checks what a running game world does with money, experience, rewards and upgrades, from
 * balances down to saves and outgoing events. A test fills the configuration and saved state of
 * its TestWorld, calls Start(), then fetches a controller through Get and acts on it. Results are
 * read back from the same world: balances, saved state, the names collected in signals, the texts
 * in logged and the save counters. Saves are counted after loop.frame(), so a test that looks at
 * them must run a frame first. Two tests at plain TEST level need no world, since they look at a
 * formula and a key.
 */
#include <limits>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/economy/service/customer_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/markers.hpp"
#include "game/world_core/formula_generator.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/controllers/reward_controller.hpp"
#include "game/world_core/interfaces/controllers/upgrade_controller.hpp"
#include "game/world_core/interfaces/price_override_manager.hpp"
#include "game/world_core/level_accessor.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Economy : testing::Test, TestWorld {};

TEST_F(Economy, SpendsWhatThereIsAndNotMore) {
  Start();
  auto& currencies = Get<ICurrencyController>();
  std::vector<std::string> shown;
  auto watching = Get<EconomyContextAccessor>().Get("SC").RegisterToDataChange([&](const CurrencyChangedEvent& event) {
    shown.push_back(event.PreviousAmount.ToString() + " " + event.CurrentAmount.ToString());
  });

  // Earning alone leads to no save after a frame, while the spending below does, and that save
  // goes to the server.
  currencies.ChangeCurrency({"SC", 250});
  loop.frame();
  EXPECT_EQ(saver.saves, 0) << "what is earned waits for the save loop";
  currencies.ChangeCurrency({"SC", -250});
  loop.frame();
  EXPECT_EQ(saver.toServer, 1);
  // Two changes give three entries: the first, with the same amount on both sides, tells the
  // watcher the balance as it stood before anything changed.
  EXPECT_THAT(shown, ElementsAre("0e0 0e0", "0e0 250e0", "250e0 0e0"));

  signals.clear();
  // The balance is zero here, so taking 1 must fail. A change of 0 and an unknown currency must
  // leave no trace in signals or saves either.
  currencies.ChangeCurrency({"SC", -1});
  currencies.ChangeCurrency({"SC", 0});
  currencies.ChangeCurrency({"Pebbles", 5});
  loop.frame();
  EXPECT_THAT(signals, IsEmpty());
  EXPECT_EQ(saver.saves, 1);
  EXPECT_THAT(logged, Contains(HasSubstr("Attempted to make a purchase that can't be made.")));
  EXPECT_THAT(logged, Contains(HasSubstr("Requested invalid currency: Pebbles")));
}

TEST_F(Economy, CurrenciesOfAllWorldsCountForTheUniverse) {
  Start();
  // HC belongs to the universe, so its changes move the universe's counter by one per changed
  // frame and leave the world's own counter where it was.
  const int before = state.progressionCounter, universeBefore = universeState.progressionCounter;
  auto& currencies = Get<ICurrencyController>();
  currencies.ChangeCurrency({"HC", 10});
  loop.frame();
  EXPECT_EQ(universeState.progressionCounter, universeBefore + 1);
  EXPECT_EQ(saver.saves, 0);
  currencies.ChangeCurrency({"HC", -10});
  loop.frame();
  EXPECT_EQ(universeState.progressionCounter, universeBefore + 2);
  EXPECT_EQ(saver.saves, 1);
  EXPECT_EQ(state.progressionCounter, before);
}

TEST_F(Economy, ExperienceRaisesTheLevelStepByStep) {
  Start();
  auto& level = Get<LevelAccessor>();
  int changes = 0;
  auto listening = container.signals().on<IDataChangeSignal>([&] { ++changes; });
  // 130 experience passes two levels at once and raises one LevelUpEvent for each. Levels 1 and 2
  // take 120 together, so 10 remain towards the 180 that level 3 asks for.
  Get<ICurrencyController>().ChangeCurrency({"XP", 130});
  EXPECT_EQ(changes, 0) << "no reason to save soon";
  EXPECT_THAT(signals, ElementsAre("CurrencyChangedEvent", "LevelUpEvent", "LevelUpEvent"));
  EXPECT_EQ(level.Level(), 3);
  EXPECT_EQ(level.ExperienceInLevel(), 10);
  EXPECT_EQ(level.ExperienceOfLevel(), 180);
  // The event is sent without parameters, yet arrives with the level among them, so it must be
  // added on the way.
  analytics.adapter.TrackCustomAnalyticsEvent("any", {});
  EXPECT_EQ(analytics.parameters.back()["level"].integer(), 3);

  Get<ICurrencyController>().ChangeCurrency({"XP", -130});
  EXPECT_EQ(level.Level(), 3) << "levels never fall";
}

TEST_F(Economy, RewardsArePaidWhateverTheirSign) {
  Start();
  auto& rewards = Get<IRewardController>();
  // The amount is negative on purpose: a reward of -20 must add 20, not take it away.
  Reward reward{7, {CurrencyValue("SC", -20), CurrencyValue("HC", 3)}};
  rewards.ApplyReward(reward);
  EXPECT_EQ(Balance("SC"), 20);
  EXPECT_EQ(Balance("HC"), 3);

  rewards.AddReward(reward);
  // A second reward with the number 7 is kept under another number. That is why the two removals
  // of 7 below take away one reward and leave the other.
  rewards.AddReward(reward);
  ASSERT_EQ(universeState.pendingRewards.size(), 2u);
  EXPECT_NE(universeState.pendingRewards[1].id, 7);
  rewards.RemoveReward(7);
  rewards.RemoveReward(7);
  EXPECT_EQ(universeState.pendingRewards.size(), 1u);
}

TEST_F(Economy, TheCloudHearsOfServedGuests) {
  universeState.totalCustomerServedCount = {"", 12};
  Start();
  EXPECT_EQ(document.fields["Score"], "12");
  // The total is set to 15 by hand before the call, and Score then shows 15, not 18: what is sent
  // is the stored total.
  universeState.totalCustomerServedCount = {"", 15};
  state.level = 9;
  auto& customers = Get<CustomerAccessor>();
  customers.IncreaseServedCustomerCount(3);
  EXPECT_EQ(document.fields["Score"], "15");
  EXPECT_EQ(customers.CurrentSpawnPerMin(), 16) << "the last one goes for all later levels";
}

TEST(Prices, GrowByAPowerOfTheLevel) {
  // The price is the base times the factor to the power of the level: 50 * 1.15 * 1.15 = 66.125 at
  // level 2, and the plain 50 at level 0.
  for (auto [level, price] : {std::pair(0, 50.0), {1, 57.5}, {2, 66.125}, {3, 76.04}, {10, 202.28}, {24, 1431.26}})
    EXPECT_NEAR(FormulaGenerator::CalculateGenericUpdateCost({"50", 1.15f, "SC"}, float(level)).ToFloat(), price, 0.01);
}

// A world with one product of five levels and one recipe of ten, both starting at level 1 with the
// same price function. The constructor calls Start() itself, after the configuration is filled, so
// the tests must not call it again.
struct Upgrades : Economy {
  Upgrades() {
    ProductEconomicData bun;
    bun.identifier = "bun";
    bun.levelStateCount = 5;
    bun.upgradeFunction = {"50", 1.15f, "SC"};
    economy.products = {bun};
    economy.productLines = {{"bakery", {"bun"}, {}, {}, 1}};
    RecipeEconomicData burger;
    burger.identifier = "burger";
    burger.levelStateCount = 10;
    burger.upgradeFunction = {"50", 1.15f, "SC"};
    economy.recipes = {burger};
    state.persistentProductData.Add().identifier = "bun";
    state.persistentRecipeData.Add().identifier = "burger";
    Start();
  }
  int& BunLevel() { return state.persistentProductData[0].currentLevelState; }
  int& BurgerLevel() { return state.persistentRecipeData[0].currentLevelState; }
  // A boost is a share of the price: 0 leaves the full price and 0.5 halves it.
  const CurrencyValue noBoost{"SC", 0};
};

TEST_F(Upgrades, SeveralLevelsOfARecipeComeTogetherOrNotAtAll) {
  auto& upgrades = Get<IUpgradeController>();
  // Three steps from level 1 cost 57.50 + 66.125 + 76.04, about 199.67. With 199.6 nothing is
  // bought, not even the first two steps, and 199.7 is just enough.
  SetBalance("SC", 199.6);
  upgrades.UpgradeRecipe("burger", noBoost, 3);
  EXPECT_EQ(BurgerLevel(), 1);
  EXPECT_THAT(signals, IsEmpty());

  SetBalance("SC", 199.7);
  upgrades.UpgradeRecipe("burger", noBoost, 3);
  EXPECT_EQ(BurgerLevel(), 4);
  EXPECT_THAT(signals, ElementsAre("RecipeUpgradeEvent", "CurrencyChangedEvent"));
  loop.frame();
  EXPECT_EQ(saver.saves, 1);

  SetBalance("SC", 1e6);
  BurgerLevel() = 9;
  // From level 9 one step is left, so a request for two is refused whole and not cut down to one.
  // The largest int is there because adding it to 9 would overflow.
  for (int levels : {2, std::numeric_limits<int>::max()}) upgrades.UpgradeRecipe("burger", noBoost, levels);
  EXPECT_EQ(BurgerLevel(), 9) << "not beyond the highest level";
  upgrades.UpgradeRecipeWithHC("burger", 1, {"SC", 5}, {"HC", 0});
  EXPECT_EQ(BurgerLevel(), 10);
}

TEST_F(Upgrades, AProductCostsWhatBoostsAndTutorialsSay) {
  auto& upgrades = Get<IUpgradeController>();
  SetBalance("SC", 40);
  upgrades.UpgradeProduct("bun", noBoost);
  EXPECT_EQ(BunLevel(), 1) << "57.50 are too much";
  // Half of 57.50 is 28.75, which leaves 11.25 of the 40.
  upgrades.UpgradeProduct("bun", {"SC", 0.5});
  EXPECT_EQ(BunLevel(), 2);
  EXPECT_NEAR(Balance("SC").ToFloat(), 11.25, 1e-4);

  auto& overrides = Get<IPriceOverrideManager>();
  // The level in the key is the one the bun has before the upgrade, here 2. The price of 1 is
  // taken without the boost, so 11.25 becomes 10.25.
  PriceOverrideKey step{SpendType::Upgrade, SpendableType::Product, "bun", 2};
  overrides.AddOverridenPrice({step, {"SC", 1}});
  EXPECT_THROW(overrides.AddOverridenPrice({step, {"SC", 2}}), std::invalid_argument);
  upgrades.UpgradeProduct("bun", {"SC", 0.5});
  EXPECT_NEAR(Balance("SC").ToFloat(), 10.25, 1e-4) << "a tutorial's price is the whole price";
  // At level 3 the usual price of about 76 is back and 10.25 cannot pay it.
  upgrades.UpgradeProduct("bun", noBoost);
  EXPECT_EQ(BunLevel(), 3) << "it was for one level only";
}

TEST_F(Upgrades, AttributionHearsOfTheNineteenth) {
  auto& upgrades = Get<IUpgradeController>();
  SetBalance("SC", 1e6);
  for (int i = 0; i < 19; ++i) {
    EXPECT_THAT(attribution.sent, IsEmpty());
    // The level goes back to 1 each time because the bun ends at level 5, and nineteen upgrades in
    // a row would not fit.
    BunLevel() = 1;
    upgrades.UpgradeProduct("bun", noBoost);
  }
  EXPECT_THAT(attribution.sent, ElementsAre("upgrades19"));
}

TEST(PriceOverrides, PurchasesHaveNoLevel) {
  PriceOverrideKey purchase{SpendType::Purchase, SpendableType::Product, "bun", -1}, other = purchase;
  // For a purchase the level is left out of the comparison, while the kind of thing bought still
  // counts.
  other.Level = 7;
  EXPECT_EQ(purchase, other);
  other.SpendableType = SpendableType::Recipe;
  EXPECT_FALSE(purchase == other);
}

}  // namespace
