/*
 * Lets guests visit a running restaurant and checks their whole course: queueing, sitting down,
 * being served or let down, paying, tipping and leaving. Tests step the game's loop frame by
 * frame, either for a fixed time or until a signal is heard, and then read balances, animation
 * states and positions from the live scene. Shortages and special menus are made by writing
 * straight into the saved state, which the running game shares. Where a test needs another setup
 * from the first frame on, it changes that state and restarts. The long walking tests sample
 * positions over thousands of frames and judge distances between people, tables and staff.
 */
#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <vector>

#include <glm/geometric.hpp>
#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "engine/motion/animator.hpp"
#include "engine/world/path_walker.hpp"
#include "game/agents/elbow_room.hpp"
#include "game/boosts/offers/boost_trials.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/service/customer_spawn_loop_system.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/service_sim/guests/cashier.hpp"
#include "game/service_sim/guests/customer.hpp"
#include "game/service_sim/guests/customer_model.hpp"
#include "game/service_sim/guests/customer_queue.hpp"
#include "game/service_sim/guests/table.hpp"
#include "game/service_sim/orders/order_creator.hpp"
#include "game/world_core/interfaces/controllers/stock_controller.hpp"
#include "kernel/contains.hpp"
#include "kernel/signals.hpp"
#include "support/bought_restaurant.hpp"
#include "support/popups.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

struct Guests : testing::Test {
  RunningGame game{{.tutorials = Tutorials::Off}};

  Scene& scene() { return game.driver().world().WorldScene(); }
  SignalBus& bus() { return game.driver().container().signals(); }
  // This is the live state and no copy, so what a test writes here is what the running game reads.
  PersistentStateData& save() { return *game.driver().world().Data().StateData; }
  Loop& loop() { return game.driver().host().loop(); }
  float Coins() { return game.Balance("SC").ToFloat(); }
  // The price holds for the moment of the call, since boosts are part of it, and for ordinary
  // guests, not VIPs.
  float PriceOf(const std::string& recipe) {
    return game.Get<RecipeContextAccessor>().Get(recipe).GetFinalOrderPriceWithBoosts(VipPrice::No).Amount().ToFloat();
  }

  /// With `eachFrame` before every frame.
  template <class Signal>
  Signal Await(const std::function<void()>& eachFrame = [] {}) {
    // Waits at most 5400 frames, which is 90 seconds at sixty frames a second. If the signal never
    // comes, value() throws on the empty optional and the test fails there. If several come within
    // one frame, the last one is returned. A signal fired before the call is not seen.
    std::optional<Signal> heard;
    Subscription listening = bus().on<Signal>([&](const Signal& signal) { heard = signal; });
    for (int frame = 0; frame < 60 * 90 && !heard; ++frame) {
      eachFrame();
      loop().frame();
    }
    return heard.value();
  }
  std::vector<Customer*> Parties() {
    std::vector<Customer*> parties;
    // Inactive children are passed over, so parties that are not in the restaurant at the moment
    // do not count.
    for (auto& party : game.driver().container().get<Object>("CustomerParent").children())
      if (party->isActive()) parties.push_back(party->get<Customer>());
    return parties;
  }
  /// What the people at the tables are doing.
  std::multiset<std::string_view> Doings() {
    // A multiset keeps the names sorted, so expectations list them alphabetically, whatever the
    // order of the parties: "CantEat" stands before "Eat".
    std::multiset<std::string_view> doings;
    for (Customer* party : Parties())
      for (CustomerModel* model : party->Models())
        if (party->OnTable()) doings.insert(model->object().get<Animator>()->stateName());
    return doings;
  }
  // Sets the stock once. To hold it there against deliveries or use, a test passes this to Await,
  // which repeats it before every frame.
  void KeepBunsAt(int amount) { save().persistentProductData.Require("bun")->ownedAmount = amount; }
  // Reads exactly the first two foods, so the order must have at least two.
  static std::vector<std::string> Recipes(const Order& order) {
    return {order.Foods[0]->Identifier, order.Foods[1]->Identifier};
  }
};

