#include <type_traits>

#include <gmock/gmock.h>

#include "foundation/missions/mission_base.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/value.hpp"
#include "support/printed_amounts.hpp"

using namespace ladle;
using testing::ElementsAre;
using testing::IsEmpty;

namespace ladle::missions {

struct ServeMission : zeph::MissionBase {
  zeph::GoalType GetGoalType() const override { return zeph::GoalType::Int; }
  void SetupMission() override {}
  int goalValue = 0;
  DESCRIBED(ServeMission);
};
FIELDS_OF(ServeMission, zeph::MissionBase, goalValue)

}  // namespace ladle::missions

namespace {

std::string keysOf(const auto& save) {
  JsonNode json = JsonNode::parse(toJson(save));
  std::string keys;
  for (auto& member : json.items()) (keys += member.name()) += ' ';
  return keys;
}

}  // namespace

TEST(WorldSave, BeginsAsDocumented) {
  PersistentStateData fresh;
  EXPECT_EQ(keysOf(fresh),
            "stateDataVersion stateTimeStamp progressionCounter level starLevel persistentProductLineData "
            "persistentProductData persistentCurrencyData persistentRecipeData recipesAtDeck persistentTutorialData "
            "persistentTablesData persistentCooksData persistentWaitersData persistentOfflineEarningTruckData "
            "persistentBoostData persistentMissionData persistentVIPBoostData persistentUnlockTimeData "
            "persistentBoostedStockData readyToUnlockHashedIdentifiers persistentMissionVersionData "
            "persistentCustomerSatisfactionData worldOpenedBefore lastClaimableLevel worldCompleteRewardClaimed "
            "offlineEarningMultiplier offlineManagerHours persistentTutorialTriggerData persistentInspectorData "
            "customerServedCount score decorationProgressRewardClaimed firstInspectorPopupHappened "
            "persistentShopOfferData flowGraphDictionary persistentDecorationSpotSheenData tipJar boughtBeyondLimits ");
  JsonNode json = JsonNode::parse(toJson(fresh));
  for (auto [key, value] : std::initializer_list<std::pair<const char*, const char*>>{
           {"level", "1"},
           {"starLevel", "0"},
           {"stateTimeStamp", R"({"savedString":"01/01/0001 00:00:00"})"},
           {"readyToUnlockHashedIdentifiers", R"({"array":[]})"},
           {"flowGraphDictionary", R"({"keys":[],"values":[]})"},
           {"persistentMissionData", R"({"missions":[],"completedMissions":{"array":[]},"generatedMissionGroups":[],)"
                                     R"("activeGroup":-1,"totalMissionCount":0})"}})
    EXPECT_EQ(toJson(json[key]), value) << key;
}

TEST(UniverseSave, BeginsAsDocumented) {
  PersistentUniverseStateData fresh;
  EXPECT_EQ(keysOf(fresh),
            "appOpenedBefore followUsRewardClaimed groupFlagGiven persistentAdsData persistentUserReviewData "
            "persistentEventTimerData persistentCurrencyData stateTimeStamp progressionCounter pendingRewards score "
            "totalCustomerServedCount stateDataVersion unlockedWorlds latestWorld persistentShopOfferData "
            "persistentUnlockTimeData dailyRewardsClaimed lastRewardClaimed persistentFreeShopItemsData "
            "flowGraphDictionary persistentDecorationUnlockData persistentDecorationSpotUnlockData "
            "persistentDecorationPrefsData pendingPurchasedItemsData persistentEventWorldData "
            "persistentWeeklyEventData leaderboardData initialVersion shouldTriggerInitialEventDueToGameUpdate "
            "eventWorldTriggerStartedBefore isUserPayer storePurchasesData savedTogether ");
  fresh.persistentEventWorldData.Add().state = EventWorldState::Active;
  EXPECT_EQ(toJson(fresh.persistentEventWorldData[0]),
            R"({"worldIdentifier":"","passIsPurchased":false,"isEventVisited":false,"state":30,"triggerId":"",)"
            R"("thresholds":[],"missionsReached":0,"missionPrizes":[]})");
}

