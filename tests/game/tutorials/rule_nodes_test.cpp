/*
 * Runs small graphs in a running game to check nodes that answer questions about it and nodes that
 * change it. Run executes steps and counts the graphs that finish; Ask links a node's output to a
 * printing step and reads the answer from the console. Effects are looked up in the game's own
 * data or asked for with another node. The game starts on altered copies of two offer files, which
 * must be written before it is built.
 */
#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "flow/graphs/graph_runner.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/service_sim/staff/cook_speed_override.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_manager.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"
#include "support/running_game.hpp"
#include "support/temporary_folder.hpp"

namespace ladle::world {
namespace {

using namespace testing;

// The order of the members matters: content must exist when WithOtherOffers writes into it to
// start the game, and lines must exist before the listener that fills it.
struct RuleNodes : Test, Lifetime {
  // Writes a changed copy under the same address into the temporary folder and leaves the asset
  // itself as it is.
  void Change(const std::string& address, std::string_view from, std::string_view to) {
    std::ifstream file(findAsset(assetFolders(), address));
    content.write(address, replaceAll({std::istreambuf_iterator<char>(file), {}}, from, to));
  }
  // "Starter" gets a trigger name that differs from its identifier, so a test can tell which of
  // the two a node goes by. "DoubleDay" is moved to the world that is played here. The remote
  // values are a fraction, a whole number and a word for true.
  Driver::Settings WithOtherOffers() {
    Change("offers/ShopOffers.json", R"("triggerIdentifier": "Starter")", R"("triggerIdentifier": "Welcome")");
    Change("offers/DoubleDay.json", "ItalyWorld", "USWorld");
    return {.content = {content.path()}, .atStart = {"remote half 2.5", "remote seven 7", "remote on yes"}};
  }

  // Each runner gets a blackboard of its own, so no values pass from one graph to the next.
  Owned<zeph::GraphRunner> RunnerOf(zeph::FlowGraphAsset graph) {
    return game.driver().container().make<zeph::GraphRunner>(graph, std::make_shared<zeph::Blackboard>());
  }
  // The steps are taken by value because the callers pass temporaries and do not await the task,
  // while the text is still needed after the co_await. A graph that waits leaves finished
  // unchanged until it is through.
  Task<> Run(std::string steps) {
    zeph::FlowGraphAsset graph(JsonNode::parse(R"({"steps": [)" + steps + "]}"));
    auto runner = RunnerOf(graph);
    auto result = co_await runner->Execute({});
    EXPECT_TRUE(result.IsSuccess) << steps << ": " << console::describe(result.ThrownException);
    ++finished;
  }
  /// What the node with these fields answers at an output, as a text.
  std::string Ask(const std::string& node, const std::string& fields = "", const std::string& port = "") {
    lines.clear();
    zeph::FlowGraphAsset graph(JsonNode::parse(
        R"({"nodes": [{"guid": "n", "node": ")" + node + '"' + (fields.empty() ? "" : ", " + fields) +
        R"(}], "steps": [{"node": "PrintNode", "message": {"from": "n)" + (port.empty() ? "" : "." + port) + "\"}}]}"));
    RunnerOf(graph)->Execute({}).forget();
    return lines.empty() ? "nothing" : lines.back();
  }

  void TearDown() override { endLifetime(*this); }

  TemporaryFolder content;
  RunningGame game{WithOtherOffers()};
  std::vector<std::string> lines;
  Subscription listening = console::listen([this](auto, std::string_view line) { lines.emplace_back(line); });
  int finished = 0;
};

