/*
 * Follows orders through the kitchen: from the order manager to the cooks, onto trays on the pass,
 * and out with a waiter or a delivery. The Kitchen fixture closes all tables and dismisses the
 * waiters, so the test is the only source of guest orders and nobody takes a tray unless the test
 * does. The Service fixture leaves the restaurant as it is and watches the staff at work. Both let
 * the loop run and then compare order states, stock, signals and what hangs below the order views.
 * An order is held by shared pointer, so it can still be read after it has left the kitchen.
 */
#include <algorithm>
#include <string>
#include <vector>

#include <glm/geometric.hpp>
#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "engine/motion/animator.hpp"
#include "engine/paths/path_follower.hpp"
#include "engine/view/mesh_view.hpp"
#include "foundation/assets/addressable_di_pool.hpp"
#include "foundation/assets/trackable_asset_provider.hpp"
#include "game/agents/movement.hpp"
#include "game/boosts/offers/boost_trials.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/service_sim/guests/table.hpp"
#include "game/service_sim/kitchen/order_manager.hpp"
#include "game/service_sim/kitchen/order_mono.hpp"
#include "game/service_sim/staff/cook.hpp"
#include "game/service_sim/staff/cook_speed_override.hpp"
#include "game/service_sim/staff/counter_top.hpp"
#include "game/service_sim/staff/waiter.hpp"
#include "game/service_sim/staff/waiter_dispatcher.hpp"
#include "game/world_core/interfaces/controllers/stock_boost_stock_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/text.hpp"
#include "support/bought_restaurant.hpp"
#include "support/popups.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Follows the name of a sign, as in "CookPlus/" + plus, and leads to the part that has to be
// visible for the sign to count as shown.
const std::string plus = "Sign/Plus/Face/Pop/Buy/Rim";

struct Service : testing::Test {
  RunningGame game{{.tutorials = Tutorials::Off}};

  Scene& scene() { return game.driver().world().WorldScene(); }
  void Run(double seconds) { game.driver().host().loop().run(seconds); }
  template <class Condition>
  void RunUntil(Condition holds) {
    // Gives up after 3600 frames, a minute at sixty frames a second. A failed ASSERT only leaves
    // this helper, so the calling test goes on after a timeout.
    for (int frame = 0; frame < 60 * 60 && !holds(); ++frame) game.driver().host().loop().frame();
    ASSERT_TRUE(holds());
  }
  // The animator sits on the person's own object or below it, hence the search downwards.
  static std::string_view Doing(const Component& person) { return person.object().getBelow<Animator>()->stateName(); }
  static float Distance(const Component& person, const Object& place) {
    return glm::distance(person.object().position(), place.position());
  }
};

/// No table is open and no waiter hired: the test gives the orders, and takes the trays.
struct Kitchen : Service {
  // Call this first in a test. Everything is bought so that all recipes and places exist, then
  // tables, cooks and waiters are cut back in the saved state, and the restart builds the kitchen
  // from that. Signals up to this point are dropped, so later counts belong to the test.
  void OpenWith(int cooks) {
    PersistentStateData& save = BuyEverything(game.driver().world());
    save.persistentTablesData.isUnlocked.assign(save.persistentTablesData.isUnlocked.size(), false);
    save.persistentCooksData.ownedAmount = cooks;
    save.persistentWaitersData.ownedAmount = 0;
    game.Restart();
    Run(0.1);
    game.driver().takeSignals();
  }
  // Numbers the orders from 1 and hands the same object to the manager and to the test, which can
  // therefore watch its status change.
  std::shared_ptr<Order> Give(const std::string& first, const std::string& second) {
    auto order =
        std::make_shared<Order>(Order{++orders, {std::make_shared<Food>(first), std::make_shared<Food>(second)}});
    game.Get<OrderManager>().AddNewOrder(order);
    return order;
  }
  // Tells the order manager directly that a delivery boost has begun, without going through the
  // boost itself, so amount and recipe are free to choose.
  void Deliver(int amount, const std::string& recipe = "burger") {
    auto data = std::make_shared<DeliveryBoostData>();
    data->DeliveryAmount = amount;
    data->DeliveryId = recipe;
    game.Get<OrderManager>().StateStarted(BoostStateEnum::BoostActive, *data);
  }
  void SetStock(const std::string& product, int amount) {
    game.driver().world().Data().StateData->persistentProductData.Require(product)->ownedAmount = amount;
  }
  // Counts the places on the pass that are taken, whether their food is ready or still being
  // cooked.
  int Trays() { return int(std::ranges::count_if(scene().getAll<OrderPoint>(), &OrderPoint::IsOccupied)); }
  template <class Model>
  std::size_t InOrders() {
    // Looks only below the order views, so dishes shown elsewhere, such as on the menu display,
    // are left out.
    std::size_t count = 0;
    for (OrderMono* view : scene().getAll<OrderMono>()) count += view->object().getAllBelow<Model>().size();
    return count;
  }
  int orders = 0;
};

