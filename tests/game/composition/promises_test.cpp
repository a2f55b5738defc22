// What a screen promises in coins is what comes, to the last digit that it shows. One more promise is one more row of
// `promises`, and one more situation a line of `situations`: each promise is kept in each of them.
#include <algorithm>
#include <cctype>
#include <functional>
#include <map>

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "game/boosts/offers/boost_offer_generator.hpp"
#include "game/boosts/offers/boost_offer_types.hpp"
#include "game/boosts/offers/state_delayers.hpp"
#include "game/data/mission_data.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/service/customer_spawn_loop_system.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/json.hpp"
#include "kernel/signals.hpp"
#include "support/bought_restaurant.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct Named {
  std::string name;
  friend std::ostream& operator<<(std::ostream& out, const Named& one) { return out << one.name; }
};

struct Situation : Named {
  std::string world;
  bool isDoubled = false;      // guests pay double
  bool isMixed = false;        // the menu has a bonus
  bool isInterrupted = false;  // the game is closed before it has come
};

/// "1.28B" as a number, also among words.
zeph::BigNum AmountIn(const std::string& text) {
  std::size_t end = 0;
  const std::size_t begin = text.find_first_of("0123456789");
  if (begin == std::string::npos) return ADD_FAILURE() << "no amount in \"" << text << '"', 0;
  const double number = std::stod(text.substr(begin), &end);
  const auto isLetter = [](char one) { return std::isalpha(static_cast<unsigned char>(one)) != 0; };
  const auto unit = text.begin() + std::ptrdiff_t(begin + end);
  const std::string suffix(unit, std::find_if_not(unit, text.end(), isLetter));
  unsigned exponent = 0;
  while (exponent < 330 && zeph::BigNum(1, exponent).GetReadableName() != "1" + suffix) exponent += 3;
  return {number, exponent};
}

/// Missions of that world's, the first of which counts all that guests pay.
struct CountingMission : TemporaryFolder {
  explicit CountingMission(const std::string& world) {
    const std::string file = "data/" + world + "/mi.json";
    MissionData missions;
    Content content(assetFolders());
    EXPECT_THAT(fromJson(missions, *content.document(file)), IsEmpty());
    PremadeMission& first = missions.missionSystemSettings.overriddenMissionGroups.at(0).missions.at(0);
    first.missionIdentifier = "ServeFoodValueMission_Easy_1";
    first.missionJson = R"(ServeFoodValueMission~{"goalValue":{"serializedAmount":"1e30","identifier":"SC"}})";
    write(file, toJson(missions));
  }
};

/// All has been bought, and nobody is there.
struct Restaurant : RunningGame {
  explicit Restaurant(const Situation& now, const CountingMission& mission)
      : RunningGame({.content = {mission.path()}, .tutorials = Tutorials::Off}), situation(now) {
    if (now.world != "USWorld") {
      Do("console switch-world " + now.world);
      Do("run 8");
      Tap("WorldIntro/Panel/Body/Open");
    }
    PersistentStateData& save = BuyEverything(driver().world());
    save.recipesAtDeck = Menu();
    save.persistentVIPBoostData.isUnlocked = true;
    ComeBack(0);
    if (now.isDoubled) Do("console double-revenue 10000");
    atOpening = Balance("SC");
    for (auto* currency : {"BT", "HC"}) Get<EconomyContextAccessor>().Get(currency).AddCurrency(100);
    LetGuestsLeave();
    CountAnew();
  }
  void CountAnew() {
    before = Balance("SC");
    paidByGuests = earnedAtOnce = 0;
  }

  /// Four dishes of as many kinds, or else all of one.
  std::vector<std::string> Menu() {
    std::map<std::string, std::vector<std::string>> kinds;
    for (auto& recipe : driver().world().Data().EconomicData->recipes)
      kinds[recipe.recipeCategory].push_back(recipe.identifier);
    std::vector<std::string> menu;
    for (auto& [kind, recipes] : kinds) {
      if (situation.isMixed)
        menu.push_back(recipes.back());
      else if (recipes.size() > menu.size())
        menu = recipes;
    }
    menu.resize(std::min<std::size_t>(menu.size(), 4));
    return menu;
  }

  void ComeBack(int seconds) {
    Restart(seconds);
    if (seconds == 0) earnedAtOnce += Get<OfflineEarningAccessor>().EarnedAmount;
    paidByGuests = 0;
    eating = Get<SignalBus>().on<CustomerServedEvent>([this](const CustomerServedEvent& served) {
      const RecipeAccessor& dish = Get<RecipeContextAccessor>().Get(served.servedRecipeIdentifier);
      if (served.type != CustomerType::VIP) paidByGuests += dish.GetFinalOrderPriceWithBoosts(VipPrice::No).Amount();
    });
    Get<BoostOfferGeneratorSystem>().Dispose();  // only the test makes offers
    Do("run 1");
    if (seconds == 0) Get<IUICanvasManager>().CloseAllCanvases(true);
  }
  void LetGuestsLeave() {
    Get<CustomerSpawnLoopSystem>().SetSpawnerState(false);
    Do("run 90");
  }
  void ServeGuests() {
    Get<CustomerSpawnLoopSystem>().SetSpawnerState(true);
    Do("run 60");
    LetGuestsLeave();
    paidByGuests = 0;  // they are what was promised
  }
  zeph::BigNum Read(const std::string& key) { return AmountIn(Text(key)); }