TEST_F(Guests, ANewGameEarnsByItselfAndTellsOfAVisitInOrder) {
  float before = Coins();
  // Throws away the signals of the start, so the list compared at the end begins with this visit.
  game.driver().takeSignals();
  Await<TableServedEvent>();
  // Payment comes when the meal is over, so just before that the balance must be untouched.
  loop().run(4.9);
  EXPECT_EQ(Coins(), before) << "they are still eating";
  EXPECT_THAT(Doings(), ElementsAre("Eat", "Eat"));
  EXPECT_EQ(Await<TableEmptiedEvent>().SuccessRatio, 1);
  // Both guests of the party had a burger, and each pays for one.
  EXPECT_NEAR(Coins() - before, 2 * PriceOf("burger"), 0.001);

  std::vector<std::string> expected{"CustomerOnTableEvent",  "ProductUsedEvent",     "RecipeCookedEvent",
                                    "ProductUsedEvent",      "RecipeCookedEvent",    "CustomerServedEvent",
                                    "ScoreDataChangeSignal", "CustomerServedEvent",  "ScoreDataChangeSignal",
                                    "TableServedEvent",      "CurrencyChangedEvent", "CurrencyChangedEvent",
                                    "CustomerReactionEvent", "TableEmptiedEvent"},
      told;
  for (auto& [type, fields] : game.driver().takeSignals()) {
    // Cuts a qualified type name down to what follows its last dot, plus or colon. Without any of
    // these, find_last_of gives npos, and npos + 1 is 0, so the whole name stays.
    std::string name = type.substr(type.find_last_of(".+:") + 1);
    // Signals missing from the list above are ignored, and so are those that mention XP; the
    // remaining ones must match in order and in number.
    if (contains(expected, name) && fields.find("\"XP\"") == std::string::npos) told.push_back(name);
  }
  EXPECT_EQ(told, expected);
}

TEST_F(Guests, TipsWaitInTheJarForATap) {
  EXPECT_FALSE(game.Sees("Take"));
  for (int visit = 0; visit < 2; ++visit) {
    Await<TableEmptiedEvent>();
    // The meal is already paid here, so the difference measured below is the tip alone: for two
    // burgers, a fifth of the price of one.
    float before = Coins();
    loop().run(1);
    game.Do("tap Take");
    loop().run(0.2);
    EXPECT_NEAR(Coins() - before, 0.2f * PriceOf("burger"), 0.001);
    EXPECT_FALSE(game.Sees("Take"));
    EXPECT_EQ(game.Get<Cashier>().object().find("Cashier")->get<Animator>()->stateName(), "Checkout");
  }
}

TEST_F(Guests, TipsStayInTheJarWhereverThePlayerGoes) {
  game.Do("console skip-missions 12");
  // An order of 2000 burgers fills the jar far beyond what passing guests could add.
  game.Get<Cashier>().CashOrder(FoodList(2000, std::make_shared<Food>("burger")));
  const zeph::BigNum tips = game.Get<Cashier>().TotalTip();
  for (const char* command : {"away 10", "put-away 400", "console switch-world ItalyWorld"}) {
    game.Do(command);
    game.Do("run 8");
    // Only the last command leaves the restaurant, so only that one needs the way back before the
    // jar is looked at.
    if (std::string(command).starts_with("console")) game.Do("console switch-world USWorld");
    game.Do("run 8");
    // Not an exact comparison, because guests may have tipped in the meantime.
    EXPECT_GE(game.Get<Cashier>().TotalTip(), tips) << command;
  }
  const zeph::BigNum before = game.Balance("SC");
  game.Do("tap Take");
  EXPECT_GE(game.Balance("SC"), before + tips);
  game.Restart();
  // What was taken must not come back with the saved state. New tips may have come in, so the jar
  // need not be empty.
  EXPECT_LT(game.Get<Cashier>().TotalTip(), tips);
}

TEST_F(Guests, TheJarHasALimitOnlyWhenTheMakersSaySo) {
  // The list holds the same Food two thousand times, which is enough because only the tip for it
  // matters here.
  FoodList feast(2000, std::make_shared<Food>("burger"));
  game.Get<Cashier>().CashOrder(feast);
  EXPECT_GT(game.Get<Cashier>().TotalTip().ToFloat(), 500);
  loop().run(1);
  game.Do("tap Take");
  // The first half showed more than 500 in the jar without this setting. After the restart the
  // same feast must stop at exactly 500.
  game.Do("remote limit_tip true");
  game.Restart();
  loop().run(0.1);
  game.Get<Cashier>().CashOrder(feast);
  EXPECT_EQ(game.Get<Cashier>().TotalTip().ToFloat(), 500);
}

