#include <map>

#include <glm/glm.hpp>
#include <gmock/gmock.h>

#include "app/driver/keys.hpp"
#include "engine/motion/animation_queue.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/scene.hpp"
#include "engine/view/mesh_view.hpp"
#include "game/boosts/offers/boost_offer_generator.hpp"
#include "game/boosts/offers/boost_trials.hpp"
#include "game/boosts/offers/offer_request_prompter.hpp"
#include "game/boosts/offers/paid_boosts.hpp"
#include "game/boosts/shows/boosted_car.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/production/street/casual_cars.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/camera.hpp"
#include "game/world_core/interfaces/controllers/stock_boost_stock_controller.hpp"
#include "kernel/random.hpp"
#include "kernel/signals.hpp"
#include "support/bought_restaurant.hpp"
#include "support/popups.hpp"
#include "support/second_world.hpp"

namespace ladle::world {
namespace {

using namespace testing;
using enum BoostStateEnum;
using enum BoostId;

constexpr std::array withShows{CookBoost, VIPBoost, GourmetBoost, JukeboxBoost, StockBoost};

struct Shows : Test {
  enum class Bought { Nothing, VipTable, All };

  void Begin(Bought bought = Bought::All, Driver::Settings settings = {.tutorials = Tutorials::Off}) {
    game = std::make_unique<RunningGame>(settings);
    if (bought == Bought::All) BuyEverything(game->driver().world());
    game->driver().world().Data().StateData->persistentVIPBoostData.isUnlocked = bought != Bought::Nothing;
    Restart();
  }
  /// Only the test makes offers.
  void Restart() {
    listening.clear();
    states.clear();
    RestartUngreeted(*game, 0);
    HoldBackRewards(*game);
    Get<BoostOfferGeneratorSystem>().Dispose();
    Get<EconomyContextAccessor>().Get("BT").AddCurrency(5);
    for (BoostId id : withShows) {
      listening += ListenToBoost(Get<IBoostRegistrator>(), id,
                                 {BoostWaitingForCondition, BoostPreparingToOffer, BoostOffered, BoostOfferAccepting,
                                  BoostActive, BoostDeactivating, BoostOfferRejecting, BoostEnded},
                                 {.started = [this, id](BoostStateEnum state, auto&) { states[id] = state; }});
    }
  }
  template <class T>
  T& Get() {
    return game->Get<T>();
  }
  void Offer(BoostId id) {
    if (id == StockBoost) {
      ProductAccessor& bun = Get<ProductContextAccessor>().Get("bun");
      bun.SpendIngredient(bun.OwnedAmount());
    }
    Get<BoostTrials>().Offer(std::string(enumName(id)));
  }
  /// Answers the seconds that it took.
  double RunUntil(const std::function<bool()>& isDone, double most = 120) {
    double passed = 0;
    for (; !isDone() && passed < most; passed += 0.25) game->Do("run 0.25");
    EXPECT_TRUE(isDone()) << PrintToString(states);
    return passed;
  }
  double RunUntil(BoostId id, BoostStateEnum state) {
    return RunUntil([=, this] { return states[id] == state; });
  }
  void Accept(BoostId id) {
    RunUntil(id, BoostOffered);
    Get<OfferOfferedStateDelayerSystem>().AcceptBoost(id);
  }
  bool IsCameraFree() { return Get<ICameraController>().IsFollowing(nullptr); }
  Object& Find(const std::string& key) { return theOneMeantBy(key, shownObjects(game->driver().host()), "to see"); }
  void ExpectNobodyLeft() {
    for (auto* key : {"Way/Car", "boosted-cook", "vip-pair", "gourmet", "truckman", "disco/Show", "Ghost"})
      EXPECT_FALSE(game->Shows(key)) << key;
    EXPECT_TRUE(IsCameraFree());
  }