TEST_F(Kitchen, EveryIdleCookGetsAFoodOfTheOldestOrderThatHasOne) {
  OpenWith(3);
  Run(1);
  // The display has dishes of its own, which must be subtracted from the count at the end.
  const std::size_t onTheMenuDisplay = scene().getAll<FoodModel>().size();
  auto first = Give("burger", "burger");
  Run(0.5);  // its trays are there
  auto second = Give("burger", "soup");
  // Three cooks share four foods: two take the burgers of the first order, the third takes the
  // burger of the second, and the soup waits for a free hand.
  EXPECT_EQ(first->Status, OrderStatus::Cooking);
  EXPECT_EQ(second->Status, OrderStatus::InProgress);
  EXPECT_EQ(second->Foods[1]->Status(), FoodStatus::InQueue);
  Run(8);
  EXPECT_EQ(second->Status, OrderStatus::Ready);
  EXPECT_THAT(game.Signals("RecipeCookedEvent"), SizeIs(4));
  EXPECT_THAT(scene().getAll<FoodModel>(), SizeIs(onTheMenuDisplay + 4));
}

TEST_F(Kitchen, AnOrderWaitsForAPlaceOnThePass) {
  OpenWith(6);
  auto points = scene().getAll<OrderPoint>();
  // One order for each place fills the pass, so the late one has no place although cooks are free
  // again after a few seconds.
  for (std::size_t i = 0; i < points.size(); ++i) Give("burger", "burger");
  auto late = Give("soup", "soup");
  Run(10);
  EXPECT_EQ(late->Status, OrderStatus::InQueue);

  // Taking one tray away is enough to start the late order at once, without another frame. The
  // manager then holds as many orders as before it came: one left, one more waiting was added.
  ASSERT_TRUE(points[1]->PickUpOrder());
  EXPECT_EQ(late->Status, OrderStatus::Cooking);
  EXPECT_THAT(game.Get<OrderManager>().Orders(), SizeIs(points.size()));
}