TEST_F(Guests, WhoGetsHalfPaysHalf) {
  float before = Coins();
  KeepBunsAt(10);
  // The first bun has been used when this returns. From then on the stock is emptied before every
  // frame, so the second guest's burger cannot be made.
  Await<ProductUsedEvent>();
  auto served = Await<TableServedEvent>([&] { KeepBunsAt(0); });
  EXPECT_EQ(std::pair(served.servedCustomerCount, served.failedCustomerCount), std::pair(1, 1));
  loop().run(1);
  EXPECT_THAT(Doings(), ElementsAre("CantEat", "Eat"));
  // One of two guests was served, which gives a ratio of 0.5, one burger paid and no reaction in
  // either direction.
  EXPECT_EQ(Await<TableEmptiedEvent>().SuccessRatio, 0.5f);
  EXPECT_NEAR(Coins() - before, PriceOf("burger"), 0.001);
  EXPECT_THAT(game.Signals("CustomerReactionEvent"), IsEmpty());
}

TEST_F(Guests, WhoGetsNothingLeavesAngry) {
  float before = Coins();
  // The buns are gone from the first frame on, so neither guest is served and the party ends in an
  // unhappy reaction instead of a payment.
  EXPECT_FALSE(Await<CustomerReactionEvent>([&] { KeepBunsAt(0); }).IsHappy);
  EXPECT_EQ(Coins(), before);
  EXPECT_THAT(game.Signals("TableServedEvent"), IsEmpty());
  Await<CustomerOnTableEvent>();  // the next
}

TEST_F(Guests, AnEmptyMenuEndsTheVisitAndFreesTheWaiter) {
  save().recipesAtDeck.clear();
  // The second round is the proof that table and waiter were released after the first. Two failed
  // visits still leave just one fault in the log.
  for (int visit = 0; visit < 2; ++visit) EXPECT_EQ(Await<TableEmptiedEvent>().SuccessRatio, 0);
  EXPECT_THAT(game.TakeFaults(), ElementsAre(HasSubstr("no unlocked recipe")));
}

TEST_F(Guests, AFullLineTurnsAwayAndANewTableTakesOnlyItsHead) {
  // Without a waiter nobody is ever served, so the first party keeps the only table and the others
  // pile up in the line.
  save().persistentWaitersData.ownedAmount = 0;
  game.Restart();
  auto& queue = game.Get<CustomerQueue>();
  // Finds the party that has arrived within a hundredth of a unit of a queue point, or null if
  // nobody stands there.
  auto standingOn = [&](int index) -> Customer* {
    for (Customer* party : Parties())
      if (glm::distance(party->object().position(), queue.GetQueuePoint(index)->position()) < 0.01f) return party;
    return nullptr;
  };
  loop().run(45);
  game.Get<CustomerSpawnLoopSystem>().SetSpawnerState(false);
  // No new parties come now, and those already turned away get time to leave.
  loop().run(40);
  ASSERT_TRUE(queue.IsFull());
  // A full line plus the party that sits at the table.
  ASSERT_THAT(Parties(), SizeIs(queue.Size() + 1));

  // Of three requests at a full line only one is let in. That party finds no place and is gone
  // again 25 seconds later, which also removes its key from the registrator.
  for (int request = 0; request < 3; ++request) bus().fire(CustomerSpawnRequestEvent{-1, 4, "Latecomer"});
  loop().run(1);
  EXPECT_THAT(Parties(), SizeIs(queue.Size() + 2)) << "one still comes";
  EXPECT_TRUE(zeph::Registrator::KeyExists("Latecomer"));
  loop().run(25);
  EXPECT_THAT(Parties(), SizeIs(queue.Size() + 1));
  EXPECT_FALSE(zeph::Registrator::KeyExists("Latecomer"));

  // Remembered before the table is bought, so that it can be told who moved where: the head sits
  // down, the second takes his place, and the last point is left free.
  Customer *head = standingOn(0), *second = standingOn(1);
  game.Do("console purchase-table 1");
  loop().run(6);
  EXPECT_TRUE(head->OnTable());
  EXPECT_EQ(standingOn(0), second);
  EXPECT_NEAR(glm::dot(second->object().forward(), queue.GetQueuePoint(0)->forward()), 1, 0.001);
  EXPECT_EQ(standingOn(queue.Size() - 1), nullptr);
}