  std::unique_ptr<RunningGame> game;
  std::map<BoostId, BoostStateEnum> states;
  Subscriptions listening;
};

TEST_F(Shows, TheVipTableIsBoughtByTouchAndStays) {
  Begin(Bought::Nothing);
  game->Do("console add-gold 50000");
  Get<ICameraController>().SetTrackingTarget(Find("VIP table"), {LockCamera::No, 15});
  game->Do("run 3");
  Get<ICameraController>().StopForcedTracking(KeepLockedZoom::Yes);
  EXPECT_FALSE(game->Shows("vip-table/Rug"));
  game->Tap("VIPTablePlus/Sign/Plus/Face/Pop/Buy");
  game->Tap("Body/Unlock");
  game->Do("run 301");
  game->Tap("Tick/Take");
  game->Do("run 2");
  for (int start = 0; start < 2; ++start, Restart()) {
    EXPECT_TRUE(game->Shows("vip-table/Rug"));
    EXPECT_FALSE(game->Shows("Cloth") || game->Sees("VIPTablePlus/Sign/Plus/Face/Pop/Buy"));
  }
}

TEST_F(Shows, AnOfferWaitsForItsCarAndOneThatTimesOutLeavesNobodyBehind) {
  Begin();
  for (BoostId id : withShows) Offer(id);
  EXPECT_NEAR(RunUntil(CookBoost, BoostOffered), 4, 0.3);
  for (BoostId id : {VIPBoost, StockBoost}) RunUntil(id, BoostOffered);
  game->Do("run 1");
  for (auto* key : {"boosted-cook", "vip-pair", "gourmet", "truckman"}) EXPECT_TRUE(game->Shows(key)) << key;
  RunUntil(CookBoost, BoostOfferRejecting);
  EXPECT_GT(RunUntil(CookBoost, BoostEnded), 3.7);
  for (BoostId id : withShows) RunUntil(id, BoostEnded);
  game->Do("run 25");
  ExpectNobodyLeft();
}

TEST_F(Shows, VipsPayTheirOwnPricesAndOnlyTheFirstAreFollowed) {
  Begin(Bought::VipTable);
  for (bool isFirst : {true, false}) {
    Offer(VIPBoost);
    RunUntil(VIPBoost, BoostOffered);
    game->Do("run 1");
    game->Tap("Sides/Offers/VipOffer");
    const std::string promised = game->Text("Stage/Purse/Text");
    game->Tap("Buttons/Ticket");
    EXPECT_EQ(Get<ICameraController>().IsFollowing(&Find("vip-pair")), isFirst);

    zeph::BigNum owed;
    Subscriptions watching;
    watching += Get<SignalBus>().on<CustomerServedEvent>([&](const CustomerServedEvent& event) {
      if (event.type == CustomerType::VIP)
        owed = owed + Get<RecipeContextAccessor>()
                          .Get(event.servedRecipeIdentifier)
                          .GetFinalOrderPriceWithBoosts(VipPrice::Yes)
                          .Amount();
    });
    RunUntil([&] { return owed > zeph::BigNum(); });
    EXPECT_EQ(owed.GetReadableName(), promised);
    EXPECT_EQ(Get<ICameraController>().IsFollowing(&Find("vip-table")), isFirst);
    zeph::BigNum before;
    bool isPaid = false;
    RunUntil([&] {
      zeph::BigNum now = game->Balance("SC"), missing = owed - (now - std::exchange(before, now));
      return isPaid |= missing.Abs() < owed * 0.01;
    });
    RunUntil(VIPBoost, BoostEnded);
    ExpectNobodyLeft();
  }
}

TEST_F(Shows, TheGourmetOffersWhatHeHasTastedAndItsUpgradesAreCheaperForAWhile) {
  Begin();
  for (int visit = 0; visit < 2; ++visit) {
    GourmetOfferedEvent offer;
    auto watching = Get<SignalBus>().on<GourmetOfferedEvent>([&](const GourmetOfferedEvent& event) { offer = event; });
    Offer(GourmetBoost);
    RunUntil(GourmetBoost, BoostOffered);
    ASSERT_THAT(offer.FoodAccessors, SizeIs(2));
    RecipeAccessor& chosen = *offer.FoodAccessors[0];
    zeph::BigNum price = chosen.GetCurrentUpgradePrice().Amount();
    Get<SignalBus>().fire(GourmetOfferAcceptedEvent{{chosen.Identifier()}});
    Accept(GourmetBoost);
    RunUntil(GourmetBoost, BoostActive);
    EXPECT_LT(chosen.GetCurrentUpgradePrice().Amount(), price);
    EXPECT_FALSE(offer.FoodAccessors[1]->IsBoosted());
    Get<BoostTrials>().End(GourmetBoost);  // so that he is called again on his way home
    RunUntil(GourmetBoost, BoostEnded);
    EXPECT_EQ(chosen.GetCurrentUpgradePrice().Amount(), price);
  }
}

TEST_F(Shows, AGourmetWhoHasNothingToSellGoesWithoutAWord) {
  Begin();
  for (auto& recipe : game->driver().world().Data().StateData->persistentRecipeData)
    recipe.currentLevelState = Get<RecipeContextAccessor>().Get(recipe.identifier).LevelStateCount();
  Offer(GourmetBoost);
  RunUntil(GourmetBoost, BoostEnded);
  EXPECT_THAT(game->Signals("GourmetOfferedEvent"), IsEmpty());
}

TEST_F(Shows, TheCookPacesTheWholeRowAndLeavesATrail) {
  Begin();
  Offer(CookBoost);
  Accept(CookBoost);
  Object& cook = Find("boosted-cook");
  RunUntil([&] { return cook.position().x > 8.4f && cook.position().z > 5; });
  EXPECT_NEAR(RunUntil([&] { return cook.position().x < -8.3f; }), 6 * 0.7, 0.6);
  EXPECT_THAT(cook.scene().roots(), Contains(Pointee(Property(&Object::name, "Ghost"))));
  Get<BoostTrials>().End(CookBoost);
  RunUntil(CookBoost, BoostEnded);
  ExpectNobodyLeft();
}

TEST_F(Shows, ACrateComesWithTheTruckmanOutlivesTheGameAndGoesWhenEmpty) {
  Begin();
  Offer(StockBoost);
  Accept(StockBoost);
  game->Do("run 3");
  EXPECT_FALSE(game->Shows("Crate 1"));
  RunUntil(StockBoost, BoostActive);
  game->Do("run 0.1");
  EXPECT_TRUE(game->Shows("Crate 1"));
  EXPECT_LT(glm::distance(Find("truckman").position(), Find("Crate 1").position()), 2.5f);
  Restart();
  EXPECT_TRUE(game->Shows("Crate 1"));
  ProductAccessor& bun = Get<ProductContextAccessor>().Get("bun");
  Get<IStockBoostStockController>().RemoveStock("bun", bun.GetBoostedProductAmount());
  EXPECT_FALSE(game->Shows("Crate 1"));
}

TEST_F(Shows, TheDiscoRestsInDecorationModeAndEndsThere) {
  Begin(Bought::Nothing);
  Get<BoostTrials>().Start(JukeboxBoost, 30);
  auto patternOfLights = [this] { return Find("Floor/Lights").get<MeshView>()->values().z; };
  for (bool isShown : {true, false, true, false}) {
    game->Do("run 4");
    EXPECT_EQ(game->Shows("disco/Show"), isShown);
    if (isShown) {
      EXPECT_NEAR(Find("Show/Arch").localScale().y, 1, 0.01);
      float before = patternOfLights();
      game->Do("run 0.5");
      EXPECT_NE(patternOfLights(), before);
    }
    game->Do("console switch-decoration-mode");
  }
  game->Do("console switch-decoration-mode");
  RunUntil(JukeboxBoost, BoostEnded);
  game->Do("console switch-decoration-mode");
  game->Do("run 4");
  ExpectNobodyLeft();
}

TEST_F(Shows, AfterTheFirstOneThePlayerHasHisViewBack) {
  Begin(Bought::Nothing);
  Camera& camera = Get<ICameraController>().GetCamera();
  auto middle = [&] { return camera.onFloor(camera.scene().screen() / 2.f); };
  const glm::vec3 before = middle();
  Get<BoostTrials>().Start(JukeboxBoost, 5);
  game->Do("run 3");
  EXPECT_GT(glm::distance(middle(), before), 5);
  RunUntil(JukeboxBoost, BoostEnded);
  game->Do("run 3");
  EXPECT_LT(glm::distance(middle(), before), 0.1f);
}

TEST_F(Shows, ABoostLeavesTheCameraToWhoDecorates) {
  Begin(Bought::VipTable);
  game->Do("console switch-decoration-mode");
  game->Do("run 2");
  for (BoostId id : {CutterBoost, JukeboxBoost}) Get<BoostTrials>().Start(id, 60);
  game->Do("run 2");
  EXPECT_TRUE(IsCameraFree());
}

TEST_F(Shows, ADiscoWithoutAJukeboxFollowsTheBoostAndMovesItsSpot) {
  TemporaryFolder content;
  content.write("whole.json", SecondWorld::Own("prefabs/shows/disco.json"));
  content.write("stage.json", R"({
    "states": [{"name": "Rest", "clip": "any"}, {"name": "OPENING", "clip": "any"}, {"name": "COLOSER", "clip": "any"}],
    "clips": {"any": {"length": 60, "tracks": []}}})");
  content.write("prefabs/shows/disco.json", R"({
    "extends": "whole.json",
    "components": {"DiscoAreaManager": {"jukebox": null, "prepareDirector": null, "skinManager": "Spot"}},
    "children": {
      "Jukebox": {"components": {"Jukebox": null}},
      "Spot": {"extends": "prefabs/spots/lamps-spot.json", "children": {"Pin": null, "Skin": {"components": {
        "Animator": {"controller": "stage.json"}, "AnimationQueue": {},
        "CustomizationSkeletonAnimationGetter": {"skeletonAnimation": "."}}}}}}})");
  Begin(Bought::Nothing, {.content = {content.path()}, .tutorials = Tutorials::Off});
  AnimationQueue& spot = *Find("disco/Spot/Skin").get<AnimationQueue>();
  Get<BoostTrials>().Start(JukeboxBoost, 12);
  for (bool isShown : {true, false, true}) {
    game->Do("run 2");
    EXPECT_EQ(game->Shows("disco/Show"), isShown);
    ASSERT_TRUE(spot.current());
    EXPECT_EQ(spot.current()->name, isShown ? "OPENING" : "COLOSER");
    game->Do("console switch-decoration-mode");
  }
  game->Do("console switch-decoration-mode");
  RunUntil(JukeboxBoost, BoostEnded);
  EXPECT_FALSE(spot.isEnabled());
  EXPECT_TRUE(IsCameraFree());
  game.reset();  // before its content
}