TEST_F(Kitchen, EachWayOfCookingHasItsOwnMotionPropsAndPlace) {
  OpenWith(1);
  Cook& cook = *scene().get<Cook>();
  CounterTop& top = cook.GetCounterTop();
  // One row for each recipe: the motion expected of the cook, the props in view, where he stands
  // and, if given, the mesh lying in the pan.
  struct Way {
    const char *recipe, *motion;
    RecipeAnimationCategory props;
    const Object& place;
    std::string inThePan = "";
  };
  using enum RecipeAnimationCategory;
  // Salad is the only one made at its own point; the others use the cooking point. Burger and
  // omelette share motion and props and differ by the mesh alone.
  for (const Way& way :
       {Way{"burger", "GRILL", GRILL, top.CookPoint(), "meshes/kitchen/patty.json"},
        Way{"omelette", "GRILL", GRILL, top.CookPoint(), "meshes/food/omelette.json"},
        Way{"salad", "SALADS", SALADS, top.SaladPoint()}, Way{"fries", "FRIES", FRIES, top.CookPoint()},
        Way{"pizza", "DOUGH", DOUGH, top.CookPoint()}, Way{"soup", "BOIL", BOIL, top.CookPoint()}}) {
    auto order = Give(way.recipe, way.recipe);
    Run(1.5);
    EXPECT_EQ(Doing(cook), way.motion);
    EXPECT_LT(Distance(cook, way.place), 0.01f) << way.recipe;
    // Inactive props are skipped, so this also proves that those of the previous recipe have been
    // put away.
    EXPECT_THAT(top.Station().object().getAllBelow<CookAnimation>(Object::Inactive::Skip),
                ElementsAre(top.Station().PropsFor(way.props)));
    if (!way.inThePan.empty())
      EXPECT_EQ(top.Station().PropsFor(GRILL)->object().find("Food")->get<MeshView>()->mesh(), way.inThePan);
    RunUntil([&] { return order->IsCompleted(); });
    // Clears the pass before the next recipe, as no waiter does it here. With the order gone the
    // cook has to return to idling.
    scene().get<OrderPoint>()->PickUpOrder()->Destroy();
    Run(1);
    EXPECT_EQ(Doing(cook), "Idle");
  }
}

TEST_F(Kitchen, AShortIngredientCancelsTheFoodAndSpendsNothing) {
  OpenWith(2);
  SetStock("lettuce", 0);
  auto order = Give("salad", "salad");
  Run(0.7);
  EXPECT_EQ(order->Status, OrderStatus::Canceled);
  std::vector<std::string> heard;
  for (auto& signal : game.driver().takeSignals())
    if (signal.type.ends_with("IngredientEvent") || signal.type.ends_with("UsedEvent")) heard.push_back(signal.fields);
  EXPECT_THAT(heard, ElementsAre(testing::HasSubstr("lettuce"), testing::HasSubstr("lettuce")));
  Run(4);
  EXPECT_EQ(Doing(*scene().get<Cook>()), "Angry") << "until he can cook again";
}

TEST_F(Kitchen, BoostedStockCounts) {
  OpenWith(2);
  SetStock("bun", 0);
  // The plain stock is empty and the boosted one holds a single bun, which is enough for one
  // burger of the two.
  game.Get<IStockBoostStockController>().BoostStarted("bun", 1);
  auto order = Give("burger", "burger");
  Run(5);
  // An order counts as ready when one food was made; the missing one appears as null among the
  // prepared foods.
  EXPECT_EQ(order->Status, OrderStatus::Ready);
  EXPECT_THAT(order->GetPreparedFoods(), ElementsAre(order->Foods[0], nullptr));
}

TEST_F(Kitchen, TheBoostAndATutorialChangeHowLongADishTakes) {
  OpenWith(2);
  // Measures in game time from giving the order to its completion. With two cooks both burgers are
  // made side by side, so this is the time of one dish. The trays stay on the pass, so each call
  // uses up one more place.
  auto secondsToCook = [this] {
    double begun = game.driver().host().loop().clock().time();
    auto order = Give("burger", "burger");
    RunUntil([&] { return order->IsCompleted(); });
    return game.driver().host().loop().clock().time() - begun;
  };
  EXPECT_NEAR(secondsToCook(), 4, 0.1);
  game.Get<BoostTrials>().Start(BoostId::CookBoost);
  Run(4.2);  // his car
  EXPECT_NEAR(secondsToCook(), 2, 0.1);
  auto& tutorial = game.Get<SadTutorialSolutions>();
  tutorial.CookSpeedOverrideActive = true;
  // The boost is still running here, so 5 seconds instead of 2 shows that the override wins over
  // it.
  EXPECT_NEAR(secondsToCook(), 5, 0.1);
  tutorial.CookSpeedOverrideActive = false;
  game.Get<BoostTrials>().End(BoostId::CookBoost);
  Run(0.1);
  EXPECT_NEAR(secondsToCook(), 4, 0.1);
}