TEST_F(Guests, ABoughtTableDropsInAndThePlusWaitsForTheLevel) {
  // Looks the table up anew on each call, so it also works after the Restart below, when the scene
  // has been built again.
  auto table = [&](int id) -> Object& { return scene().getAll<Table>().at(std::size_t(id))->object(); };
  // The sign has to be visible and also stand within one unit of the given table, because the same
  // sign moves from table to table.
  auto plusIsOver = [&](int id) {
    Object& plus = *table(0).find("../../../TablePlus");
    return game.Sees("TablePlus/Sign/Plus/Face/Pop/Buy") && glm::distance(plus.position(), table(id).position()) < 1;
  };
  loop().run(4);
  // Belongs to the present scene and is read only before the restart. The ground under a table is
  // walkable until the table is bought and blocked afterwards.
  const PathGrid* ground = &scene().part<Ground>().grid();
  EXPECT_TRUE(plusIsOver(1));
  EXPECT_FALSE(table(1).find("Stand")->isActive());
  EXPECT_TRUE(ground->isGround(table(1).position()));

  game.Do("console add-gold 1000");
  game.Do("console purchase-table 1");
  loop().run(0.1);
  // A tenth of a second after the purchase the table is still in the air; a second later it stands
  // on the floor.
  EXPECT_GT(table(1).find("Stand/Look")->position().y, 1);
  loop().run(1);
  EXPECT_EQ(table(1).find("Stand/Look")->position().y, 0);
  EXPECT_FALSE(ground->isGround(table(1).position()));
  EXPECT_TRUE(plusIsOver(2));

  game.Do("console purchase-table 2");
  loop().run(1);
  // The next table needs a higher level, so the sign shows at neither place until the experience
  // is added below.
  EXPECT_FALSE(plusIsOver(2) || plusIsOver(3));
  game.Restart();
  EXPECT_EQ(table(2).find("Stand/Look")->position().y, 0) << "it only drops once";
  HoldBackRewards(game);
  game.Do("console add-experience " + std::to_string(game.driver().world().Data().EconomicData->levelThresholds.at(1)));
  loop().run(1);
  EXPECT_TRUE(plusIsOver(3));
}

TEST_F(Guests, AMealGoesOnWhileItsTableIsRedecoratedButWithoutConfetti) {
  Object& coins = *scene().get<Table>()->object().find("Coins");
  Await<TableEmptiedEvent>();
  // An ordinary meal leaves its coins in sight, which is the contrast to the redecorated one
  // below.
  EXPECT_TRUE(coins.isActive());
  Await<TableServedEvent>();
  game.Do("console switch-decoration-mode");
  game.Do("console wear-skin tables 2");
  EXPECT_GT(Await<TableEmptiedEvent>().SuccessRatio, 0);
  EXPECT_FALSE(coins.isActive());
}

TEST_F(Guests, TheyDanceToTheJukeboxUntilTheyEat) {
  Await<CustomerOnTableEvent>();
  // The music starts while the guests are already seated and waiting, so they have to change what
  // they are doing.
  game.Get<BoostTrials>().Start(BoostId::JukeboxBoost);
  Await<RecipeCookedEvent>();
  EXPECT_THAT(Doings(), ElementsAre("Rithm", "Rithm"));
  Await<TableServedEvent>();
  loop().run(1);
  EXPECT_THAT(Doings(), ElementsAre("Eat", "Eat"));
  game.Get<BoostTrials>().End(BoostId::JukeboxBoost);
  loop().run(1);
  EXPECT_THAT(Doings(), ElementsAre("Eat", "Eat")) << "though the music has ended";
}

