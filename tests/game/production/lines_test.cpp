/*
 * Drives a running game by console commands and stated seconds and checks the production lines in
 * its world, where pieces ride along belts, are cut and raise the stock. Fixture tests buy the
 * second line with BuyGarden, send pieces by hand with Send and compare Saved after a time that
 * follows from the length of a trip. Other tests replace prefabs or data through a temporary
 * folder. After a Restart, objects of the room have to be looked up again.
 */
#include <glm/glm.hpp>
#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/call.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/presence.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/interface.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/world/crowd.hpp"
#include "engine/world/path_walker.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/decoration/ui/decoration_spot_indicator_ui.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/production/lines/branch_generator.hpp"
#include "game/production/lines/cutter.hpp"
#include "game/production/lines/cutter_manager.hpp"
#include "game/production/lines/pieces/branch_items.hpp"
#include "game/production/lines/pieces/stock_basket.hpp"
#include "game/production/lines/product_line.hpp"
#include "game/production/shelves/product_stock_shelf.hpp"
#include "game/production/street/casual_cars.hpp"
#include "kernel/class.hpp"
#include "kernel/contains.hpp"
#include "support/bought_restaurant.hpp"
#include "support/popups.hpp"
#include "support/running_game.hpp"
#include "support/second_world.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

/// Tomatoes are watched: no guest eats them, since no dish of theirs is on the menu.
struct Lines : testing::Test {
  RunningGame game{{.tutorials = Tutorials::Off}};

  void Run(double seconds) { game.Do("run " + std::to_string(seconds)); }
  Scene& Room() { return game.Get<CutterManager>().scene(); }
  ProductAccessor& Product(const std::string& id) { return game.Get<ProductContextAccessor>().Get(id); }
  // Reads the saved state itself, not the accessor. The product has to be in it already, since the
  // result of Find is followed at once.
  int Saved(const std::string& id) {
    return game.Get<const PersistentStateData>().persistentProductData.Find(id)->ownedAmount;
  }
  // Before BuyGarden the room has one line, so at(1) throws.
  ProductLine& Garden() { return *Room().getAll<ProductLine>().at(1); }
  ProductlineBranchGenerator& Branches() { return *Garden().object().get<ProductlineBranchGenerator>(); }
  template <class T>
  std::vector<T*> Shown(Object& below) {
    return below.getAllBelow<T>(Object::Inactive::Skip);
  }
  // Pieces of a preview are told from real ones by their layer; inactive ones do not count.
  int Ghosts() {
    auto pieces = Shown<ProductlineBranchItemBase>(Garden().object());
    return int(std::ranges::count_if(pieces, [](auto* piece) { return piece->object().layer() == "Ghosts"; }));
  }

  /// The second line, which makes only what a test asks for.
  void BuyGarden() {
    game.Do("console add-gold 1000000");
    game.Do("console purchase-product-line PL2");
    Run(1);
    // The line begins to produce by itself. It is stopped, gets 13 seconds, more than a trip of
    // about 11.5, to bring in what is under way, and the stock is then spent down to 0.
    Garden().StopNormalProduction();
    Run(13);
    Product("tomato").SpendIngredient(Saved("tomato"));
  }
  void Send(const std::string& id, int amount = 1) { Garden().BurstProducts(id, amount).forget(); }
};