TEST_F(Shows, NoCarDrivesThroughAnother) {
  Begin(Bought::Nothing);
  float nearest = 100;
  for (int visit = 0; visit < 8; ++visit) {
    game->Do("run 1.3");
    Offer(CookBoost);
    Object& car = Find("Way/Car");
    const auto passing = car.scene().getAll<CasualCar>();
    RunUntil([&] {
      Get<OfferOfferedStateDelayerSystem>().RejectClicked(CookBoost);
      for (CasualCar* other : passing) {
        const Object& body = *other->object().find("Body");
        const glm::vec3 way = glm::abs(body.position() - car.position());
        if (way.z < 1.7f && body.localScale().x > 0.5f && car.localScale().x > 0.5f) nearest = std::min(nearest, way.x);
      }
      return states[CookBoost] == BoostEnded;
    });
  }
  EXPECT_GT(nearest, 5);
  EXPECT_LT(nearest, 30);
}

TEST_F(Shows, TheBoostsCarsTakeTurnsOnTheLane) {
  Begin(Bought::VipTable);
  const auto cars = game->driver().world().WorldScene().getAll<BoostedCar>();
  auto isBumping = [](BoostedCar* one, BoostedCar* other) {
    const Object &a = *one->object().find("Way/Car"), &b = *other->object().find("Way/Car");
    const glm::vec3 way = glm::abs(a.position() - b.position());
    return a.isActive() && b.isActive() && std::min(a.localScale().x, b.localScale().x) > 0.5f && way.x < 4 &&
           way.z < 1.5f;
  };
  // Each stops farther on than the one before it, and so has to get past him.
  int bumps = 0;
  for (BoostId id : {CookBoost, VIPBoost, StockBoost}) {
    Offer(id);
    game->Do("run 0.5");
  }
  RunUntil([&] {
    for (BoostedCar* car : cars) Get<OfferOfferedStateDelayerSystem>().RejectClicked(car->Boost());
    for (std::size_t i = 0; i < cars.size(); ++i) bumps += isBumping(cars[i], cars[(i + 1) % cars.size()]);
    return std::ranges::all_of(cars, [&](BoostedCar* car) { return states[car->Boost()] == BoostEnded; });
  });
  EXPECT_EQ(bumps, 0);
}