TEST_F(Guests, SpecialGuestsOrderByTheirOwnRules) {
  // The menu is written into the state that BuyEverything returns, and the restart then builds the
  // restaurant from it.
  BuyEverything(game.driver().world()).recipesAtDeck = {"burger", "pizza", "soup", "salad"};
  game.Restart();
  auto& creator = game.Get<OrderCreator>();
  auto vip = creator.GetNewVIPOrder(2);
  EXPECT_THAT(Recipes(*vip), ElementsAre("pizza", "salad"));
  EXPECT_EQ(vip->ID, 1);
  // Both kinds of order draw their numbers from one sequence, so the VIP order has 1 and this one
  // 2.
  EXPECT_EQ(creator.GetNewOrder(2)->ID, 2);

  // Puts a recipe on its last level, after which it can no longer be improved. Gourmets are then
  // offered the recipes that still can.
  auto finish = [&](const std::string& recipe) {
    save().persistentRecipeData.Require(recipe)->currentLevelState =
        game.Get<RecipeContextAccessor>().Get(recipe).LevelStateCount();
  };
  finish("burger");
  finish("soup");
  // Repeated because the choice may vary; ten orders in a row have to obey the rule.
  for (int i = 0; i < 10; ++i)
    EXPECT_THAT(Recipes(*creator.GetNewGourmetOrder(2)), testing::UnorderedElementsAre("pizza", "salad"));
  finish("pizza");
  for (int i = 0; i < 10; ++i) {
    const auto recipes = Recipes(*creator.GetNewGourmetOrder(2));
    ASSERT_THAT(recipes, SizeIs(2));
    EXPECT_EQ(recipes[0], "salad") << "the only one that can get better";
    EXPECT_NE(recipes[1], "salad");
  }
}

TEST_F(Guests, NobodyLeapsSlidesOrWalksThroughATableOrHisPartner) {
  BuyEverything(game.driver().world());
  game.Restart();
  auto tables = scene().getAll<Table>();
  // Holds the place of each guest in the previous frame, and the map below how many frames in a
  // row he has moved without walking.
  std::map<CustomerModel*, glm::vec3> last;
  std::map<CustomerModel*, int> slid;
  int merged = 0;
  // Stops at the first failing frame, or one fault would be reported thousands of times.
  for (int frame = 0; frame < 60 * 80 && !HasFailure(); ++frame) {
    loop().frame();
    std::map<CustomerModel*, glm::vec3> now;
    for (Customer* party : Parties()) {
      merged += glm::distance(party->Models()[0]->object().position(), party->Models()[1]->object().position()) < 0.3f;
      for (CustomerModel* model : party->Models()) {
        // Guests who are still small are left out of this frame's places too, so growing to full
        // size somewhere else does not count as a leap.
        if (model->object().localScale().x < 0.5f) continue;  // comes or goes
        glm::vec3 place = now[model] = model->object().position();
        float step = frame > 1 && last.contains(model) ? glm::distance(place, last[model]) : 0;
        // At sixty frames a second, 0.11 a frame is 6.6 units a second.
        EXPECT_LT(step, 0.11f) << "a leap at " << place.x << ", " << place.z;
        bool isOnFoot = model->object().get<Animator>()->stateName() == "Walk" || place.y > 0;
        // The count starts again with any frame in which he stands, walks or is off the floor. Two
        // sliding frames in a row are let pass, the third fails.
        slid[model] = step > 0.005f && !isOnFoot ? slid[model] + 1 : 0;
        EXPECT_LT(slid[model], 3) << "sliding at " << place.x << ", " << place.z;
        for (Table* table : tables) EXPECT_GT(glm::distance(place, table->object().position()), 1.33f);
      }
    }
    last = std::move(now);
  }
  // Partners may cross now and then, but for less than a second of frames in total over all
  // parties.
  EXPECT_LT(merged, 60) << "frames";
  // Guards against an empty success: enough visits must have taken place for the checks above to
  // mean something.
  EXPECT_GT(game.Signals("TableEmptiedEvent").size(), 8u);
}

TEST_F(Guests, PartiesPassEachOtherInTheDoorway) {
  BuyEverything(game.driver().world());
  game.Restart();
  const glm::vec3 door(3.5f, 0, -12.5f);
  int meetings = 0, overlaps = 0;
  for (int frame = 0; frame < 60 * 100; ++frame) {
    loop().frame();
    std::vector<std::pair<Customer*, glm::vec3>> people;
    for (Customer* party : Parties())
      for (CustomerModel* model : party->Models())
        if (glm::distance(model->object().position(), door) < 2.5f)
          people.emplace_back(party, model->object().position());
    for (auto& [party, place] : people) {
      for (auto& [others, othersPlace] : people) {
        // Comparing the addresses drops pairs from the same party and counts each pair from
        // different parties once instead of twice.
        if (party >= others) continue;
        meetings += glm::distance(place, othersPlace) < 1.5f;
        overlaps += glm::distance(place, othersPlace) < 0.5f;
      }
    }
  }
  // Without many meetings the share of overlaps below would prove nothing. An overlap is also a
  // meeting, and at most one in a hundred may be one.
  EXPECT_GT(meetings, 1000);
  EXPECT_LT(overlaps, meetings / 100);
}