TEST(BeltRoute, TurnsRoundThePivotAndChangesLaneInTheTurn) {
  for (float side : {1.f, -1.f}) {
    // The route is 2 straight on, a quarter turn of radius 0.5 (0.5 × π / 2 = 0.785) and 1 more.
    // Of the end point just x counts: its 7 and 9 do not show in the final position. A distance
    // past the end, such as 99, gives the end.
    BeltRoute route({}, {side * 0.5f, 0, 2},
                    side > 0 ? ProductlineBranchDirection::Right : ProductlineBranchDirection::Left,
                    {side * 1.5f, 7, 9});
    EXPECT_NEAR(route.Length(), 2 + 0.785f + 1, 0.001f);
    EXPECT_LT(glm::distance(route.At(99).position, {side * 1.5f, 0, 2.5f}), 0.001f);
    EXPECT_NEAR((route.At(99).rotation * glm::vec3(0, 0, 1)).x, side, 0.001f);
    // The new lane leaves the start of the turn where it was, at 2, and brings the last stretch
    // from 2.5 to 2.3, whichever way the belt turns.
    route.ChangeLane(0.2f);
    EXPECT_LT(glm::distance(route.At(2.001f).position, {0, 0, 2}), 0.002f);
    EXPECT_LT(glm::distance(route.At(99).position, {side * 1.5f, 0, 2.3f}), 0.001f);
  }
}

TEST_F(Lines, StockRisesWhenAPieceHasBeenCutAlsoOnItsSecondTripAndUnseen) {
  EXPECT_EQ(Room().getAll<ProductLine>().size(), 1u);
  BuyGarden();
  for (int trip = 0; trip < 2; ++trip) {
    Send("tomato", 2);
    Run(11.2);  // 7.62 units, and 1.4 seconds under the knife
    EXPECT_EQ(Saved("tomato"), 2 * trip);
    EXPECT_FALSE(game.Shows("tomato/Made/Rising/Sign"));
    Run(0.5);
    EXPECT_EQ(Saved("tomato"), 2 * trip + 1) << "the second waited for room on the belt";
    EXPECT_TRUE(game.Shows("tomato/Made/Rising/Sign"));
    Run(2.5);
    EXPECT_EQ(Saved("tomato"), 2 * trip + 2);
    // Set after the first trip, so that the second one runs unseen and still has to raise the
    // stock.
    Room().part<Presence>().isShown = false;
  }
  Room().part<Presence>().isShown = true;
}

TEST_F(Lines, ALineProducesAtItsRateAfterARestartUntilTheShelfIsFull) {
  BuyGarden();
  game.Restart();
  const int before = Saved("tomato");
  // One piece sets out every 12 seconds. Those of seconds 12 to 48 have been cut by about second
  // 60; the fifth, sent at 60, would need until about 71.
  Run(66);  // five a minute, of which the last is still riding
  EXPECT_EQ(Saved("tomato"), before + 4);
  // More than the shelf has room for, so the stock has to stop at its maximum.
  Send("tomato", 20);
  Run(15);
  EXPECT_EQ(Saved("tomato"), Product("tomato").GetCurrentMaxStock());
}

TEST_F(Lines, PiecesHideWhileThePlayerDecoratesAndStillCount) {
  BuyGarden();
  Object& pieces = *Room().roots().at(0)->find("Production/ProductParent");
  Send("tomato");
  Run(4);
  game.Do("console switch-decoration-mode");
  // Sent 4 seconds behind the first and already hidden. At second 12 the first has been counted,
  // while this one is still riding and has to be visible again after the switch back.
  Send("tomato");
  Run(2);
  EXPECT_THAT(Shown<MeshView>(pieces), testing::IsEmpty());
  Run(6);
  EXPECT_EQ(Saved("tomato"), 1);
  game.Do("console switch-decoration-mode");
  Run(1);
  EXPECT_THAT(Shown<MeshView>(pieces), testing::Not(testing::IsEmpty()));
}

TEST_F(Lines, TheBoostHalvesTheTrip) {
  BuyGarden();
  game.Do("console start-boost Cutter 30");
  Run(0.1);
  Send("tomato");
  // A trip otherwise takes between 11.2 and 11.7 seconds, so half of it ends between 5.6 and 5.85.
  Run(5.5);
  EXPECT_EQ(Saved("tomato"), 0);
  Run(0.4);
  EXPECT_EQ(Saved("tomato"), 1);
  Run(30);
  EXPECT_EQ(Garden().ProductSpeed(), 1);
}