TEST_F(Kitchen, ADeliveryTakesOnePlaceIsCashedAndHoldsItsBoost) {
  OpenWith(2);
  auto coins = game.Balance("SC");
  game.Get<BoostTrials>().Start(BoostId::DeliveryBoost, 0);
  Run(1);
  ASSERT_EQ(Trays(), 1);
  // Kept by the test because the manager lets go of the order once it is delivered, while status
  // and foods are still needed below.
  auto order = game.Get<OrderManager>().Orders().at(0);
  // The offer stays open as long as the food is on its way and ends with the delivery, not when
  // the boost's own time is up.
  EXPECT_FALSE(game.Get<IBoostStarter>().IsOfferEnded(int(BoostId::DeliveryBoost)));

  RunUntil([&] { return order->Status == OrderStatus::Delivered; });
  Run(0.1);
  auto price =
      game.Get<RecipeContextAccessor>().Get(order->Foods[0]->Identifier).GetFinalOrderPriceWithBoosts(VipPrice::No);
  // No table is open, so the coins can only come from this delivery: the price of one dish times
  // the number of foods.
  EXPECT_FLOAT_EQ((game.Balance("SC") - coins).ToFloat(), price.Amount().ToFloat() * float(order->Foods.size()));
  EXPECT_THAT(game.Signals("DeliveryFoodServedEvent"), SizeIs(order->Foods.size()));
  EXPECT_EQ(Trays(), 0);
  EXPECT_TRUE(game.Get<IBoostStarter>().IsOfferEnded(int(BoostId::DeliveryBoost)));
}

TEST_F(Kitchen, ADeliveryWaitsForItsIngredientsAndIsCookedToTheLast) {
  OpenWith(2);
  // One bun for six burgers. The test adds no more, so the rest of the delivery has to wait until
  // the running restaurant has buns again.
  SetStock("bun", 1);
  Deliver(6);
  auto delivery = game.Get<OrderManager>().Orders().at(0);
  Run(2);
  // Soup needs no bun, so this order must be finished while the delivery is still waiting.
  auto guests = Give("soup", "soup");
  RunUntil([&] { return guests->IsCompleted(); });
  EXPECT_FALSE(delivery->IsCompleted());
  RunUntil([&] { return delivery->IsCompleted(); });
  // A guest's food is canceled when something is short, but a delivery is paid for, so not one of
  // its six may be missing.
  EXPECT_THAT(delivery->GetPreparedFoods(), testing::Each(testing::NotNull()));
}

TEST_F(Kitchen, WhatIsPaidForKeepsWhatItHasUntilTheRestIsThere) {
  OpenWith(3);
  SetStock("tomato", 0);
  // The pizza lacks tomatoes and cannot start, yet it keeps the only cheese. The cheeseburger,
  // given later, must therefore wait, while the plain burger beside it is cooked.
  SetStock("cheese", 1);
  Deliver(1, "pizza");
  auto delivery = game.Get<OrderManager>().Orders().at(0);
  auto guests = Give("cheeseburger", "burger");
  EXPECT_EQ(guests->Foods[0]->Status(), FoodStatus::InQueue) << "the cheese is the pizza's";
  EXPECT_EQ(guests->Foods[1]->Status(), FoodStatus::Cooking);
  RunUntil([&] { return delivery->IsCompleted() && guests->IsCompleted(); });
  EXPECT_TRUE(delivery->GetPreparedFoods().at(0));
}

TEST_F(Kitchen, AnOrderWithoutAPlaceHoldsUpNoOther) {
  OpenWith(1);
  auto points = scene().getAll<OrderPoint>();
  // Starts at 1 to leave a single place on the pass free. The soup would be next in turn for it.
  for (std::size_t i = 1; i < points.size(); ++i) Give("burger", "burger");
  auto placeless = Give("soup", "soup");
  RunUntil([&] { return Trays() == int(points.size()) - 1; });
  Deliver(1);  // takes the last place, ahead of its turn
  // The burgers are never picked up, so the soup gets its place only after the delivery has been
  // cooked and has left. If the waiting soup kept the cook from the delivery, neither would ever
  // finish.
  RunUntil([&] { return placeless->IsCompleted(); });
}