TEST_F(Shows, APaidBoostGoesOnAfterARestartForTheSecondsThatWereLeft) {
  Begin();
  auto salad = [this]() -> auto& { return Get<RecipeContextAccessor>().Get("salad"); };
  Offer(GourmetBoost);
  RunUntil(GourmetBoost, BoostOffered);
  Get<SignalBus>().fire(GourmetOfferedEvent{{}, {&salad()}, {true}});
  GourmetBoostData offer;
  offer.BoostDuration = 60;
  Get<OfferRequestPrompter>().PromptOffer(GourmetBoost, offer, "World");
  game->Do("run 1");
  game->Tap("Buttons/Ticket");
  game->Do("run 39");
  Restart();
  game->Do("run 1");
  EXPECT_TRUE(salad().IsBoosted());
  EXPECT_NEAR(RunUntil([&] { return !salad().IsBoosted(); }), 18, 3);
  Restart();
  game->Do("run 1");
  EXPECT_FALSE(salad().IsBoosted());
}

TEST_F(Shows, CuttersAreLookedAtWhenTheyWereCalledButNotAfterARestart) {
  Begin();
  Offer(CutterBoost);
  game->Do("run 1");
  game->Tap("Sides/Offers/CutterOffer");
  game->Tap("Buttons/Ticket");
  EXPECT_FALSE(IsCameraFree());
  Restart();
  game->Do("run 1");
  EXPECT_TRUE(game->Shows("Left/CutterBoost"));
  EXPECT_TRUE(IsCameraFree());
}

