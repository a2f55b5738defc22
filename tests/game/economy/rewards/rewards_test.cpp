/*
 * Checks what a player gets without buying it: income while away, a manager's extra hours,
 * experience, threshold rewards, rewards left from earlier sessions and daily rewards. Much of
 * this is settled inside Start(), which compares the saved time stamp with the clock and goes
 * through pending rewards. The tests therefore prepare the saved state first, start the world, and
 * then look at balances and at what is still pending. The truck tests build a fresh world for each
 * case, because an absence is settled once per start.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/rewards/daily_reward_accessor.hpp"
#include "game/economy/rewards/daily_reward_controller.hpp"
#include "game/economy/rewards/restaurant_manager_system.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using namespace ladle::world;
using std::chrono::hours;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Sells for 100 an hour, at most for two hours while nobody is there.
struct Truck : TestWorld {
  // The sum behind the 100: four dishes a minute at a price of 10 make 2400 an hour, and
  // incomeCoeff brings that down to 100. The price factor of 1 keeps the 10 the same at every
  // level.
  Truck() {
    RecipeEconomicData burger;
    burger.identifier = "burger";
    burger.orderPriceFunction = {"10", 1, "SC"};
    economy.recipes = {burger};
    state.persistentRecipeData.Add({"burger", true});
    state.recipesAtDeck = {"burger"};
    state.persistentCooksData.ownedAmount = state.persistentWaitersData.ownedAmount = 1;
    state.persistentTablesData.isUnlocked = {true};
    economy.trucks.incomeCoeff = 100 / (4 * 10 * 60.f);  // four dishes a minute
    economy.trucks.truckMaxWorkTimeHourPerLevel = {2, 4, 6};
    economy.trucks.rewardedAdMultiplier = 3;
  }
  Utc Now() { return loop.clock().utc(); }
  // A negative number puts the stamp into the future, which is how a clock that was set back looks
  // to the game.
  void Leave(double hoursAgo) { state.stateTimeStamp = Now() - std::chrono::seconds(long(hoursAgo * 3600)); }
  // Measures from the saved time stamp, so Leave must be called before it.
  void AddTimer(std::string name, double hoursAfterLeaving) {
    Utc end = state.stateTimeStamp.DateTime() + std::chrono::seconds(long(hoursAfterLeaving * 3600));
    universeState.persistentUnlockTimeData.push_back({name, name, "", end, state.stateTimeStamp});
  }
};

TEST(OfflineEarnings, ArePaidForTheTimeThatCounts) {
  struct Case {
    const char* what;
    double away, doubledFor, managedFor, paid;
  };
  // Two hours at 100 make 200, however long the absence beyond that. Double revenue for 1.5 of
  // those hours adds 150 and gives 350. With a manager for ten hours the truck is paid for eight,
  // 800, but one who leaves after an hour, before the two are over, changes nothing.
  for (auto [what, away, doubledFor, managedFor, paid] : std::initializer_list<Case>{
           {"the truck has enough after two hours", 5, 0, 0, 200},
           {"guests paid double for some of them", 5, 1.5, 0, 350},
           {"a manager lets it go on", 12, 0, 10, 800},
           {"he left before the truck had enough", 12, 0, 1, 200},
           {"a short walk", 0.5, 0, 0, 50},
           {"never here before", 0, 0, 0, 0},
       }) {
    SCOPED_TRACE(what);
    Truck truck;
    // With zero the stamp is left unset, which stands for a player who was never here and is owed
    // nothing.
    if (away) truck.Leave(away);
    if (doubledFor) truck.AddTimer("REVENUE", doubledFor);
    if (managedFor) truck.AddTimer("USWorld_QuorManager", managedFor);
    truck.state.persistentOfflineEarningTruckData.managerExtraHours = 8;
    truck.Start();
    // The income is already in the balance after Start(), and nothing is left waiting to be
    // collected.
    EXPECT_NEAR(truck.Balance("SC").ToFloat(), paid, 0.01);
    EXPECT_EQ(truck.state.persistentOfflineEarningTruckData.accumulatedIncome.Amount(), 0);

    auto& earnings = truck.Get<OfflineEarningAccessor>();
    EXPECT_EQ(earnings.RewardedVideoMultiplier(), 3);
    // The video pays three times the income on top of what was paid: 200 becomes 200 + 600 = 800.
    earnings.CollectIncome(true);
    EXPECT_NEAR(truck.Balance("SC").ToFloat(), 4 * paid, 0.01) << "an advertisement brings three times as much again";
  }
}

TEST(OfflineEarnings, AreOwedByWhoSetsHisClockBack) {
  CurrencyValue owed;
  // A clock set back by an hour costs an hour's income, 100. One set back by 100000 hours costs
  // 200, the same limit of two hours that holds for earnings. The balance stays at zero and the
  // debt is stored in accumulatedIncome.
  for (auto [hours, debt] : {std::pair(100'000, -200), {1, -100}}) {  // never more than one absence brings
    Truck truck;
    truck.Leave(-hours);
    truck.Start();
    EXPECT_EQ(truck.Balance("SC"), 0);
    owed = truck.state.persistentOfflineEarningTruckData.accumulatedIncome;
    EXPECT_NEAR(owed.Amount().ToFloat(), debt, 0.01);
  }
  Truck truck;
  // The debt of 100 from the last case goes into a new world. An absence of 1.5 hours earns 150,
  // so 50 are paid, and the video multiplies those 50, not the 150.
  truck.state.persistentOfflineEarningTruckData.accumulatedIncome = owed;
  truck.Leave(1.5);
  truck.Start();
  EXPECT_NEAR(truck.Balance("SC").ToFloat(), 50, 0.01);
  truck.Get<OfflineEarningAccessor>().CollectIncome(true);
  EXPECT_NEAR(truck.Balance("SC").ToFloat(), 4 * 50, 0.01) << "only what he got is multiplied";
}

TEST(Manager, StaysForAsLongAsHeIsPaid) {
  Truck truck;
  truck.Start();
  auto& manager = truck.Get<RestaurantManagerSystem>();
  auto& accessor = truck.Get<OfflineEarningAccessor>();
  EXPECT_FALSE(accessor.IsActive());
  manager.IncreaseManagerDuration(2, 8);
  // The second hiring extends the first to three hours in all. It is no new activation, so the
  // event is counted once, and the 8 offline hours are not added up.
  manager.IncreaseManagerDuration(1, 8);
  EXPECT_EQ(std::count(truck.signals.begin(), truck.signals.end(), "ManagerActivatedEvent"), 1);
  EXPECT_TRUE(accessor.IsActive());
  EXPECT_EQ(accessor.OfflineManagerHours(), 8);
  EXPECT_EQ(TimeStamp(accessor.GetInvocationTimeOfOfflineManagerEvent()), TimeStamp(truck.Now() + hours(3)));
  // With the scale at zero the manager must still leave after three hours, so his time may not
  // depend on scaled game time.
  truck.loop.clock().setScale(0);
  truck.loop.run(3 * 3600 + 1);
  EXPECT_FALSE(accessor.IsActive());
}

struct Progress : testing::Test, TestWorld {
  SignalBus& Signals() { return container.signals(); }
};

TEST_F(Progress, GuestsBringExperienceAndExperienceLevels) {
  economy.xpEarnings = {"20", "3", "5"};
  // 130 experience and 11 stars are saved while the levels are not, so Start() has to raise both
  // levels itself.
  SetBalance("XP", 130);
  SetBalance("STAR", 11);
  Start();
  EXPECT_EQ(state.level, 3) << "it catches up";
  EXPECT_EQ(state.starLevel, 2);
  for (auto type : {CustomerType::NORMAL, CustomerType::GOURMET, CustomerType::VIP})
    Signals().fire(CustomerServedEvent{"burger", type});
  Signals().fire(DeliveryFoodServedEvent());
  // In the order of the signals: 20 for NORMAL, 20 for GOURMET, 5 for VIP and 3 for the delivery.
  EXPECT_EQ(Balance("XP"), 130 + 20 + 20 + 5 + 3);
  // Level 4 begins at 300 experience, so a guest worth 20 carries 290 over it.
  SetBalance("XP", 290);
  Signals().fire(CustomerServedEvent{"burger", CustomerType::NORMAL});
  EXPECT_EQ(state.level, 4);
}

TEST_F(Progress, ARecipeThatReachesAThresholdPaysOnce) {
  RecipeEconomicData burger;
  burger.identifier = "burger";
  burger.thresholds = {1, 10, 20, 30};
  burger.currencyRewardByThreshold = {{"HC", 1}, {"HC", 0}, {"HC", 5}, {"HC", 7}};
  economy.recipes = {burger};
  state.persistentRecipeData.Add({"burger", true, 9});
  Start();
  auto upgrade = [this](int level) {
    // The new level is written to the state before the event is fired, and the old one goes into
    // the event, so that a listener sees the state an upgrade leaves behind.
    int before = std::exchange(state.persistentRecipeData[0].currentLevelState, level);
    Signals().fireAbstract(RecipeUpgradeEvent{"burger", before, level, level - before});
  };
  // Level 10 is a threshold whose reward is 0 HC, so the balance stays empty.
  upgrade(10);
  EXPECT_EQ(Balance("HC"), 0);
  signals.clear();
  // From 10 to 31 the recipe passes 20 and 30. It is paid 7 for the later one, not 5 + 7. Level 32
  // reaches no further threshold and pays nothing.
  upgrade(31);
  EXPECT_EQ(Balance("HC"), 7) << "only for the last one";
  EXPECT_THAT(signals, ElementsAre("RecipeUpgradeEvent", "CurrencyChangedEvent", "RewardAppliedEvent",
                                   "RewardConsumedEvent", "RecipeThresholdRewardEarnedEvent"));
  upgrade(32);
  EXPECT_EQ(Balance("HC"), 7);
  EXPECT_THAT(universeState.pendingRewards, IsEmpty());
}

TEST_F(Progress, RewardsOfAnEarlierSessionAreNotLost) {
  universeState.pendingRewards.Add({{7, {CurrencyValue("HC", 5)}}});
  Start();
  EXPECT_EQ(Balance("HC"), 5);
  EXPECT_TRUE(universeState.pendingRewards.empty());
}

TEST_F(Progress, OfAnEventThatIsOverOnlyWhatAllWorldsShareIsStillPaid) {
  // One event is still running and the other is over. From the finished one the 5 HC are paid and
  // the 100 SC are dropped. The reward of the running one stays pending for its own world.
  for (auto [world, event] : {std::pair("PRWorld", EventWorldState::Active), {"OldWorld", EventWorldState::Idle}}) {
    auto& saved = universeState.persistentEventWorldData.Add();
    saved.worldIdentifier = world;
    saved.state = event;
    universeState.pendingRewards.Add({{int(event), {CurrencyValue("SC", 100), CurrencyValue("HC", 5)}}, world, 2});
  }
  Start();
  EXPECT_EQ(Balance("HC"), 5);
  EXPECT_EQ(Balance("SC"), 0);
  ASSERT_EQ(universeState.pendingRewards.size(), 1u);
  EXPECT_EQ(universeState.pendingRewards[0].worldIdentifier, "PRWorld");
}

TEST_F(Progress, DailyRewardsComeInWeeks) {
  for (int i = 0; i < 14; ++i) universeData.dailyLoginData.dailyRewards.push_back({toText(i), "", "", "", {}});
  universeData.dailyLoginData.claimTime = "01/01/2023 09:00:00";
  Start();
  auto& rewards = Get<IDailyRewardController>();
  // A week begins at the last multiple of seven: 9 claimed rewards lie in the week that starts
  // with "7". After 14 the list is used up and begins again at "0".
  for (auto [claimed, first] : {std::pair(0, "0"), {6, "0"}, {9, "7"}, {14, "0"}}) {
    universeState.dailyRewardsClaimed = claimed;
    auto week = rewards.GetSevenDailyRewards();
    EXPECT_EQ(week.size(), 7u);
    EXPECT_EQ(week.front().type, first) << claimed;
  }

  Local day(hours(24 * 20000));
  // The claim time is nine o'clock. A minute before, the next claim is the same day at hour 9; at
  // nine exactly it is already hour 33, which is nine on the next day.
  for (auto [now, next] : {std::pair(8 * 60 + 59, 9), {9 * 60, 33}, {15 * 60 + 30, 33}})
    EXPECT_EQ(DailyRewardController::NextClaimTimeAfter(day + std::chrono::minutes(now), rewards.GetClaimTime()),
              day + hours(next));
}

TEST(OfflineEarnings, ADebtIsNeitherPaidOutNorForgiven) {
  Truck truck;
  truck.Leave(-1);
  truck.Start();
  // Neither way of collecting may touch a negative amount: it is not paid, not multiplied and not
  // set to zero.
  for (bool adIsWatched : {false, true}) truck.Get<OfflineEarningAccessor>().CollectIncome(adIsWatched);
  EXPECT_EQ(truck.Balance("SC"), 0);
  EXPECT_NEAR(truck.state.persistentOfflineEarningTruckData.accumulatedIncome.Amount().ToFloat(), -100, 0.01);
}

TEST(Manager, CanBeHiredAgainAtAnyMoment) {
  // Moments just before and just after the hour ends, where the old timer may be running, about to
  // end or already over.
  for (double passed : {3598.5, 3599.5, 3601.0, 3700.0}) {
    SCOPED_TRACE(passed);
    Truck truck;
    truck.Start();
    auto& manager = truck.Get<RestaurantManagerSystem>();
    manager.IncreaseManagerDuration(1, 8);
    truck.loop.run(passed < 3600 ? passed : 1);
    // For the late cases the clock jumps past the end in one step, and a single frame follows
    // before the manager is hired again.
    if (passed > 3600) static_cast<VirtualClock&>(truck.loop.clock()).sleep(std::chrono::seconds(long(passed)));
    truck.loop.frame();
    manager.IncreaseManagerDuration(1, 8);
    truck.loop.run(10);
    auto& accessor = truck.Get<OfflineEarningAccessor>();
    // A new hour less the ten seconds is 3590. When hired 1.5 seconds early the rest is added,
    // 3591.5, which the tolerance of 4 allows for. One timer must exist in every case.
    EXPECT_NEAR(double(accessor.GetRemainingManagerHour() / std::chrono::seconds(1)), 3590, 4);
    EXPECT_EQ(truck.universeState.persistentUnlockTimeData.size(), 1u);
  }
}

TEST_F(Progress, TwoRewardsOfOneNumberAreEachPaidOnce) {
  Start();
  auto& rewards = Get<IRewardSystem>();
  Reward first{7, {CurrencyValue("HC", 5)}}, second{7, {CurrencyValue("HC", 100)}};
  rewards.RecogniseReward(first);
  rewards.RecogniseReward(second);
  // Both rewards came in with the number 7. Paying the second must remove that one from the
  // pending list and leave the first, with its 5 HC, to be paid later.
  rewards.ApplyReward(second);
  loop.run(0.1);
  ASSERT_EQ(universeState.pendingRewards.size(), 1u);
  EXPECT_EQ(universeState.pendingRewards[0].currencyReward[0].Amount(), 5);
}

}  // namespace
