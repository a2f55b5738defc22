// Other numbers for some of the players, from the cloud into the running game.
#include <gmock/gmock.h>

#include "game/ab_tests/test_data_importer.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/universe/world_manager.hpp"
#include "services/analytics/local_analytics.hpp"
#include "services/config/local_remote_config.hpp"
#include "services/documents/document_store.hpp"
#include "services/online/advertisements.hpp"
#include "services/online/analytics.hpp"
#include "support/finish.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Every test begins with a running game and a test document "menu" whose variantB changes the
// levels of products. The documents alone change nothing in the running game: StartWith picks the
// variant and restarts.
struct ABTests : testing::Test {
  ABTests() {
    game.Do(R"(document ab-testing menu {"world": "USWorld"})");
    Override("a", "Economic.products", "bun;dough;tomato", R"({"levelStateCount": 7};{"levelStateCount": 8})");
  }
  // Identifiers and values can be lists parted by semicolons and are matched by position. With
  // "bun;dough;tomato" and two values, bun gets 7 levels, dough gets 8 and tomato keeps its own.
  // Using an id again writes to the same document.
  void Override(const std::string& id, const char* type, const char* identifier, const char* value) {
    JsonNode fields = JsonNode::object();
    fields.set("type", type);
    fields.set("identifier", identifier);
    fields.set("value", value);
    game.Do("document ab-testing/menu/variantB " + id + " " + toJson(fields));
  }
  // Takes the value all the way from publishing to activation before the restart, since the game
  // takes up its variants while starting.
  void StartWith(const std::string& key, JsonNode variant) {
    auto& config = game.Get<LocalRemoteConfig>();
    config.publish(key, std::move(variant));
    finish(config.fetch({}));
    finish(config.activate());
    game.Restart();
  }
  int Levels(const std::string& product) {
    return Find(game.driver().world().Data().EconomicData->products, product)->levelStateCount;
  }
  /// A parameter of each such event, the latest last.
  std::vector<std::string> Told(const std::string& event, const std::string& parameter) {
    if (auto& analytics = game.Get<zeph::IAnalyticsManager>(); !analytics.IsInitialized()) analytics.Initialize();
    game.Do("run 0.1");
    std::vector<std::string> all;
    for (auto& one : game.Get<LocalAnalytics>().posted())
      if (one["event"].text() == event) all.emplace_back(one["parameters"][parameter].written());
    return all;
  }
  // At least one session event must have been posted, as back() needs a list that is not empty.
  std::string Report() { return Told("Player_ABtest_SessionInfo", "ABTest1").back(); }

  // Declared before the game, which keeps its files there, so the folder is made first and removed
  // last.
  TemporaryFolder data;
  RunningGame game{{.data = data.path(), .tutorials = Tutorials::Off}};
};

TEST_F(ABTests, PutOneOfferInThePlaceOfAnother) {
  // Replaces the world set in the constructor: an override of UniverseData is left out when the
  // test belongs to USWorld.
  game.Do(R"(document ab-testing menu {"world": "Universe"})");
  Override("b", "UniverseData.shopOffers", "Starter", R"({"offerIdentifier": "Weekend"})");
  StartWith("TEST_menu", "variantB");
  game.Do("console double-revenue 60");
  // Starter is asked for by name, yet only Weekend may appear in the list.
  game.Do("console trigger-offer Starter REVENUE");
  const std::string offers = toJson(game.Do("console offers"));
  EXPECT_THAT(offers, HasSubstr("Weekend Offered"));
  EXPECT_THAT(offers, testing::Not(HasSubstr("Starter")));
}

TEST_F(ABTests, ReachTheAdvertisements) {
  game.Do(R"(document ab-testing menu {"world": "Universe"})");
  // With a limit of 0 the maximum is reached before a single advertisement has been watched.
  Override("b", "UniverseData.adsData", "", R"({"maxRewardedVideoAmountForADay": 0})");
  StartWith("TEST_menu", "variantB");
  game.Do("run 1");
  EXPECT_TRUE(game.Get<zeph::IAdManager>().IsMaxRewardedWatched());
}