TEST_F(Lines, BasketAndShelfShowTheStock) {
  BuyGarden();
  Object& basket = Garden().object().getBelow<ProductStockBasket>()->object();
  Object& holes = *Room().getAll<ProductStockShelf>().at(3)->object().find("Holes");
  std::vector<Colour> lights;
  // Neighbours in this list share a colour in pairs: 0 and 3, 4 and 6, 7 and 10. The light thus
  // changes between 3 and 4 and between 6 and 7, which the check below finds at even i; it relies
  // on this order.
  for (int stock : {0, 3, 4, 6, 7, 10}) {
    Product("tomato").AddStock(stock - Saved("tomato"));
    lights.push_back(basket.find("Fall/Models/Sign")->get<MeshView>()->tints().at(0));
    EXPECT_EQ(int(Shown<SpriteView>(holes).size()), stock);
    EXPECT_EQ(Shown<MeshView>(*basket.find("Fall/Models/Box/Heap")).empty(), stock == 0);
  }
  for (std::size_t i = 1; i < lights.size(); ++i) EXPECT_EQ(lights[i] == lights[i - 1], i % 2 == 1) << i;

  const std::size_t lids = Shown<MeshView>(holes).size();
  game.Do("console upgrade-product tomato");
  EXPECT_EQ(Shown<MeshView>(holes).size(), lids - 1);
  game.Tap("tomato/Fall/Models/Box/Small");
  EXPECT_EQ(game.Text("tomato/Bubble/Bubble/Sign/Whole/Count"), "10/12");
}

TEST_F(Lines, ASignAtTheScreensEdgeStaysInSight) {
  BuyGarden();
  // The left edge of the first item in sight whose key has that ending, or -1 if there is none.
  auto leftOf = [&](const std::string& end) {
    const JsonNode seen = game.Do("see");
    for (const JsonNode& item : seen["items"].items())
      if (item["key"].text().ends_with(end)) return int(item["rect"].items().front().number());
    return -1;
  };
  const std::string basket = "tomato/Fall/Models/Box/Small";
  ASSERT_GT(leftOf(basket), 0);
  // Dragging left by the basket's own distance from the edge brings it there, where its sign would
  // have no room on the left.
  game.Do("drag 540 1000 " + std::to_string(540 - leftOf(basket)) + " 1000 1");
  Run(2);
  ASSERT_LT(leftOf(basket), 100);
  game.Tap(basket);
  EXPECT_GT(leftOf("Whole/Upgrade"), 200) << "at the right end of the sign";
}

TEST_F(Lines, WhatIsBoughtDuringAPreviewComesWhenItEndsEvenIfAnotherBegins) {
  BuyGarden();
  game.Do("console show-preview PL2");
  Run(0.1);
  EXPECT_EQ(Ghosts(), 1);
  game.Do("console purchase-product lettuce");
  game.Do("console hide-preview PL2");
  Run(0.2);
  EXPECT_EQ(Ghosts(), 1);
  // The ghost is still there 0.2 seconds after hiding. In that gap a second preview begins and
  // ends on the same branch, with no time run in between, and the lettuce bought earlier must come
  // all the same.
  Branches().GetBranch(0).StartPreview(2, 1, false);
  Branches().GetBranch(0).EndPreview().forget();
  EXPECT_EQ(Ghosts(), 0);
  Run(1);
  EXPECT_TRUE(game.Shows("lettuce/Fall/Models"));

  game.Do("console show-preview PL2");
  Run(0.1);
  EXPECT_EQ(Ghosts(), 2);
  game.Do("console hide-preview PL2");
  Run(0.1);
  EXPECT_EQ(Ghosts(), 0);
  EXPECT_EQ(Branches().BranchCount(), 2);
  EXPECT_FALSE(game.Shows("potato/Fall/Models"));
}