TEST_F(Kitchen, TraysThatComeLateTakeNoStatusBackAndGetTheirDishes) {
  OpenWith(2);
  Container& world = game.driver().container();
  // This pool exists but has not been filled yet, which is how trays look that are still loading.
  auto slowPool = world.make<zeph::AddressableDiPool<TrayModel>>(zeph::MemoryPoolSettings());
  auto& views = game.Get<OrderMonoPool>();
  // Injects all order views again with the slow pool in place of their own, while the rest of what
  // they use stays as in the game. It has to happen before the first order is given.
  for (OrderMono* view : scene().getAll<OrderMono>()) {
    view->Inject(*slowPool, game.Get<zeph::AddressableDiPool<DeliveryPackModel>>(),
                 world.make<zeph::TrackableAssetProvider>(), game.Get<const IVisualAccessor>(),
                 game.Get<RecipeContextAccessor>(), world.signals(), game.Get<OrderManager>(), views);
  }
  // One order is finished and one still cooking when the trays arrive, so both cases are tried
  // together.
  auto cooked = Give("burger", "burger");
  RunUntil([&] { return cooked->IsCompleted(); });
  auto cooking = Give("burger", "burger");
  Run(0.5);
  ASSERT_EQ(InOrders<TrayModel>(), 0);
  EXPECT_THAT(game.TakeFaults(), ElementsAre(testing::HasSubstr("PoolReady called before")));

  // Only now are trays loaded. The task is left to itself and finishes while the loop runs on.
  slowPool->CreatePool(game.Get<const IVisualAccessor>().GetOrderVisualData().trayPrefabAddress, views.object())
      .forget();
  Run(0.5);
  // Two orders with two foods each make four trays. Dishes lie only on the two of the finished
  // order, and neither status has been set back by the late arrival.
  EXPECT_EQ(InOrders<TrayModel>(), 4);
  EXPECT_EQ(InOrders<FoodModel>(), 2);
  EXPECT_EQ(cooked->Status, OrderStatus::Ready);
  EXPECT_EQ(cooking->Status, OrderStatus::Cooking);
}

TEST_F(Kitchen, NothingOfOneOrderLandsOnTheNext) {
  OpenWith(1);
  auto& views = game.Get<OrderMonoPool>();
  auto gone = std::make_shared<Order>(Order{1, {std::make_shared<Food>("soup"), std::make_shared<Food>("soup")}});
  // The view is spawned straight from the pool, without the order manager, so the test decides
  // when foods are done and when the view goes.
  OrderMono& view = views.Spawn(gone, [] {});
  gone->Foods[0]->CompletedSuccessfully();
  ASSERT_EQ(InOrders<TrayModel>(), 2u);
  ASSERT_EQ(InOrders<FoodModel>(), 0u) << "the dish is still loading";
  // Returned to the pool while the soup is still loading, so that the load ends after the view has
  // been given away.
  view.Destroy();
  auto next = std::make_shared<Order>(Order{2, {std::make_shared<Food>("pizza"), std::make_shared<Food>("pizza")}});
  // The test means something only if the pool hands out the very same view again.
  ASSERT_EQ(&views.Spawn(next, [] {}), &view);
  // The old order still reports after its view has moved on to the next one. Neither this dish nor
  // the one still loading may appear there, so two plates and no food are expected.
  gone->Foods[1]->CompletedSuccessfully();
  Run(1);
  EXPECT_THAT(view.object().getAllBelow<PlateModel>(), SizeIs(2));
  EXPECT_THAT(view.object().getAllBelow<FoodModel>(), IsEmpty());
}

