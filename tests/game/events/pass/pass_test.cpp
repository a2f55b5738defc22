#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/events/pass/aggregate_currency_rewards_holder.hpp"
#include "game/events/pass/event_pass_purchase_system.hpp"
#include "game/events/pass/pass_segment.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/text.hpp"
#include "services/store/store.hpp"
#include "support/popups.hpp"
#include "support/test_world.hpp"

namespace ladle::world {
namespace {

using enum EventWorldState;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(EventPass, SumsRewardsInTheOrderInWhichTheyFirstCame) {
  AggregateCurrencyRewardsHolder sums;
  for (const CurrencyValue& value : {CurrencyValue{"HC", 10}, {"BT", 5}, {"HC", 20}}) sums.Add(value);
  ASSERT_EQ(sums.Get().size(), 2u);
  EXPECT_EQ(sums.Get()[0].ToString() + ", " + sums.Get()[1].ToString(), "30 HC, 5 BT");
}

TEST(EventPass, TellsTheWayToTheNextThreshold) {
  for (auto [surpassed, missions, done, size, percent] :
       {std::array{0, 3, 3, 5, 60}, {1, 6, 1, 7, 14}, {0, 9, 5, 5, 100}, {2, 12, 0, 0, 100}}) {
    const PassSegment segment = PassSegment::After(surpassed, {5, 12}, missions);
    EXPECT_THAT((std::array{segment.done, segment.size, segment.Percent()}), ElementsAre(done, size, percent));
  }
}

struct EventPassAtLoad : testing::Test, TestWorld {};

TEST_F(EventPassAtLoad, CatchesUpWithTheMissions) {
  identifier.worldIdentifier = "Fair";
  universeData.eventWorldData.push_back({"Fair", 48, "", ""});
  auto& pass = universeData.eventWorldPassData.emplace_back();
  auto& saved = universeState.persistentEventWorldData.Add();
  pass.worldIdentifier = saved.worldIdentifier = "Fair";
  saved.state = Active;
  for (int threshold : {5, 10, 15}) {
    pass.eventWorldThresholdDatas.push_back({threshold, {}, {}});
    saved.thresholds.Add({.threshold = threshold});
  }
  for (int i = 0; i < 12; ++i) state.persistentMissionData.completedMissions.Add(std::to_string(i));
  Start();
  EXPECT_EQ(Get<QuorEventPassContextAccessor>().GetCurrent().CurrentSurpassedThresholdCount(), 2);
}

/// In the Beach Grill with eleven missions behind him, before the page that has opened by itself.
struct BeachPass : testing::Test {
  static inline const std::string page = "EventPassCanvas/Panel/", popup = "EventPassPurchasePopupCanvas/Panel/";

  void SetUp() override {
    game.Do("console trigger-event-world");
    HurryTo(Active);
    EXPECT_FALSE(game.Sees("Right/EventPass"));
    game.Do("console switch-world PRWorld");
    game.Do("run 6");
    HoldBackRewards(game);
    game.Tap("WorldIntro/Panel/Body/Open");
    if (missions > 0) game.Do("console skip-missions " + toText(missions));
    game.Do("run 8");
    gems = game.Balance("HC");
  }
  /// The store approves only when the player is back in his own restaurant.
  void BuyJustTooLate() {
    game.Do(R"(store {"seconds": 55})");
    Buy();
    game.Do("run 30");
    game.Tap(popup + "Close");
    HurryTo(CollectRewards);
    game.Tap("Footer/Collect");
    game.Do("run 10");
  }
  void HurryTo(EventWorldState state) {
    for (int tries = 0; State() != state && tries < 3; ++tries) {
      game.Do("console hurry-event-worlds");
      game.Do("run 4");
    }
    ASSERT_EQ(State(), state);
  }
  void Buy() {
    game.Tap("Footer/GetPass");
    game.Tap(popup + "Body/Buy");
  }
  void BuyElsewhere() {
    game.Get<Store>()
        .buy("beach-pass", toJson(PersistentPendingPurchaseData{"beach-pass", "", "", false, "0"}))
        .forget();
    game.Do("run 3");
    game.Restart();
    game.Do("run 5");
  }
  EventWorldState State() { return game.Get<EventWorldContextAccessor>().Get("PRWorld").State(); }
  QuorEventPassAccessor& Pass() { return game.Get<QuorEventPassContextAccessor>().Get("PRWorld"); }