TEST_F(Lines, EveryBranchGetsItsCutterThroughTheGate) {
  BuyGarden();
  for (auto* product : {"lettuce", "potato"}) game.Do(std::string("console purchase-product ") + product);
  Run(15);  // the potato's timer
  Object& leaf = *Room().roots().at(0)->find("Production/Gate/Left");
  Run(2);
  // The leaf looks along z when shut, so a small z means that the gate stands open for the new
  // cutters.
  EXPECT_LT(leaf.forward().z, 0.5f);
  Run(15);
  EXPECT_GT(leaf.forward().z, 0.99f);
  // The first round checks cutters who came through the gate, the second those of a restarted
  // game. There is one for each branch: one on the first line and two on the garden, whose three
  // products share two branches.
  for (int start = 0; start < 2; ++start) {
    auto cutters = Room().getAll<Cutter>();
    EXPECT_EQ(cutters.size(), 3u);
    for (Cutter* cutter : cutters)
      EXPECT_LT(glm::distance(cutter->object().position(), cutter->GetCutterPoint().position()), 0.05f);
    if (start) break;
    game.Restart();
    Run(15);
  }
}

TEST(Hall, EveryCutterGetsToHisPlaceWhereNeighbouringLinesHaveThreeProducts) {
  using Products = std::vector<std::string>;
  const Products first{"bun", "dough", "egg"}, second{"tomato", "lettuce", "potato"}, third{"cheese"};
  for (auto& lines : {std::vector{first, second, third}, std::vector{third, second, first}}) {
    TemporaryFolder folder;
    RunningGame game({.content = {folder.path()}, .tutorials = Tutorials::Off});
    BuyEverything(game.driver().world());
    // A copy is changed and written as a data file, which the restart then reads. Products that
    // none of the three lines makes are dropped from it as well.
    EconomicData economy = *game.driver().world().Data().EconomicData;
    for (std::size_t i = 0; i < lines.size(); ++i) economy.productLines[i].producedProducts = lines[i];
    std::erase_if(economy.products, [&](auto& product) {
      return !std::ranges::any_of(lines, [&](auto& line) { return contains(line, product.identifier); });
    });
    folder.write("data/USWorld/ec.json", toJson(economy));
    game.Restart();
    game.Do("run 25");
    Scene& room = game.Get<CutterManager>().scene();
    // Three products take two branches and a single one takes one, so both orders give 2 + 2 + 1 =
    // 5 cutters.
    EXPECT_EQ(room.getAll<ProductlineBranchGenerator>().at(0)->BranchCount(), lines[0] == first ? 2 : 1);
    EXPECT_EQ(room.getAll<Cutter>().size(), 5u);
    for (Cutter* cutter : room.getAll<Cutter>()) {
      EXPECT_LT(glm::distance(cutter->object().position(), cutter->GetCutterPoint().position()), 0.05f)
          << cutter->GetCutterPoint().path() << '\n'
          << room.part<Ground>().grid().text();
    }
  }
}

TEST(BoostedCutter, ComesForTheBoostAndLeavesAfterIt) {
  TemporaryFolder folder;
  folder.write("prefabs/people/cutter.json", R"({
    "extends": "prefabs/people/person.json",
    "components": {
      "Animator": {"controller": "dash.json"}, "Movement": {}, "BehaviourAgent": {"availableBehaviours": ["BoostedCutter"]},
      "BoostedCutter": {}}})");
  folder.write("dash.json", R"({
    "parameters": [{"name": "Move"}, {"name": "StopMoving"}, {"name": "KnivesBack"}],
    "states": [{"name": "Idle", "clip": "still"}], "clips": {"still": {"length": 1}}})");
  RunningGame game({.content = {folder.path()}, .tutorials = Tutorials::Off});
  game.Do("run 1");
  Cutter& cutter = *game.Get<CutterManager>().object().getBelow<Cutter>();
  // The cutter is switched off between boosts, not destroyed, so one reference serves both rounds.
  // He stands at his point 11 seconds into a boost of 12 and has gone by second 25.
  for (int boost = 0; boost < 2; ++boost) {
    EXPECT_FALSE(cutter.object().isOn());
    game.Do("console start-boost Cutter 12");
    game.Do("run 11");
    EXPECT_LT(glm::distance(cutter.object().position(), cutter.GetCutterPoint().position()), 0.05f);
    game.Do("run 14");
  }
}