TEST_F(Kitchen, OnTheTablePlatesShrinkAndLongOnesLieAcross) {
  OpenWith(2);
  auto order = Give("burger", "omelette");
  RunUntil([&] { return order->IsCompleted(); });
  OrderMono& view = *scene().get<OrderPoint>()->PickUpOrder();
  Object& top = *scene().get<Table>()->object().find("PlatePoint");
  view.PlaceFoodsOnTable(*top.find("PlatePoint1"), *top.find("PlatePoint2"));
  Run(1);
  auto trays = view.object().getAllBelow<TrayModel>();
  ASSERT_THAT(trays, SizeIs(2));
  EXPECT_LT(Distance(*trays[1], *top.find("PlatePoint2")), 0.01f);
  // The scale is on the tray's parent, the piece of the view that was moved to the plate point,
  // and not on the tray itself.
  EXPECT_FLOAT_EQ(trays[1]->object().parent()->localScale().x, 0.7f);
  // A dot product of 1 between unit vectors means the same direction: the burger's tray is turned
  // to the right of the view, the omelette's points forward.
  EXPECT_NEAR(glm::dot(trays[0]->object().forward(), view.object().right()), 1, 0.001);
  EXPECT_NEAR(glm::dot(trays[1]->object().forward(), view.object().forward()), 1, 0.001);
}

TEST_F(Kitchen, WithoutStaffTheFirstOfEachIsOffered) {
  OpenWith(0);
  Run(1);
  EXPECT_TRUE(game.Shows("CookPlus/" + plus));
  EXPECT_TRUE(game.Shows("WaiterPlus/" + plus));
}

// With guests

TEST_F(Service, AWaiterTakesTheOrderAndBringsItAndTheOrderListFollows) {
  ASSERT_THAT(scene().getAll<Waiter>(), SizeIs(1));
  ASSERT_THAT(scene().getAll<Cook>(), SizeIs(1));
  Waiter& waiter = *scene().get<Waiter>();
  // Starts with a motion that is never recorded, so that back() is valid from the first frame on.
  std::vector<std::string> motions{"Idle"};
  glm::vec3 place = waiter.object().position();
  auto followUntil = [&](std::string_view motion) {
    RunUntil([&] {
      // std::exchange stores the new place and returns the old one, so each frame is compared with
      // the one before it. A waiter who jumps more than 0.1 in a frame fails.
      EXPECT_LT(glm::distance(std::exchange(place, waiter.object().position()), waiter.object().position()), 0.1f);
      // Records a motion when it changes and leaves out idling, so the same motion before and
      // after a pause appears once.
      if (Doing(waiter) != "Idle" && Doing(waiter) != motions.back()) motions.emplace_back(Doing(waiter));
      return Doing(waiter) == motion;
    });
  };
  followUntil("TakeOrder");
  followUntil("WalkWithFood");
  EXPECT_THAT(motions, testing::IsSupersetOf({"WalkWithOrder", "TakeOrder", "Walk", "WalkWithFood"}));
  EXPECT_TRUE(waiter.object().getBelow<OrderMono>());

  game.Do("tap OrderButton");
  Run(0.4);
  EXPECT_THAT(game.Text("Rows/1"), testing::HasSubstr("#1"));
  // He has walked on during the run above without being watched, so the remembered place is
  // refreshed; otherwise the first step would look like a leap.
  place = waiter.object().position();
  followUntil("Idle");
  EXPECT_FALSE(waiter.object().getBelow<OrderMono>());
  EXPECT_FALSE(game.Shows("Rows/1"));
}

TEST_F(Service, AFreeWaiterFetchesATrayBeforeHeGoesToAWaitingTable) {
  PersistentStateData& save = BuyEverything(game.driver().world());
  save.persistentWaitersData.ownedAmount = 1;
  game.Restart();
  Waiter& waiter = *scene().get<Waiter>();
  auto trayWaits = [this] { return std::ranges::any_of(game.Get<OrderManager>().Orders(), &Order::IsCompleted); };
  // Both kinds of work have to be there at the same moment: he is still at a table while a
  // finished order stands on the pass.
  RunUntil([&] { return waiter.CurrentTable() && trayWaits(); });
  Table* table = waiter.CurrentTable();
  game.Get<WaiterDispatcher>().RequestWaiter(*table);  // so that one waits for sure
  RunUntil([&] { return waiter.CurrentTable() != table; });
  // Free again, he has the tray and the waiting table to choose from, and the tray must come
  // first.
  EXPECT_TRUE(waiter.CurrentOrderPoint());
}