TEST_F(Guests, PeopleMakeWayForWaitersAndTheInspector) {
  BuyEverything(game.driver().world());
  game.Restart();
  game.Do("console add-currency DT 5");  // he only asks for what can be paid
  game.Do("console send-inspector");
  std::map<std::string, int> meetings, overlaps;
  for (int frame = 0; frame < 60 * 100; ++frame) {
    loop().frame();
    std::vector<std::pair<std::string, glm::vec3>> staff, people;
    for (const ElbowRoom* one : ElbowRoom::AllOf(scene()))
      if (const Object& model = *one->object().find("Model"); model.isActive())
        staff.emplace_back(one->Room() > 1.3f ? "inspector" : "waiter", model.position());
    // Staff must avoid each other as well as the guests, so they stand in both lists and two of
    // them are counted from either side.
    people = staff;
    for (Customer* party : Parties())
      for (CustomerModel* model : party->Models())
        if (!party->OnTable()) people.emplace_back("guest", model->object().position());
    for (auto& [who, place] : staff) {
      for (auto& [whom, otherPlace] : people) {
        const float apart = glm::distance(place, otherPlace);
        if (apart == 0) continue;  // himself
        meetings[who] += apart < 1.8f;
        // The inspector needs a wider berth than a waiter, so he counts as overlapped from 0.75
        // instead of 0.6.
        overlaps[who] += apart < (who == "inspector" ? 0.75f : 0.6f);
      }
    }
  }
  for (auto* who : {"inspector", "waiter"}) {
    RecordProperty(std::string(who) + "_overlaps", overlaps[who]);
    EXPECT_GT(meetings[who], 500) << who;
    EXPECT_LT(overlaps[who], meetings[who] / 50) << who;
  }
}

TEST_F(Guests, TheFirstTableOpensTheirSpotForDecorating) {
  EXPECT_TRUE(game.Get<UnlockAccessor>().IsDecorationSpotUnlocked("tables"));
  EXPECT_FALSE(game.Get<UnlockAccessor>().IsDecorationSpotUnlocked("lamps"));
}

TEST_F(Guests, EveryPlaceForPeopleCanBeReached) {
  BuyEverything(game.driver().world());
  game.Restart();
  loop().run(4);
  std::vector<Ref<Object>> places;
  for (Table* table : scene().getAll<Table>()) places.insert(places.end(), {table->Entrance(), table->WaiterPoint()});
  for (auto* name : {"EntryPoints", "ExitPoints", "RestaurantExitPoints", "QueueIsFullExitPoints",
                     "CustomerQueuePoints", "WaiterPoints", "WaiterWaitingPoints", "DancePoints"}) {
    for (auto& place : scene().roots().at(0)->find("Places")->find(name)->children()) places.emplace_back(*place);
  }
  const PathGrid& ground = scene().part<Ground>().grid();
  std::vector<glm::vec3> way;
  for (auto& place : places) {
    // The path starts where the line of guests begins, and its last point must be the place
    // itself, not merely the nearest free spot.
    ASSERT_TRUE(ground.findPath(game.Get<CustomerQueue>().Entrance()->position(), place->position(), way));
    EXPECT_LT(glm::distance(way.back(), place->position()), 0.001f) << place->path() << "\n" << ground.text();
  }
}

TEST_F(Guests, TheGameClosesAtAnyMomentOfAVisit) {
  // Each moment is counted from the previous restart. Nothing is expected explicitly; the test
  // passes if closing and starting again goes through at all these stages.
  for (double moment : {0.0, 0.3, 4.2, 7.5, 20.0, 23.0, 27.0}) {
    loop().run(moment);
    game.Restart();
  }
}

}  // namespace
}  // namespace ladle::world