TEST(BrokenLines, DoNotKeepTheWorldFromOpening) {
  for (auto* prefab : {"prefabs/production/basket.json", "prefabs/production/line.json"}) {
    TemporaryFolder folder;
    // An empty prefab brings none of its components. The game has to report that as faults and
    // open regardless.
    folder.write(prefab, "{}");
    RunningGame game({.content = {folder.path()}, .tutorials = Tutorials::Off});
    game.Do("run 1");
    EXPECT_TRUE(game.Sees("Pantry")) << prefab;
    EXPECT_THAT(game.TakeFaults(), testing::Not(testing::IsEmpty()));
  }
}

TEST_F(Lines, TheyStandWhenTheWorldOpens) {
  BuyEverything(game.driver().world());
  game.Restart();
  // No time has run since the restart, so the baskets must stand as part of the opening and not
  // arrive later.
  EXPECT_EQ(Shown<ProductStockBasket>(*Room().roots().at(0)).size(),
            game.Get<ProductContextAccessor>().GetAllProductIdentifiers().size());
}

TEST_F(Lines, TheEntranceIsOpenForWhoeverPassesAndShutInBetween) {
  Object& door = *Room().roots().at(0)->find("House/Entrance");
  int shut = 0, passing = 0;
  for (int step = 0; step < 600; ++step) {
    Run(0.1);
    // Near 0 when the leaf is shut and near 1 when it has made a quarter turn.
    const float share = std::abs(door.find("Left leaf")->forward().x);
    shut += share < 0.01f;
    if (!Room().part<Crowd>().isAnybodyNear(door.position(), 1.5f)) continue;
    ++passing;
    EXPECT_GT(share, 0.9f) << step;
  }
  // Without these two counts a door that always stood open, or that nobody came near, would pass
  // the loop.
  EXPECT_GT(shut, 200);
  EXPECT_GT(passing, 10);
}

TEST_F(Lines, ADragThatBeginsOnASignMovesTheViewAndIsNoTap) {
  Run(1);
  const Camera& camera = *Camera::of(Room());
  Object& plus = *Room().roots().at(0)->find("Lines/Plus");
  const glm::vec2 before = camera.toScreen(plus.position()), sign = before + glm::vec2(0, 40);
  // Makes sure that the drag begins on something that would take a tap; otherwise the test would
  // prove nothing about signs.
  ASSERT_FALSE(game.driver().host().interface().hits(sign).empty());
  auto words = [](glm::vec2 at) { return std::to_string(at.x) + " " + std::to_string(at.y); };
  game.Do("drag " + words(sign) + " " + words(sign + 100.f) + " 1");
  EXPECT_GT(camera.toScreen(plus.position()).x, before.x + 90);
  EXPECT_TRUE(plus.isOn()) << "its popup would have switched it off";
}