TEST_F(Service, APurchaseBringsOneMoreAndThePlusWaitsForTheLevelAlone) {
  game.Do("console add-gold 50");
  game.Do("console purchase-cook");
  Run(3);
  auto cooks = scene().getAll<Cook>();
  ASSERT_THAT(cooks, SizeIs(2));
  EXPECT_LT(Distance(*cooks[1], cooks[1]->GetCounterTop().CookPoint()), 0.01f) << "he has walked in";
  // The sign for the second waiter stays hidden because the level is too low, whether or not there
  // is gold.
  EXPECT_FALSE(game.Shows("WaiterPlus/" + plus));

  // Reaching the next level would otherwise open its reward screen over the sign.
  HoldBackRewards(game);
  game.Do("console add-experience " + toText(game.Get<const EconomicData>().levelThresholds.at(1)));
  Run(1);
  EXPECT_TRUE(game.Shows("WaiterPlus/" + plus)) << "though he cannot be paid";
  EXPECT_TRUE(zeph::Registrator::KeyExists("WaiterPlus_W1"));

  game.Do("console add-gold 900");
  game.Do("console purchase-waiter");
  Run(1);
  auto waiters = scene().getAll<Waiter>();
  ASSERT_THAT(waiters, SizeIs(2));
  // Waiters are numbered from 0, so the second one is 1.
  EXPECT_EQ(waiters[1]->WaiterId(), 1);
  EXPECT_FALSE(game.Shows("WaiterPlus/" + plus));

  game.Restart();
  EXPECT_THAT(scene().getAll<Cook>(), SizeIs(2));
  EXPECT_THAT(scene().getAll<Waiter>(), SizeIs(2));
}

TEST_F(Kitchen, ACookMayGoInMidStep) {
  OpenWith(1);
  auto order = Give("salad", "salad");
  Cook& cook = *scene().getAll<Cook>().at(0);
  // The meal is done and he is just stepping back to his place, so a movement is still under way
  // when his object is destroyed.
  RunUntil([&] { return order->IsCompleted() && Doing(cook) == "Sidestep"; });
  cook.object().destroy();
  Run(1);  // no error is logged
  EXPECT_THAT(scene().getAll<Cook>(), IsEmpty());
}

TEST_F(Service, UnderTheJukeboxWaitersAreFasterAndDanceBetweenJobs) {
  game.driver().world().Data().StateData->level = 2;
  game.Get<BoostTrials>().Start(BoostId::JukeboxBoost);
  // The second waiter is hired after the music has started and must be as fast as the first.
  game.Do("console add-gold 900");
  game.Do("console purchase-waiter");
  auto waiters = scene().getAll<Waiter>();
  ASSERT_THAT(waiters, SizeIs(2));
  Run(2);
  // 3.5 is the ordinary speed and 1.5 the factor of the boost, which gives 5.25.
  for (Waiter* waiter : waiters) EXPECT_FLOAT_EQ(waiter->GetMovement().Follower().speed(), 3.5f * 1.5f);

  auto allDo = [&](std::string_view what) { return Doing(*waiters[0]) == what && Doing(*waiters[1]) == what; };
  // The order of the three waits matters: both dance, one carries food, and both dance again,
  // which shows that work interrupts the dance and does not end it.
  RunUntil([&] { return allDo("Dance"); });
  RunUntil([&] { return Doing(*waiters[0]) == "WalkWithFood"; });
  RunUntil([&] { return allDo("Dance"); });

  game.Get<BoostTrials>().End(BoostId::JukeboxBoost);
  // Gives the dancers time to leave the motion after the boost has ended; the speed must be back
  // to normal as well.
  Run(1.2);
  for (Waiter* waiter : waiters) {
    EXPECT_NE(Doing(*waiter), "Dance");
    EXPECT_FLOAT_EQ(waiter->GetMovement().Follower().speed(), 3.5f);
  }
}

}  // namespace
}  // namespace ladle::world