TEST_F(ABTests, AreFetchedKeptAndEnded) {
  // Taken before any variant applies, to tell later whether the usual numbers are back.
  const int usual = Levels("bun"), tomato = Levels("tomato");
  EXPECT_THAT(Report(), HasSubstr("null"));

  StartWith("TEST_menu", "variantB");
  EXPECT_EQ(Levels("bun"), 7);
  EXPECT_EQ(Levels("dough"), 8);
  EXPECT_EQ(Levels("tomato"), tomato) << "there is no third value";
  EXPECT_THAT(Report(), HasSubstr("TEST_menu-0-variantB"));

  Override("a", "Economic.products", "bun", R"({"levelStateCount": 9})");
  // The cloud now says 9, but the player already has the variant with 7 and must keep it. The
  // number in the report still rises with each such start, from 0 to 1 and then 2.
  game.Restart();
  EXPECT_EQ(Levels("bun"), 7) << "a test does not change under the player";
  EXPECT_THAT(Report(), HasSubstr("TEST_menu-1-variantB"));

  // The variant "ignore" ends the test for this player: the usual levels return, though the report
  // still names it.
  StartWith("TEST_menu", "ignore");
  EXPECT_EQ(Levels("bun"), usual);
  EXPECT_THAT(Report(), HasSubstr("TEST_menu-2-ignore"));
}

// Mixes overrides that cannot be applied with good ones. Bun keeps the 7 of document "a" despite
// the broken "c", and dough gets 6 from "d" in place of 8.
TEST_F(ABTests, WhatDoesNotFitIsLeftOutAlone) {
  Override("b", "Economic.products", "caviar", "{}");
  Override("c", "Economic.products", "bun", "{no JSON");
  Override("d", "Economic.products", "dough", R"({"levelStateCount": 6})");
  Override("e", "UniverseData.adsData", "", R"({"minTimeAfterRV": 1})");  // not this test's world
  // A kept file that breaks off in the middle must not stop the start either.
  data.write("ActiveTests/LatestFetchedTests.json", "{\"activeTests\": [");
  StartWith("TEST_menu", "variantB");
  EXPECT_EQ(Levels("bun"), 7);
  EXPECT_EQ(Levels("dough"), 6) << "the later one wins";
  EXPECT_NE(game.driver().world().Data().UniverseData->adsData.minTimeAfterRV, 1);
  auto errors = game.driver().takeErrors();
  for (const char* expected : {"From Json Exception", "Failed to apply TEST_menu", "[150]"})
    EXPECT_THAT(errors, testing::Contains(HasSubstr(expected)));
}

TEST_F(ABTests, ThatCannotBeHadHoldNobodyUp) {
  // No document was written for this test, so there is nothing to apply and exactly one error must
  // be told.
  StartWith("TEST_gone", "variantB");
  EXPECT_THAT(Told("Progression_Initial_Error", "content"), ElementsAre(HasSubstr("120")));

  // Each line also takes back the setting of the one before, so that only one kind of trouble is
  // tried at a time.
  for (const char* line :
       {R"({"isSilent": true})", R"({"isSilent": false, "delay": 3})", R"({"delay": 0, "failure": "no"})"}) {
    game.Do(std::string("documents ") + line);
    auto importer = game.driver().container().make<TestDataImporter>();
    const double before = Loop::current().clock().time();
    finish(importer->ImportTestData());
    // Measured on the loop's own clock. With a delay of 3 the import has to give up before the
    // answer arrives, not wait for it.
    EXPECT_LT(Loop::current().clock().time() - before, 2.1) << line;
    EXPECT_THAT(Told("Progression_Initial_Error", "content").back(), HasSubstr("119")) << line;
  }
  game.Do(R"(documents {"failure": ""})");
}

}  // namespace