  /// Pays for an offer with a ticket, and waits until it is over. Answers what it had promised.
  zeph::BigNum Accept(const std::string& kind, const std::string& button) {
    const BoostId id = BoostOfferTypes::GetBoostEnumForBoostString(kind + "Boost");
    Do("console offer-boost " + kind);
    for (int second = 0; second < 20 && !Get<OfferOfferedStateDelayerSystem>().IsStanding(id); ++second) Do("run 1");
    Tap(button);
    const zeph::BigNum promised = Read("Stage/Purse/Text");
    Tap("Buttons/Ticket");
    if (situation.isInterrupted) ComeBack(0);
    for (int wait = 0; wait < 60 && !Get<IBoostStarter>().IsOfferEnded(int(id)); ++wait) Do("run 10");
    return promised;
  }

  const Situation situation;
  zeph::BigNum atOpening;  // what he had before the first guest paid
  zeph::BigNum before;     // when the promise was made
  // Since then, to be told from what was promised
  zeph::BigNum paidByGuests, earnedAtOnce;  // the latter while the game was only closed and opened again
  Subscription eating;
};

struct Promise : Named {
  /// Leads to where it is made, lets it come, and answers what the screen said.
  std::function<zeph::BigNum(Restaurant&)> keep;
};

const std::string welcome = "OfflineIncome/Panel/Body/";

const std::vector<Promise> promises{
    {{"BigDelivery"}, [](Restaurant& game) { return game.Accept("Delivery", "Offers/DeliveryOffer"); }},
    {{"FamousGuests"}, [](Restaurant& game) { return game.Accept("VIP", "Offers/VipOffer"); }},
    {{"EarnedMeanwhile"},
     [](Restaurant& game) {
       game.ComeBack(10000);
       const zeph::BigNum earned = game.Read(welcome + "Stage/Sum/Text");
       game.situation.isInterrupted ? game.ComeBack(0) : game.Tap(welcome + "Buttons/Collect");
       return earned;
     }},
    {{"TimesAVideo"},
     [](Restaurant& game) {
       game.ComeBack(10000);
       const zeph::BigNum earned = game.Read(welcome + "Stage/Sum/Text");
       const zeph::BigNum times = game.Read(welcome + "Buttons/More/Watch/Text");
       game.Tap(welcome + "Buttons/More/Watch");
       game.Do("run 8");
       game.Tap("advertisement/Top/Close");
       return earned * times;
     }},
    {{"ManagerWouldHaveEarned"},
     [](Restaurant& game) {
       game.ComeBack(20000);
       const zeph::BigNum managed = game.Read(welcome + "Manager/Offer/Words/Sum/Text");
       game.Tap(welcome + "Buttons/Collect");
       game.LetGuestsLeave();
       game.Do("console hire-manager 4320 8");
       game.CountAnew();
       game.ComeBack(20000);
       return managed;
     }},
    {{"WhatAGuestPays"},
     [](Restaurant& game) {
       std::map<std::string, zeph::BigNum> prices;
       for (const std::string& dish : game.Get<MenuDeckAccessor>().RecipesAtDeck()) {
         game.Get<IUICanvasManager>().RequestCanvas("Menu", RecipeContextUIData{"Footer", dish});
         game.Do("run 1.2");
         prices[dish] = game.Read(dish + "/Front/Open/Progress/Pays");
       }
       zeph::BigNum promised;
       auto eating = game.Get<SignalBus>().on<CustomerServedEvent>(
           [&](const CustomerServedEvent& served) { promised += prices.at(served.servedRecipeIdentifier); });
       game.ServeGuests();
       return promised;
     }},
    {{"MissionCounts"},
     [](Restaurant& game) {
       game.ServeGuests();
       if (game.situation.isInterrupted) {
         game.ComeBack(0);
         game.ServeGuests();
       }
       game.before = game.atOpening;
       return game.Read("Header/Missions/Cards/M1");
     }},
};

const std::vector<Situation> situations{
    {{"AtFirst"}, "USWorld"},
    {{"LaterWithBonusesAndARestart"}, "ItalyWorld", true, true, true},
};

struct Promises : TestWithParam<std::tuple<Promise, Situation>> {};

TEST_P(Promises, AreKept) {
  auto& [promise, situation] = GetParam();
  const CountingMission mission(situation.world);
  Restaurant game(situation, mission);
  const zeph::BigNum promised = promise.keep(game);
  game.LetGuestsLeave();
  const zeph::BigNum came = game.Balance("SC") - game.before - game.paidByGuests - game.earnedAtOnce;
  EXPECT_NEAR((came / promised).ToFloat(), 1, 0.006) << promised.GetReadableName() << ", " << came.GetReadableName();
}

INSTANTIATE_TEST_SUITE_P(All, Promises, Combine(ValuesIn(promises), ValuesIn(situations)),
                         [](auto& info) { return std::get<0>(info.param).name + std::get<1>(info.param).name; });

}  // namespace
}  // namespace ladle::world