TEST_F(RuleNodes, AnswerForANewRestaurant) {
  // A new restaurant has 200 coins, so 1034 more make the 1234 that the first comparisons expect.
  // The other currency must not count towards them.
  Run(R"({"node": "AddCurrencyNode", "amount": {"identifier": "SC", "serializedAmount": "1034"}},
         {"node": "AddCurrencyNode", "amount": {"identifier": "Buttons", "serializedAmount": "5"}})")
      .forget();
  // Builds both operands, the first of them a node nested in the field. The comparison reads from
  // left to right: "Lower" with "1235" asks whether 1234 is below 1235.
  auto coins = [](const char* comparison, const char* amount) {
    return R"("value1": {"node": "GetCurrencyValueNode", "dropdownValue": "Custom", "manualValue": "SC"},
              "Comparison": ")" +
           std::string(comparison) + R"(", "value2": {"node": "BigNumNode", "value": ")" + amount + "\"}";
  };
  // Numbers out of range, such as table or mission 99, answer False and do not fail. A remote
  // value that does not fit the type gives way to the node's own output: "half" is 2.5, so as a
  // whole number it yields 3, but as a string it is given as it stands.
  const std::tuple<const char*, std::string, const char*> cases[] = {
      {"CompareBigNumNode", coins("Equal", "1234"), "True"},
      {"CompareBigNumNode", coins("Higher", "1.234e3"), "False"},
      {"CompareBigNumNode", coins("Lower", "1235"), "True"},
      {"GetLevelNode", R"("options": "Recipe", "identifier": "burger")", "1"},
      {"GetLevelNode", R"("options": "Product", "identifier": "burger")", "False"},
      {"GetLevelNode", R"("options": "Truck")", "0"},
      {"GetLevelNode", R"("options": "World")", "1"},
      {"IsUnlockedNode", R"("options": "Table", "tableId": 0)", "True"},
      {"IsUnlockedNode", R"("options": "Table", "tableId": 99)", "False"},
      {"IsUnlockedNode", R"("options": "ProductLine", "identifier": "PL1")", "True"},
      {"IsUnlockedNode", R"("options": "Recipe", "identifier": "soup")", "False"},
      {"IsUnlockedNode", R"("options": "Product", "identifier": "bun")", "True"},
      {"IsUnlockedNode", R"("options": "VipTable")", "False"},
      {"IsSkinUnlockedNode", R"("skinID": "none")", "False"},
      {"WorkerCountNode", R"("worker": "Cook")", "1"},
      {"WorldIdEqualsNode", R"("worldId": "USWorld")", "True"},
      {"IsMissionFinishedNode", R"("missionIndex": 0)", "False"},
      {"IsMissionFinishedNode", R"("missionIndex": 99)", "False"},
      {"MissionCompletedCountNode", "", "0"},
      {"CompletedMissionCountNode", "", "0"},
      {"RewardedAdWatchCountNode", "", "0"},
      {"MaxButtonStateNode", "", "False"},
      {"IsUIOpen", R"("uiIdentifier": "Shop")", "False"},
      {"RemoteConfigNode", R"("remoteKey": "seven", "intOutput": 3)", "7"},
      {"RemoteConfigNode", R"("remoteKey": "half", "intOutput": 3)", "3"},
      {"RemoteConfigNode", R"("remoteKey": "half", "type": "String")", "2.5"},
      {"RemoteConfigNode", R"("remoteKey": "on", "type": "Bool")", "True"},
      {"RemoteConfigNode", R"("remoteKey": "none", "type": "Bool", "boolOutput": true)", "True"},
      {"OfferIdToTriggerId", R"("offerID": {"node": "ShopOfferPickerNode", "Offers": "Starter"})", "Welcome"},
      {"IsAnyShopOfferOfferedNode", "", ""},
      {"IsPaidRevenueBoostActiveNode", "", "False"},
      {"IsRevenueBoostActiveNode", "", "False"},
      {"IsManagerBoostActiveNode", "", "False"},
  };
  for (auto& [node, fields, answer] : cases) EXPECT_EQ(Ask(node, fields), answer) << node << " " << fields;

  game.Do("console hire-manager 10 8");
  game.Get<RevenueBoostAccessor>().AddDurationToRevenueWithDuration(24);
  game.Get<ShopOfferManager>().ActivateOffer("DoubleDay");
  game.Do("run 1");
  for (auto* node :
       {"IsFirstSessionNode", "IsManagerBoostActiveNode", "IsRevenueBoostActiveNode", "IsPaidRevenueBoostActiveNode"})
    EXPECT_EQ(Ask(node), "True") << node;
  // Both answers are in seconds, one second after the start: 10 minutes are 600 and leave 599, 24
  // hours are 86400 and leave 86399. The margins allow for the moment of asking.
  EXPECT_NEAR(std::stoi(Ask("ManagerBoostTimeLeft")), 599, 1);
  EXPECT_NEAR(std::stoi(Ask("RevenueBoostTimeLeftNode")), 86399, 2);
}

TEST_F(RuleNodes, KnowWhetherADishWouldImproveTheMenu) {
  PersistentStateData& state = *game.driver().world().Data().StateData;
  // With all recipes unlocked, only the menu decides the answer.
  for (auto& recipe : state.persistentRecipeData) recipe.isUnlocked = true;
  // The question is always whether the cheeseburger should come in. It should in place of the
  // plain burger or on a shorter menu, but not when it is there already or when the menu is empty.
  const std::pair<std::vector<std::string>, const char*> menus[] = {
      {{"burger", "soup", "salad", "fries"}, "True"},          {{"burger", "soup"}, "True"},
      {{"pizza", "soup", "salad", "fries"}, "False"},  // the best dish
      {{"soup", "salad", "pizza", "fries"}, "False"},  // a kind that nothing else has
      {{"burger", "cheeseburger", "salad", "fries"}, "False"}, {{}, "False"},
  };
  for (auto& [menu, answer] : menus) {
    // This is the game's live data, so the next question sees the new menu at once.
    state.recipesAtDeck = menu;
    EXPECT_EQ(Ask("ImprovesMenuNode", R"("identifier": "cheeseburger")"), answer) << PrintToString(menu);
  }
}

TEST_F(RuleNodes, OfferAndWaitByEitherName) {
  const std::string starter = R"("offerID": "Starter")";
  Run(R"({"node": "TriggerShopOfferNode", "offerID": "Welcome"})").forget();
  game.Do("run 1");
  // The pattern may match a part of the name: "tart" is found in "Starter" but not in "Welcome",
  // so the filter looks at the identifier.
  EXPECT_EQ(Ask("IsAnyShopOfferOfferedNode", R"("filterRegex": "tart")"), "True");
  EXPECT_EQ(Ask("ShopOfferStateNode", starter), "Offered");
  EXPECT_EQ(Ask("ShopOfferStateNode", starter, "offered"), "True");
  EXPECT_EQ(Ask("ShopOfferStateNode", starter, "timedOut"), "False");
  EXPECT_GT(std::stoi(Ask("ShopOfferTimeLeft", starter)), 60);

  auto wait = [this](const std::string& fields) {
    Run(R"({"node": "WaitUntilShopOfferIsPurchasedOrTimedOut", )" + fields + "}").forget();
  };
  // The graph that triggered the offer has counted as well, so the counter starts anew for the
  // three waits.
  finished = 0;
  // One offer is awaited by its trigger name, by a pattern for that name and by a pattern for its
  // identifier. The purchase of another offer must end none of them; the time-out of "Starter"
  // must end all three.
  wait(R"("offerId": "Welcome")");
  wait(R"("offerId": "^Wel", "useRegex": true)");
  wait(R"("offerId": "^Star", "useRegex": true)");
  game.Do(R"(fire ShopOfferRealizedEvent {"Identifier": "Weekend"})");
  game.Do("run 1");
  EXPECT_EQ(finished, 0);
  game.Get<ShopOfferContextAccessor>().GetAccessor("Starter")->AttemptChangeState(ShopOfferState::TimedOut, "");
  game.Do("run 0.1");
  EXPECT_EQ(finished, 3);
  EXPECT_EQ(Ask("IsAnyShopOfferOfferedNode", R"("filterRegex": "tart")"), "False");
}

TEST_F(RuleNodes, PrepareALessonAndTakeItBack) {
  auto& burger = game.Get<RecipeContextAccessor>().Get("burger");
  // Kept as a copy, to compare with once the override has been taken back.
  const CurrencyValue usual = burger.GetCurrentUpgradePrice();
  auto price = [this](const std::string& fields) {
    Run(R"({"node": "OverridePricesNode", "newPrice": {"identifier": "SC", "serializedAmount": "1"}, )" + fields + "}")
        .forget();
  };
  const std::string upgrade = R"("spendType": "Upgrade", "identifier": "burger", "level": 1, "state": )";
  price(upgrade + "true");
  EXPECT_EQ(burger.GetCurrentUpgradePrice().Amount(), 1);
  price(upgrade + "false");
  EXPECT_EQ(burger.GetCurrentUpgradePrice(), usual);
  // Without a spend type the price is that of buying the recipe. The two levels do not make two
  // prices, so the pair gives one fault.
  price(R"("identifier": "soup", "level": 3, "state": true)");
  price(R"("identifier": "soup", "level": 7, "state": true)");
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("OverridePricesNode"))) << "a purchase has no level";

  auto& buns = game.driver().world().Data().StateData->persistentProductData.Find("bun")->ownedAmount;
  buns = 0;
  // The caviar step must not stop the graph, since the cook speed set after it is checked too.
  Run(R"({"node": "AddStockNode", "productIdentifier": "bun", "amount": 3},
         {"node": "AddStockNode", "productIdentifier": "caviar", "amount": 3},
         {"node": "OverrideCookSpeedNode", "state": true, "cookTime": 2})")
      .forget();
  EXPECT_EQ(buns, 3);
  auto& cooks = game.Get<const SadTutorialSolutions>();
  EXPECT_TRUE(cooks.CookSpeedOverrideActive && cooks.CookSpeedOverride == 2);
  Run(R"({"node": "OverrideCookSpeedNode", "state": false})").forget();
  EXPECT_FALSE(cooks.CookSpeedOverrideActive);

  // Switching the rewards off twice takes two switches back on. The experience is enough for a new
  // level, but after the first "true" the reward is still held back, and only the second lets it
  // open.
  Run(R"({"node": "RewardSystemNode"}, {"node": "RewardSystemNode"},
         {"node": "AddCurrencyNode", "amount": {"identifier": "XP", "serializedAmount": "60"}})")
      .forget();
  for (auto* shown : {"False", "True"}) {
    Run(R"({"node": "RewardSystemNode", "state": true})").forget();
    game.Do("run 3");
    EXPECT_EQ(Ask("IsUIOpen", R"("uiIdentifier": "LevelUpReward")"), shown);
  }
}

}  // namespace
}  // namespace ladle::world