TEST_F(Lines, TheBoughtRestaurantKeepsToItsBudgetOfTriangles) {
  BuyEverything(game.driver().world());
  game.Restart();
  Run(45);
  EXPECT_LT(FewestTriangles(game), 70'000);
}

TEST_F(Lines, ThePlusWaitsForTheLevelOfTheNextLine) {
  const std::string plus = "Lines/Plus/Sign/Plus/Face/Pop/Buy";
  Run(1);
  EXPECT_TRUE(game.Shows(plus));
  BuyGarden();
  // The next line needs a higher level, so the plus is gone until experience has been added.
  EXPECT_FALSE(game.Shows(plus));
  HoldBackRewards(game);
  game.Do("console add-experience 400");
  Run(1);
  EXPECT_TRUE(game.Shows(plus));
}

TEST_F(Lines, CarsPassAndNoneIsCalledBackInMidRide) {
  std::map<CasualCar*, float> last;
  int rides = 0;
  for (int second = 0; second < 100; ++second) {
    Run(1);
    for (CasualCar* car : Room().getAll<CasualCar>()) {
      const float now = car->object().find("Body")->localPosition().z;
      // A smaller value than a second ago means that the car went back to its start. It has to be
      // found standing at 0, not already part of the way along another ride. A car seen for the
      // first time compares with 0.
      if (now < std::exchange(last[car], now)) {
        EXPECT_EQ(now, 0);
        ++rides;
      }
    }
  }
  EXPECT_GE(rides, 8);
}

TEST(LineAsASpot, WhatIsBuiltLaterWearsTheSkinAndARestartKeepsIt) {
  TemporaryFolder folder;
  const std::string line = "prefabs/production/tomato-line.json", spot = "prefabs/spots/kitchen-floor-spot.json";
  folder.write("line.json", SecondWorld::Own(line));
  folder.write("spot.json", SecondWorld::Own(spot));
  // A file in the folder takes the place of the game's own at that address, so that one was first
  // written under another name to extend. Here the Pin is removed; the Spot below the line extends
  // spot.json and keeps it.
  folder.write(spot, R"({"extends": "spot.json", "children": {"Pin": null}})");
  folder.write(line, R"({
    "extends": "line.json",
    "components": {"ProductlineBranchGenerator": {"skinManager": "Spot", "decorationSpotIndicator": "Spot/Pin"}},
    "children": {
      "Spot": {"extends": "spot.json"},
      "Panel": {"tag": "Skinned", "components": {"MeshView": {"valueNames": ["_UV1", "_UV2", "_Progress"]}}},
      "Later": {"components": {"MeshView": {"valueNames": ["_UV1", "_UV2", "_Progress"]}}}}})");
  RunningGame game({.content = {folder.path()}, .tutorials = Tutorials::Off});
  // Looked up on each call, since the restart replaces the line.
  auto garden = [&]() -> Object& { return game.Get<CutterManager>().scene().getAll<ProductLine>().at(1)->object(); };
  auto pattern = [&](const char* part) { return garden().find(part)->get<MeshView>()->values().x; };
  for (auto* step :
       {"console add-gold 1000000", "console purchase-product-line PL2", "run 1", "console wear-skin kitchenFloor 3"})
    game.Do(step);
  RestartUngreeted(game, 0);
  game.Do("run 2");
  EXPECT_EQ(pattern("Panel"), 3);
  EXPECT_EQ(pattern("Later"), 0);

  // Until now Later had no such tag and stayed at 0 while Panel wore 3. With it, building the
  // lettuce has to give Later the skin too.
  garden().find("Later")->setTag("Skinned");
  game.Do("console purchase-product lettuce");
  game.Do("run 3");
  EXPECT_EQ(pattern("Later"), 3);
  auto view = garden().getBelow<DecorationSpotIndicatorUI>()->FooterData();
  auto& branches = *garden().get<ProductlineBranchGenerator>();
  EXPECT_EQ(view.ZoomPoint.get(), &branches.MiddleTransform());
  EXPECT_EQ(view.ZoomSize, branches.CameraOrtSize());
}

TEST(ProductPrefabTransformFixer, MovesTheModelsOfItsProducts) {
  TemporaryFolder folder;
  folder.write("fixer.json", R"({
    "components": {"ProductPrefabTransformFixer": {"targetVector": [1, 2, 3], "targetProducts": ["Bun"]}},
    "children": {"Bun": {"extends": "prefabs/products/bun.json", "active": false, "position": [5, 0, 0]}}})");
  RunningGame game({.content = {folder.path()}});
  Object& fixer = game.Get<Prefabs>().make("fixer.json", game.Get<CutterManager>().scene());
  findMethodOn(fixer, "FixTheTransform").method(Value());
  // The target is a place in the world: Bun stands at 5, yet its Model ends at 1, 2, 3 and not at
  // 6, 2, 3, even with Bun switched off.
  EXPECT_EQ(fixer.find("Bun/Model")->position(), glm::vec3(1, 2, 3));
}

}  // namespace