TEST_F(Shows, PaidVipsAndStockComeAfterARestartUntilTheyHaveBroughtTheirPart) {
  Begin(Bought::VipTable);
  for (auto [id, button] : {std::pair(VIPBoost, "VipOffer"), std::pair(StockBoost, "StockOffer")}) {
    Offer(id);
    RunUntil(id, BoostOffered);
    game->Do("run 1");
    game->Tap(std::string("Sides/Offers/") + button);
    game->Tap("Buttons/Ticket");
  }
  EXPECT_FALSE(game->Shows("Crate 1"));
  Restart();
  bool isAsked = false;
  listening += ListenToBoost(Get<IBoostRegistrator>(), VIPBoost, {BoostOfferAccepting},
                             {[&](auto, auto&) { isAsked = game->Shows("Sides/Offers/VipOffer"); }});
  game->Do("run 1");
  EXPECT_TRUE(game->Shows("Crate 1"));
  {
    bool isPaid = false;
    auto watching = Get<SignalBus>().on<VIPsPaidEvent>([&] { isPaid = true; });
    RunUntil([&] { return isPaid; });
  }
  EXPECT_EQ(states[VIPBoost], BoostActive);
  EXPECT_FALSE(isAsked) << "he has accepted already";
  const int left = Get<ProductContextAccessor>().Get("bun").GetBoostedProductAmount();
  Restart();
  game->Do("run 6");
  EXPECT_FALSE(game->Shows("vip-pair"));
  EXPECT_LE(Get<ProductContextAccessor>().Get("bun").GetBoostedProductAmount(), left);
}

TEST_F(Shows, EveryShowEndsWhateverComesBetween) {
  SecondWorld content;
  Begin(Bought::All, {.content = {content.path()}, .tutorials = Tutorials::Off});
  Random random(3);
  for (std::string between : {"console switch-decoration-mode", "open Menu", "put-away 20", "switch", "restart"}) {
    SCOPED_TRACE(between);
    for (BoostId id : withShows) {
      if (id == StockBoost) Offer(id);
      Get<BoostTrials>().Start(id, 10);
    }
    game->Do("run " + std::to_string(random.between(3.f, 20.f)));
    if (between == "switch") {
      listening.clear();
      for (auto* world : {SecondWorld::name, "USWorld"}) {
        game->Do(std::string("console switch-world ") + world);
        game->Do("run 8");
      }
    }
    if (between == "switch" || between == "restart") {
      Restart();
      ExpectNobodyLeft();
      continue;
    }
    game->Do(between);
    for (BoostId id : withShows)
      RunUntil([&] { return states[id] == BoostEnded || states[id] == BoostWaitingForCondition; }, 200);
    if (between.starts_with("console")) game->Do(between);
    Get<IUICanvasManager>().CloseAllCanvases(true);
    game->Do("run 20");
    ExpectNobodyLeft();
  }
}

}  // namespace
}  // namespace ladle::world
