#include <gmock/gmock.h>

#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/economy/decoration/decorations_data_holder.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/economy/visitors/restaurant_mouse_data_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "support/test_world.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::ElementsAre;

namespace {

struct Visitors : testing::Test, TestWorld {
  Visitors() {
    economy.decorationSpotEconomicData = {{"chairs", 0}};
    universeState.persistentDecorationUnlockData = {"new"};
    state.persistentInspectorData.fine = {"SC", 600};
    SetBalance("SC", 1000);
  }
  /// With one spot, which is dirty until the player chooses its skin.
  void Start() {
    TestWorld::Start();
    SkinCluster chairs{"chairs"};
    chairs.skins.emplace_back().skinID = "new";
    Get<IDecorationsDataHolder>().RegisterClusterData(chairs, nullptr);
    Get<IDecorationsDataHolder>().SetDirtyDecors();
  }
};

TEST_F(Visitors, AFineIsPaidInSteps) {
  Start();
  auto& inspector = Get<InspectorAccessor>();
  EXPECT_TRUE(inspector.CheckSkinClusterUnderInspection({"chairs"}));
  int restarts = 0;
  auto listening = inspector.RegisterToRestart([&] { ++restarts; });
  std::vector<std::string> costs;
  auto telling = container.signals().on<RestaurantInspectorAnalyticsEvent>(
      [&](const RestaurantInspectorAnalyticsEvent& event) { costs.push_back(event.Cost); });

  inspector.Pay();
  EXPECT_TRUE(inspector.CheckIfZeroFineFromAccessorData());
  EXPECT_TRUE(inspector.CheckIfZeroFineFromPersistentData());
  EXPECT_EQ(Balance("SC"), 900) << "the first sixth at once";
  loop.run(0.25);
  EXPECT_EQ(Balance("SC"), 700);
  loop.run(1);
  EXPECT_EQ(Balance("SC"), 400);

  inspector.Fine = {"SC", 1000};
  inspector.Pay();
  loop.run(1);
  EXPECT_EQ(Balance("SC"), 0) << "who has less pays what he has";
  EXPECT_THAT(costs, ElementsAre("600e0-SC", "400e0-SC"));
  EXPECT_EQ(restarts, 2);
}

TEST_F(Visitors, WithoutATokenTheFineStays) {
  Start();
  auto& inspector = Get<InspectorAccessor>();
  inspector.PayWithBT();
  EXPECT_EQ(inspector.Fine.Amount(), 600);
  SetBalance("BT", 1);
  inspector.PayWithBT();
  EXPECT_EQ(inspector.Fine.Amount(), 0);
  EXPECT_EQ(Balance("BT"), 0);
  EXPECT_EQ(Balance("SC"), 1000);
}

TEST_F(Visitors, TheInspectorLooksAtADirtySpotAndWaitsWhileThePlayerDecorates) {
  Start();
  auto& inspector = Get<InspectorAccessor>();
  inspector.InspectStart();
  EXPECT_EQ(inspector.GetTargetedCluster()->clusterID, "chairs");
  EXPECT_FALSE(inspector.CheckIfRestaurantHadBeenCleanedWhenInspectorWasOnItsWay());
  inspector.FreeInspector();
  container.signals().fire(DecorationSwitching{true});
  EXPECT_FALSE(inspector.InspectorCanLeave());
  Get<DecorationAccessor>().SetDecorationPref("chairs", 0);
  container.signals().fire(DecorationSwitching{false});
  EXPECT_TRUE(inspector.InspectorCanLeave());
  EXPECT_TRUE(inspector.CheckIfRestaurantHadBeenCleanedWhenInspectorWasOnItsWay());
  EXPECT_EQ(inspector.GetTargetedCluster(), nullptr);
}

TEST_F(Visitors, EachMouseThatIsCaughtBringsMoreHardCurrency) {
  economy.restaurantMouseEconomicData = {.spawnFrequency = 5,
                                         .scRewardInHours = 1,
                                         .scAdMultiplier = 3,
                                         .hcReward = 5,
                                         .maxHCReward = 7,
                                         .hcAdMultiplier = 2};
  Start();
  auto& mouse = Get<RestaurantMouseDataAccessor>();
  std::vector<std::string> told;
  auto listening = container.signals().on<RatCatchEvent>([&](const RatCatchEvent& event) {
    told.push_back(std::to_string(event.Multiplier) + " " + std::to_string(event.State) + " " + event.RewardAmount);
  });
  mouse.Earn(true, true);
  EXPECT_EQ(Balance("SC"), 1000 + 3 * 20000) << "never less than 20000 at once";
  EXPECT_FALSE(mouse.SCDeclined());
  mouse.RewardDeclined();
  EXPECT_TRUE(mouse.SCDeclined());
  for (int reward : {5, 6, 7, 7}) {
    EXPECT_EQ(mouse.GetEarning(), CurrencyValue("HC", reward));
    mouse.Earn(reward == 6, false);
  }
  EXPECT_THAT(told, ElementsAre("3 5 60e3-SC", "1 2 5e0-HC", "2 3 12e0-HC", "1 2 7e0-HC", "1 2 7e0-HC"));
}

TEST_F(Visitors, TheVIPTableIsBoughtOnce) {
  economy.vipBoost.vipBoostUnlockCost = {"SC", 700};
  Start();
  auto& vip = Get<VIPBoostAccessor>();
  int unlocks = 0;
  auto before = vip.RegisterToUnlock([&] { ++unlocks; });
  SetBalance("SC", 699);
  vip.AttemptUnlock(0);
  EXPECT_FALSE(vip.IsUnlocked());
  SetBalance("SC", 1400);
  vip.AttemptUnlock(0);
  vip.AttemptUnlock(0);
  EXPECT_TRUE(vip.IsUnlocked());
  EXPECT_EQ(Balance("SC"), 700);
  EXPECT_EQ(unlocks, 1);
  auto after = vip.RegisterToUnlock([&] { ++unlocks; });
  EXPECT_EQ(unlocks, 2);
}

}  // namespace