TEST(Saves, ShowEveryChangeToReadersAndAllowNone) {
  PersistentStateData save;
  const IReadonlyPersistentStateData& view = save;
  static_assert(std::is_const_v<std::remove_reference_t<decltype(view.persistentProductData[0])>>);
  static_assert(std::is_const_v<std::remove_reference_t<decltype(*view.persistentProductData.begin())>>);
  static_assert(!std::is_copy_constructible_v<PersistentStateData>);

  save.persistentProductData = {{"bun"}, {"toast"}};
  std::shared_ptr<const PersistentProductData> toast = view.persistentProductData.Find("toast");
  save.persistentProductData.Find("toast")->isUnlocked = true;
  EXPECT_TRUE(toast->isUnlocked);
  EXPECT_EQ(view.persistentProductData.Find("cheese"), nullptr);

  // A repair puts the list together anew; whoever holds a record stays with the one that is saved.
  Records<PersistentProductData> repaired;
  repaired.Add(save.persistentProductData.Share(1));
  save.persistentProductData = std::move(repaired);
  EXPECT_EQ(&view.persistentProductData[0], toast.get());

  PersistentCurrencyData coins{{"SC", 5}};
  coins.SetAmount(7);
  coins.SetIdentifier("HC");
  EXPECT_EQ(coins.currencyValue, CurrencyValue("HC", 7));
}

TEST(Saves, CopyIntoTheRecordsThatAreThere) {
  PersistentUniverseStateData from, to;
  from.persistentCurrencyData = {{{"HC", 50}}, {{"BT", 2}}};
  from.pendingRewards.Add().AddCurrency({"SC", 10});
  from.flowGraphDictionary.Add("visits", PersistentDataStoreObject::FromValue(3));
  from.persistentWeeklyEventData.Add().score = 1;
  from.leaderboardData.name = "Ada";
  to.persistentCurrencyData = {{{"SC", 1}}, {{"SC", 2}}, {{"SC", 3}}};
  auto first = to.persistentCurrencyData.Share(0);

  copyFields(from, to);
  EXPECT_EQ(toJson(to), toJson(from));
  EXPECT_EQ(first->currencyValue, CurrencyValue("HC", 50));
  EXPECT_EQ(to.flowGraphDictionary["visits"].type, "System.Int32");

  // Events are one and the same in all copies, everything else is the copy's own.
  to.persistentWeeklyEventData[0].score = 9;
  to.leaderboardData.name = "Bea";
  first->SetAmount(0);
  EXPECT_EQ(from.persistentWeeklyEventData[0].score, 9);
  EXPECT_EQ(from.leaderboardData.name, "Ada");
  EXPECT_EQ(from.persistentCurrencyData[0].currencyValue, CurrencyValue("HC", 50));
}

TEST(Missions, LiveInTheSaveAndOutliveWhatThisVersionCannotRead) {
  console::setEcho(console::Echo::Off);
  const std::string texts =
      R"(["ServeMission~{\"identifier\":\"a~b\",\"goalValue\":5}","LaterMission~{}","Reward~{\"id\":5}",)"
      R"("ServeMission~{\"identifier\":\"c\",\"goalValue\":\"many\"}","ServeMission~{\"identifier\":\"d\"}"])";
  PersistentMissionData missions, copy;
  EXPECT_THAT(fromJson(missions, R"({"missions":)" + texts + "}"), IsEmpty());
  ASSERT_EQ(missions.Missions().size(), 2u);
  auto& first = dynamic_cast<missions::ServeMission&>(*missions.Missions()[0]);
  EXPECT_EQ(first.Identifier(), "a~b");

  first.goalValue = 6;
  copyFields(missions, copy);
  EXPECT_NE(copy.Missions()[0], missions.Missions()[0]);
  JsonNode saved = JsonNode::parse(toJson(copy));
  std::vector<std::string> written;
  for (auto& text : saved["missions"].items()) written.emplace_back(text.text());
  EXPECT_THAT(written, ElementsAre(R"(ServeMission~{"identifier":"a~b","goalValue":6})",
                                   R"(ServeMission~{"identifier":"d","goalValue":0})", "LaterMission~{}",
                                   R"(Reward~{"id":5})", R"(ServeMission~{"identifier":"c","goalValue":"many"})"));
  console::setEcho(console::Echo::All);
}