  int missions = 11;
  RunningGame game;
  zeph::BigNum gems;
};
struct UnplayedBeachPass : BeachPass {
  UnplayedBeachPass() { missions = 0; }
};

TEST_F(BeachPass, IsClaimedAndBoughtByTouchAndPaysOnce) {
  EXPECT_THAT(game.Text(page + "Body/Progress"), HasSubstr("1/5"));
  EXPECT_FALSE(game.Sees("5/Pass/Claim"));
  game.Tap("5/Free/Claim");
  game.Tap("Rows/5/Free");
  game.Tap("Rows/15/Free");
  EXPECT_EQ(game.Balance("HC"), gems + 10);
  EXPECT_FALSE(Pass().IsRewardClaimed(15, EventPassRewardGroup::Free));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());

  game.Do(R"(store {"refuses": true})");
  Buy();
  EXPECT_THAT(game.Text("AtOnce/Items/HC"), HasSubstr("×50"));
  EXPECT_THAT(game.Text("AtOnce/Items/BT"), HasSubstr("×10"));
  EXPECT_THAT(game.Text("Later/Items/HC"), HasSubstr("×620"));
  EXPECT_THAT(game.Text("Later/Title"), HasSubstr("19"));
  EXPECT_THAT(game.Text(popup + "Body/Notice"), HasSubstr("not charged"));
  EXPECT_FALSE(Pass().IsEventPassActive());
  game.Do(R"(store {"refuses": false, "seconds": 3})");
  game.Tap(popup + "Body/Buy");
  game.Tap(popup + "Close");
  game.Do("run 3");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap(popup + "Body/Claim");
  game.Tap("5/Pass/Claim");
  EXPECT_EQ(game.Balance("HC"), gems + 60);

