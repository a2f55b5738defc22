#include <gmock/gmock.h>

#include "game/boosts/offers/state_delayers.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/world_core/interfaces/timeline.hpp"
#include "support/test_world.hpp"

namespace ladle::world {
namespace {

using namespace testing;
using enum BoostStateEnum;
using enum BoostId;

/// Offers stand for 10 seconds, and boosts last 30. It writes down "Cutter4@8" when state 4 starts in second 8.
struct Generation : Test, TestWorld {
  void Begin(std::vector<std::string> batch, float timeout = 10) {
    for (int id = 0; id < BoostCount; ++id) {
      auto& boost = economy.boosts.emplace_back();
      boost.identifier = enumName(BoostId(id));
      boost.boostDuration = 30;
      boost.timeoutTime = timeout;
    }
    economy.boostBatches.push_back({"B1", 3, std::move(batch)});
    economy.boostBatchLoops.push_back({"L1", 5, 20, {"B1"}});
    economy.boostsConfig.boostedCutterCuttingSpeedCoeff = economy.boostsConfig.jukeboxBoostedCustomerSpawnCoeff = 2;
    Start();
    for (int id = 0; id < BoostCount; ++id) {
      auto note = [this, id, zero = loop.clock().time()](BoostStateEnum state, auto&) {
        std::string name(enumName(BoostId(id)));
        heard.push_back(name.substr(0, name.size() - 5) + std::to_string(int(state)) + "@" +
                        std::to_string(int(loop.clock().time() - zero + 0.1)));
      };
      listening += ListenToBoost(Get<IBoostRegistrator>(), BoostId(id),
                                 {BoostOffered, BoostDeactivating, BoostOfferRejecting}, {note});
    }
    Get<BoostContextAccessor>().AttemptEnableBoostGenerationSystem();
  }
  OfferOfferedStateDelayerSystem& Player() { return Get<OfferOfferedStateDelayerSystem>(); }

  std::vector<std::string> heard;
  Subscriptions listening;
};

TEST_F(Generation, ABatchWaitsForItsOffersAndSkipsWhatIsBusyOrOfNoUse) {
  Begin({"CookBoost", "JukeboxBoost", "CookBoost", "VIPBoost"});
  loop.run(45);
  EXPECT_THAT(heard, ElementsAre("Cook4@8", "Jukebox4@11", "Cook8@18", "Jukebox8@21", "Cook4@44"));
}

TEST_F(Generation, KnivesAreOfferedOnlyWhileSomethingOnTheMenuRunsShort) {
  auto& toast = economy.recipes.emplace_back();
  toast.identifier = "toast";
  toast.ingredientProducts = {{"bun", 1}};
  state.persistentRecipeData.Add({"toast", true, 1});
  state.recipesAtDeck = {"toast"};
  economy.productLines.emplace_back().identifier = "PL1";
  for (std::string name : {"bun", "egg"}) {  // nobody asks for eggs
    auto& product = economy.products.emplace_back();
    product.identifier = name;
    product.thresholds = {1};
    product.stockByThreshold = {30};
    product.productionPerThreshold = {1};
    economy.productLines[0].producedProducts.push_back(name);
    state.persistentProductData.Add({name, true, 1, name == "bun" ? 30 : 0});
  }
  Begin({"CutterBoost"});
  loop.run(20);
  EXPECT_THAT(heard, IsEmpty());
  state.persistentProductData[0].ownedAmount = 9;
  loop.run(20);
  EXPECT_THAT(heard, ElementsAre("Cutter4@31"));
}

TEST_F(Generation, AnOffersTimeStandsStillBehindThePopupButNotABoosts) {
  Begin({"CookBoost", "JukeboxBoost"});
  loop.run(12);
  Player().AcceptBoost(CookBoost);
  Get<ITimeline>().StopTimeline(TimerStopPurpose::BoostPopupOpen);
  loop.run(40);
  Get<ITimeline>().ResumeTimeline(TimerStopPurpose::BoostPopupOpen);
  loop.run(10);
  EXPECT_THAT(heard, ElementsAre("Cook4@8", "Jukebox4@11", "Cook7@42", "Jukebox8@61"));
}

TEST_F(Generation, TheLastAnswerCountsAndAnOldTimeOutEndsNoLaterOffer) {
  Begin({"CookBoost"}, 40);
  loop.run(9);
  Player().AcceptBoost(CookBoost);
  Player().RejectClicked(CookBoost);
  loop.run(65);
  EXPECT_THAT(heard, ElementsAre("Cook4@8", "Cook8@9", "Cook4@32", "Cook8@72"));
}

TEST_F(Generation, AnOfferWithoutATimeOutWaits) {
  Begin({"CookBoost"}, -1);
  loop.run(200);
  EXPECT_THAT(heard, ElementsAre("Cook4@8"));
}

TEST_F(Generation, AWrongNameStartsNoLoop) {
  Begin({"CookBoost", "RevenueBoost"});
  loop.run(20);
  EXPECT_THAT(heard, IsEmpty());
  EXPECT_THAT(logged, Contains(HasSubstr("Wrong boost string \"RevenueBoost\"")));
}

}  // namespace
}  // namespace ladle::world