  const zeph::BigNum tickets = game.Balance("BT");
  HurryTo(CollectRewards);
  game.Tap("Footer/Collect");
  game.Do("run 8");
  EXPECT_EQ(game.Get<universe::IWorldManager>().WorldIdentifier(), "USWorld");
  game.Restart();
  game.Do("run 1");
  EXPECT_EQ(State(), Idle);
  EXPECT_TRUE(Pass().IsEventPassActive());
  EXPECT_EQ(game.Balance("HC"), gems + 60);
  EXPECT_EQ(game.Balance("BT"), tickets + 12);
}

TEST_F(BeachPass, AnApprovalThatComesWhenTheEventIsGoneStillPays) {
  BuyJustTooLate();
  EXPECT_EQ(game.Get<universe::IWorldManager>().WorldIdentifier(), "USWorld");
  EXPECT_EQ(game.Balance("HC"), gems + 10);
  game.Do("run 10");
  EXPECT_EQ(game.Balance("HC"), gems + 60);
  EXPECT_THAT(game.Text("ShopPurchasedItems"), HasSubstr("50"));
  EXPECT_THAT(game.Get<Store>().unfinished(), IsEmpty());
  game.Restart();
  game.Do("run 1");
  EXPECT_EQ(game.Balance("HC"), gems + 60);
  EXPECT_TRUE(game.Get<const PersistentUniverseStateData>().pendingPurchasedItemsData.empty());
}

TEST_F(UnplayedBeachPass, PaysItsFirstStepOnceIfItIsApprovedWhenTheEventIsGone) {
  game.Tap("Right/EventPass");
  BuyJustTooLate();
  EXPECT_EQ(State(), Idle);
  for (int tries = 0; !Pass().IsEventPassActive() && tries < 60; ++tries) game.Do("run 0.3");
  game.Restart();  // before he has seen anything
  game.Do("run 5");
  EXPECT_THAT(game.Text("ShopPurchasedItems"), HasSubstr("60"));
  EXPECT_EQ(game.Balance("HC"), gems + 60);
  game.Restart();
  game.Do("run 5");
  EXPECT_FALSE(game.Shows("ShopPurchasedItems"));
  EXPECT_EQ(game.Balance("HC"), gems + 60);
}

TEST_F(UnplayedBeachPass, TheEndsPopupHasWhatItBringsIfItIsApprovedMeanwhile) {
  game.Tap("Right/EventPass");
  game.Do(R"(store {"seconds": 55})");
  Buy();
  game.Do("run 30");
  game.Tap(popup + "Close");
  game.Do("console switch-world USWorld");
  HurryTo(CollectRewards);
  game.Tap("PRWorldEvent");
  game.Do("run 20");
  EXPECT_THAT(game.Text("EventWorldPopup/Panel/Body/Rewards"), HasSubstr("60"));
}

TEST_F(UnplayedBeachPass, BringsItsFirstStepIfItIsApprovedShortlyBeforeTheEnd) {
  game.Tap("Right/EventPass");
  game.Do(R"(store {"seconds": 5})");
  Buy();
  game.Get<IPersistentTimelineEventManipulator>().ReducePersistentEventTime("EVENTWORLD@30@PRWorld@level",
                                                                            std::chrono::minutes(48 * 60 - 14));
  game.Do("run 6");
  EXPECT_EQ(Pass().ClaimableRewards().size(), 2u);
  EXPECT_THAT(game.Text("AtOnce/Items/HC"), HasSubstr("50"));
}

TEST_F(BeachPass, AReceiptOfWhichNobodyToldTheGameBringsItToo) {
  game.Get<Store>().buy("beach-pass", toJson(PersistentPendingPurchaseData{"beach-pass", "", "", false, "0"})).forget();
  game.Do("run 3");
  EXPECT_TRUE(Pass().IsEventPassActive());
  game.Restart();
  game.Do("run 2");
  EXPECT_EQ(Pass().ClaimableRewards().size(), 4u) << "they wait for him while the event runs";
  EXPECT_THAT(game.Get<Store>().unfinished(), IsEmpty());
}

/// On several devices, or before he signed in on a new one.
TEST_F(BeachPass, EachThatIsPaidForBringsSomething) {
  BuyElsewhere();
  EXPECT_EQ(Pass().ClaimableRewards().size(), 4u);
  BuyElsewhere();
  EXPECT_TRUE(Pass().AllThresholdsSurpassed());
  EXPECT_THAT(game.Text("ShopPurchasedItems"), HasSubstr("680"));
  EXPECT_EQ(game.Balance("HC"), gems + 680);
  BuyElsewhere();
  EXPECT_THAT(game.Text("ShopPurchasedItems"), HasSubstr("550"));
  game.Restart();
  game.Do("run 5");
  EXPECT_EQ(game.Balance("HC"), gems + 680 + 550);
  EXPECT_FALSE(game.Shows("ShopPurchasedItems"));
}

/// Its save has the pass already when it gets to know of the purchase.
TEST_F(BeachPass, CountsOnceWhereItComesFromAnotherDevice) {
  Pass().ActivateEventPass();
  BuyElsewhere();
  EXPECT_EQ(Pass().ClaimableRewards().size(), 4u);
}

TEST_F(BeachPass, IsNotSoldWhenTheEventIsOver) {
  auto isOffered = [this] { return game.Sees(popup + "Body/Buy"); };
  game.Tap("Rows/5/Pass");
  EXPECT_TRUE(isOffered());
  HurryTo(CollectRewards);
  EXPECT_FALSE(isOffered());
  for (const char* way : {"Rows/5/Pass", "Banners/Pass"}) {
    if (game.Sees(way)) game.Tap(way);
    EXPECT_FALSE(isOffered()) << way;
  }
  game.Get<EventPassPurchaseSystem>().Buy(Pass());
  game.Do("run 2");
  EXPECT_FALSE(Pass().IsEventPassActive());
}

TEST_F(BeachPass, ThePlayerClaimsWhatIsThere) {
  game.Tap(page + "Close");
  game.Do("play 15");
  EXPECT_FALSE(Pass().HasClaimableReward());
}

/// Where he is when the event ends, with fourteen missions claimed and three at their goals. Those bring a step of the
/// pass, and the stars for a chest.
struct EventEnd {
  const char* name;
  std::vector<std::string> commands;
  bool hasPass;
};
struct AtTheEnd : BeachPass, testing::WithParamInterface<EventEnd> {};

TEST_P(AtTheEnd, WhatIsReachedCountsAsClaimed) {
  game.Tap(page + "Close");
  game.Do("console skip-missions 3");
  for (int slot = 0; slot < 3; ++slot) game.Do("console reach-mission " + toText(slot));
  if (GetParam().hasPass) Pass().ActivateEventPass();
  const zeph::BigNum tokens = game.Balance("DT");
  for (const std::string& command : GetParam().commands) game.Do(command);
  HurryTo(CollectRewards);
  game.Do("run 5");
  if (!game.Sees("EventWorldPopup/Panel/Body/Go")) {
    game.Get<IUICanvasManager>().CloseAllCanvases(true);
    game.Do("run 1");
    game.Tap("PRWorldEvent");
  }
  game.Tap("EventWorldPopup/Panel/Body/Go");
  game.Do("run 10");
  EXPECT_EQ(game.Get<universe::IWorldManager>().WorldIdentifier(), "USWorld");
  game.Restart();
  EXPECT_EQ(game.Balance("DT"), tokens + 10 + 10 + (GetParam().hasPass ? 40 : 0));
  EXPECT_EQ(game.Balance("HC"), gems + 10 + 30 + (GetParam().hasPass ? 50 : 0));
}
INSTANTIATE_TEST_SUITE_P(, AtTheEnd,
                         testing::Values(EventEnd{"Inside", {}, true},
                                         EventEnd{"Home", {"console switch-world USWorld", "run 6"}, false},
                                         EventEnd{"Closed", {"away 200000", "run 5"}, true},
                                         EventEnd{"Asleep", {"run 6", "sleep 200000", "run 8"}, false}),
                         [](const auto& test) { return test.param.name; });

TEST_F(UnplayedBeachPass, ThePrizeOfAGroupDoesNotWaitAnyMoreOnceItIsPaid) {
  const zeph::BigNum tokens = game.Balance("DT");
  game.Do("console skip-missions 6");
  EXPECT_EQ(game.Balance("DT"), tokens + 5);
  EXPECT_THAT(Pass().MissionPrizes(), IsEmpty());
}

TEST_F(BeachPass, TheGrandPrizeThatWaitsIsPaidAtTheEnd) {
  game.Tap(page + "Close");
  game.Do("console skip-missions 18");
  gems = game.Balance("HC");
  game.Do("console reach-mission 0");
  HurryTo(CollectRewards);
  game.Do("run 5");
  EXPECT_THAT(game.Text("EventWorldPopup/Panel/Body/Rewards"), HasSubstr("130"));
  game.Tap("EventWorldPopup/Panel/Body/Go");
  game.Do("run 10");
  game.Restart();
  EXPECT_EQ(game.Balance("HC"), gems + 10 + 20 + 50 + 50);
}

TEST_F(BeachPass, NeitherCoinsNorSkinsAreSoldShortlyBeforeTheEnd) {
  game.Tap(page + "Close");
  game.Do("console add-currency DT 40");
  game.Get<DecorationAccessor>().SetDecorationSpotSheening("tables", true);
  game.Do("run 0.5");
  EXPECT_TRUE(game.Shows("Decoration/Badge/Mark"));
  game.Tap("Footer/Buttons/Shop");
  EXPECT_TRUE(game.Shows("Rows/SC/Packs"));
  game.Get<IPersistentTimelineEventManipulator>().ReducePersistentEventTime("EVENTWORLD@30@PRWorld@level",
                                                                            std::chrono::minutes(48 * 60 - 14));
  game.Do("run 1");
  EXPECT_FALSE(game.Shows("Rows/SC/Packs"));
  EXPECT_THAT(game.Text("Rows/SC"), HasSubstr("about to close"));
  game.Tap("Shop/Panel/Close");

  EXPECT_FALSE(game.Shows("Decoration/Badge/Mark"));
  game.Tap("Corner/Decoration");
  game.Do("run 2");
  EXPECT_FALSE(game.Shows("Tables/Pin/Sign/Pop/Hop/Marker/New"));
  game.Tap("Tables/Pin/Sign/Pop/Hop/Marker");
  EXPECT_EQ(game.Text("Body/1/Buy"), "Closing soon");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  const zeph::BigNum tokens = game.Balance("DT");
  game.Tap("Body/1/Buy");
  EXPECT_EQ(game.Balance("DT"), tokens);
  EXPECT_EQ(toJson(game.Do("play 20")["mishaps"]), "[]");
}

TEST_F(BeachPass, MissionsAfterTheEndDoNotCount) {
  HurryTo(CollectRewards);
  game.Tap("Rows/15/Pass");
  EXPECT_THAT(game.Text("Rows/15/Pass"), HasSubstr("event is over"));
  game.Do("console skip-missions 4");
  EXPECT_EQ(Pass().CurrentSurpassedThresholdCount(), 2);
}

}  // namespace
}  // namespace ladle::world
