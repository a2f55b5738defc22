/*
 * Tests the recipe menu in a running game: buying levels, unlocking dishes, paying with gems where
 * coins are short, and choosing which of four slots a new dish takes. Most tests prepare a save or
 * a balance, open the menu at a recipe, tap parts of its row or of the deck, and compare accessors
 * with the texts shown. Balances are usually set after StartWith, since that restarts the game,
 * and the list is asked for only once the menu is open. The last suite repeats the opening of the
 * menu in several languages to catch texts that do not fit.
 */
#include <map>

#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "engine/ui/recycling_list.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/flights/flight_element.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/screens/recipes/menu_list_adapter.hpp"
#include "game/screens/recipes/single_food_ui.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/text.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct RecipeMenu : Test {
  explicit RecipeMenu(std::string locale = "en") : game({.locale = std::move(locale), .tutorials = Tutorials::Off}) {}

  RecipeAccessor& Recipe(const std::string& identifier) { return game.Get<RecipeContextAccessor>().Get(identifier); }
  std::vector<std::string> Deck() { return game.Get<MenuDeckAccessor>().RecipesAtDeck(); }
  // Found by its registered name and not checked, so the menu has to be open when this is called.
  MenuListAdapter& List() { return *zeph::Registrator::Get("MenuScroll")->GetRegistratorComponent<MenuListAdapter>(); }
  void SetBalance(const std::string& currency, zeph::BigNum amount) {
    EconomyAccessor& balance = game.Get<EconomyContextAccessor>().Get(currency);
    // Takes away all there is before adding, so the balance ends at the given amount whatever it
    // was before.
    balance.RemoveCurrency(balance.CurrentAmount());
    balance.AddCurrency(amount);
  }
  void Open(const std::string& recipe = "") {
    // An empty name opens the menu without pointing it at a recipe. The run after it lets the menu
    // come in and the list settle.
    game.Get<IUICanvasManager>().RequestCanvas("Menu", RecipeContextUIData{"Footer", recipe});
    game.Do("run 1.2");
  }
  /// A save with all products and these recipes, the first four of which are on the menu.
  void StartWith(const std::vector<std::string>& recipes) {
    // Writes into the save of the running game and then restarts, so that the game is built up
    // from it. Recipes are only added; those already unlocked stay so.
    PersistentStateData& save = *game.driver().host().activeWorld()->Data().StateData;
    for (auto& line : save.persistentProductLineData) line.isUnlocked = true;
    for (auto& product : save.persistentProductData) product.isUnlocked = true;
    for (auto& recipe : recipes) save.persistentRecipeData.Require(recipe)->isUnlocked = true;
    save.recipesAtDeck = recipes;
    // Only a longer list is cut. Resizing three recipes to four would add an empty name to the
    // menu.
    if (recipes.size() > 4) save.recipesAtDeck.resize(4);
    game.Restart();
  }
  void LetCheeseburgerWait() {
    // Four dishes fill the menu and cheeseburger is the fifth, so Use cannot simply add it and
    // asks for a slot. The helper returns in the middle of that choice.
    StartWith({"burger", "soup", "salad", "fries", "cheeseburger"});
    Open("cheeseburger");
    game.Tap("cheeseburger/Front/Open/Use");
  }

  RunningGame game;
  const std::string upgrade = "burger/Front/Open/Upgrade";
};

TEST_F(RecipeMenu, ATapBuysOneLevelAndAHeldFingerManyUntilItLeaves) {
  game.Tap("Buttons/Menu");
  game.Do("run 0.5");
  game.Tap(upgrade);
  EXPECT_EQ(Recipe("burger").CurrentLevelState(), 2);
  EXPECT_EQ(game.Text("burger/Front/Open/Dish/Level"), "Level 2");

  SetBalance("SC", 1e9);
  game.Do("hold " + upgrade + " 2");
  // Read as soon as the finger has left. The two seconds that follow must buy nothing more, and
  // the restart must bring back the same level.
  int level = Recipe("burger").CurrentLevelState();
  EXPECT_GT(level, 10);
  game.Do("run 2");
  game.Restart();
  EXPECT_EQ(Recipe("burger").CurrentLevelState(), level);
}

TEST_F(RecipeMenu, MaxModeBuysUpToTheThresholdWhoseRewardIsPaidOnceAndFlies) {
  SetBalance("SC", 1e9);
  SetBalance("HC", 0);
  Open("burger");
  game.Tap("Body/Max");
  // The first threshold is level 10, so from level 1 the button offers 9.
  EXPECT_EQ(game.Text("burger/Front/Open/Progress/Goal/Levels"), "+9");
  game.Do("tap " + upgrade);
  game.Do("run 0.2");
  EXPECT_EQ(Recipe("burger").CurrentLevelState(), 10);
  // The reward is in the balance at once, while the counter still says 0 until the gems have
  // landed. Two gems make two flights.
  EXPECT_EQ(game.Balance("HC"), 2);
  EXPECT_EQ(game.Text("Menu/Panel/Counters/Gems/Value"), "0");
  // Flights are siblings of the flight manager, so they are counted below its parent. Those not in
  // use are inactive and are skipped.
  Object& air = *game.Get<SingleFlightManager>().object().parent();
  EXPECT_THAT(air.getAllBelow<FlightElement>(Object::Inactive::Skip), SizeIs(2));
  game.Do("run 1");
  EXPECT_EQ(game.Text("Menu/Panel/Counters/Gems/Value"), "2");

  game.Restart();
  Open("burger");
  game.Do("hold " + upgrade + " 2");  // the mode is remembered
  EXPECT_TRUE(game.Shows("burger/Front/Open/Max"));
  EXPECT_FALSE(game.Sees(upgrade));
  // The 2 for level 10 are not paid again. Holding the button to the highest level adds the
  // rewards of the two later thresholds, 5 and 10.
  EXPECT_EQ(game.Balance("HC"), 2 + 5 + 10);
}

TEST_F(RecipeMenu, ShowsTheDiscountedPriceThatItTakes) {
  SetBalance("SC", 30);
  Recipe("burger").GourmetBoostChanged(true);
  Open("burger");
  game.Tap("Body/Max");
  // With 30 coins the whole step must be out of reach, or the price would not be the one this test
  // is about.
  ASSERT_FALSE(Recipe("burger").IsMaxUpgradeAvailable());
  EXPECT_TRUE(game.Shows(upgrade + "/Discount"));
  EXPECT_EQ(game.Text(upgrade + "/Price"), Recipe("burger").TotalUpgradeablePrice().Amount().GetReadableName());
}

TEST_F(RecipeMenu, SaysWhatIsMissingAndTakesGemsForCoins) {
  SetBalance("HC", 100);
  Open("salad");
  game.Tap("salad/Front/Locked/Unlock");
  EXPECT_THAT(game.Text("salad/Says"), StartsWith("Missing: "));
  game.Tap("salad/Front/Locked/Dish");
  EXPECT_EQ(game.Text("salad/Says"), "Unlock it, and it joins the menu");

  // All products are unlocked now, so nothing but the coins is missing and the button can offer
  // gems instead.
  StartWith({"burger"});
  Open("salad");
  SetBalance("SC", 150);
  zeph::BigNum gems = game.Balance("HC");
  game.Do("tap salad/Front/Locked/Unlock");
  game.Do("run 0.3");
  game.Do("tap Menu/GemDialog/Dialog/Pay");
  EXPECT_TRUE(Recipe("salad").IsUnlocked());
  EXPECT_EQ(game.Balance("HC"), gems - 12);  // three quarters of 15
}

TEST_F(RecipeMenu, ADishNamesTheOneThatComesBeforeItUntilItsTurnHasCome) {
  const std::string button = "pizza/Front/Locked/Unlock", note = "pizza/Front/Locked/ComesAfter";
  StartWith({"burger", "soup", "salad", "fries"});
  Open("pizza");
  EXPECT_EQ(game.Text(note), "After\nCheeseburger");
  EXPECT_FALSE(game.Shows(button));
  // The menu stays open while cheeseburger is bought and its time runs out, so the row of pizza
  // has to change in place.
  for (auto* step : {"console add-gold 30000", "console purchase-recipe cheeseburger", "run 61"}) game.Do(step);
  EXPECT_FALSE(game.Shows(note));
  EXPECT_TRUE(game.Shows(button));
}

TEST_F(RecipeMenu, ARecipeThatTakesItsTimeCountsDownInPlaceOfItsPrice) {
  StartWith({"burger", "soup", "salad"});
  SetBalance("SC", 1e4);
  Open();
  game.Tap("fries/Front/Locked/Unlock");
  // The countdown has to survive the restart and go on from where it was.
  game.Restart();
  Open("fries");
  EXPECT_FALSE(game.Sees("fries/Front/Locked/Unlock"));
  EXPECT_THAT(game.Text("fries/Front/Locked/Timer/Timer"), MatchesRegex("1[0-9]s"));
  game.Do("run 15");
  EXPECT_TRUE(game.Shows("fries/Front/Open"));
  // Burger, soup and salad came with the save, and fries is the fourth.
  EXPECT_EQ(game.Text("Menu/Panel/Count"),
            "4/" + toText(game.Get<RecipeContextAccessor>().GetAllRecipeIdentifiers().size()));
}

TEST_F(RecipeMenu, AnIngredientLeadsToItsPanelOrToTheLineThatIsNotThereYet) {
  auto& canvases = game.Get<IUICanvasManager>();
  auto& screens = game.Get<CanvasUIsAccessor>();
  Open();
  game.Tap("burger/Front/Ingredients/0");
  EXPECT_TRUE(canvases.IsCanvasOpen(screens.ProductLineUIIdentifier()));
  EXPECT_TRUE(game.Sees("Top/Counters/Coins/Plus")) << "what the menu had covered";
  Open();
  game.Do("tap soup/Front/Ingredients/0");
  EXPECT_TRUE(canvases.IsCanvasOpen(screens.UnlockUIIdentifier()));

  // With the line under construction there is nothing to unlock. The menu closes and the camera
  // goes to the building site instead.
  game.Do("console start-timer PL2@0 600");
  Open();
  game.Do("tap soup/Front/Ingredients/0");
  EXPECT_FALSE(canvases.IsCanvasOpen("Menu") || canvases.IsCanvasOpen(screens.UnlockUIIdentifier()));
  EXPECT_TRUE(game.Get<CameraManager>().IsCameraFollowing(zeph::Registrator::Get("productLinePosition1")->object()));
}

TEST_F(RecipeMenu, AnIngredientIsNoWayRoundTheOrderAndTheLevelsOfLines) {
  Open("cheeseburger");
  game.Tap("cheeseburger/Front/Ingredients/1");
  EXPECT_EQ(game.Text("cheeseburger/Says"), "Build this first: Garden");
  // The first obstacle is removed, and the next one in line is named: the restaurant level.
  game.Do("console purchase-product-line PL2");
  game.Tap("cheeseburger/Front/Ingredients/1");
  EXPECT_EQ(game.Text("cheeseburger/Says"), "Comes at restaurant level 3");
}

TEST_F(RecipeMenu, AFewCoinsInHandMakeGemsNoDearerThanNone) {
  // The game is restarted after the setting is changed, so that it starts up with it.
  game.Do("remote enable_hc_upgrade true");
  game.Restart();
  Open("burger");
  game.Tap("Body/Max");
  auto gemsWith = [&](int coins) {
    SetBalance("SC", coins);
    game.Do("tap " + upgrade);
    game.Do("run 0.3");
    const int gems = std::stoi(game.Text("Menu/GemDialog/Dialog/Pay"));
    // Taps beside the dialog to close it without paying.
    game.Do("tap 540 1900");
    game.Do("run 0.3");
    return gems;
  };
  // Each call sets its own coins and closes its dialog, so it does not matter which of the two is
  // evaluated first.
  EXPECT_LE(gemsWith(1), gemsWith(0));
}

TEST_F(RecipeMenu, GemsBuyTheLevelWhosePriceTheButtonShowsAlsoInMaxMode) {
  game.Do("remote enable_hc_upgrade true");
  game.Restart();
  SetBalance("HC", 100);
  SetBalance("SC", 0);
  Open("burger");
  game.Tap("Body/Max");
  game.Tap(upgrade);
  EXPECT_EQ(game.Text("GemDialog/Dialog/Missing"), game.Text(upgrade + "/Price"));
  const int asked = std::stoi(game.Text("GemDialog/Dialog/Pay"));
  game.Tap("GemDialog/Dialog/Pay");
  // Max mode would aim for level 10, but the gems pay for a single level, whose price is the one
  // the button showed.
  EXPECT_EQ(Recipe("burger").CurrentLevelState(), 2);
  EXPECT_EQ(game.Balance("HC"), 100 - asked);
}

TEST_F(RecipeMenu, TheCelebrationOfARecipeThatTookItsTimeLeadsToTheChoiceOfASlot) {
  StartWith({"burger", "soup", "salad", "fries"});
  // Exactly the price of the recipe, so the purchase goes through and leaves no coins.
  SetBalance("SC", Recipe("cheeseburger").UnlockPrice().Amount());
  game.Do("console purchase-recipe cheeseburger");  // the menu opens for the first time below
  game.Do("console shorten-timer cheeseburger@2 100000");
  game.Do("run 2");
  game.Tap("Body/Action");
  game.Do("run 1");
  // Slots are counted from 0, so this is the third one, which held salad.
  game.Tap("Deck/Board/2");
  game.Do("run 0.5");
  EXPECT_EQ(Deck().at(2), "cheeseburger");
}

TEST_F(RecipeMenu, ARecipeTakesTheSlotThatIsTappedFirst) {
  LetCheeseburgerWait();
  EXPECT_FALSE(List().List().isDraggable());
  game.Do("tap Deck/Board/1");
  // The second tap comes while the dish is on its way to slot 1 and must not redirect it. Soup
  // goes, and salad keeps its place.
  game.Do("tap Deck/Board/2");
  game.Do("run 1.5");
  EXPECT_THAT(Deck(), ElementsAre("burger", "cheeseburger", "salad", "fries"));
  EXPECT_TRUE(game.Shows("cheeseburger/Front/Open/InUse"));
  EXPECT_EQ(game.Text("Deck/Board/Bonus"), " 2 kinds of dishes: +10% on every order");
  EXPECT_TRUE(List().List().isDraggable());
  EXPECT_THAT(game.Signals("DeckInteractionAnalyticEvent"), SizeIs(2));

  // A slot keeps the mix's share when its dish rises.
  Recipe("burger").AttemptUpgrade(1);
  EXPECT_EQ(game.Text("Deck/Board/0/Card/Pays"),
            Recipe("burger").GetFinalOrderPriceWithBoosts(VipPrice::No).Amount().GetReadableName());
  game.Restart();
  EXPECT_THAT(Deck(), Contains("cheeseburger"));
}

TEST_F(RecipeMenu, AdvisesToSwapTheDishWhoseLossCostsTheMenuLeast) {
  StartWith({"burger", "soup", "salad", "fries", "cheeseburger"});
  SetBalance("SC", 1e9);
  Recipe("burger").AttemptUpgrade(9);
  auto& menu = game.Get<MenuDeckAccessor>();
  std::map<double, std::string> worth;  // of the menu with the new dish in that one's place
  // Deck returns a copy, which the loop keeps, so the changes to the menu inside it do not disturb
  // the iteration.
  for (const std::string& dish : Deck()) {
    menu.RequestDeckChange("cheeseburger", dish);
    double sum = 0;
    for (const std::string& served : Deck())
      sum += Recipe(served).GetFinalOrderPriceWithBoosts(VipPrice::No).Amount().ToFloat();
    worth[sum] = dish;
    // Puts the old dish back, so that each sum is taken from the same menu with one dish
    // exchanged.
    menu.RequestDeckChange(dish, "cheeseburger");
  }
  // Makes sure the case tells the two rules apart: a badge that simply went to the cheapest dish
  // would fail here.
  ASSERT_GT(Recipe(worth.rbegin()->second).GetFinalOrderPriceWithoutBoosts().Amount(),
            Recipe("soup").GetFinalOrderPriceWithoutBoosts().Amount())
      << "it is not the cheapest one, which is the only soup";
  Open("cheeseburger");
  game.Tap("cheeseburger/Front/Open/Use");
  game.Do("run 1");
  for (std::size_t slot = 0; slot < 4; ++slot) {
    const std::string card = "Deck/Board/" + toText(slot) + "/Card/";
    // The map is sorted by what the menu earns. Its last entry is the dish whose removal leaves
    // the menu best off, so that one is marked as the worst; the first entry is the one to keep.
    EXPECT_EQ(game.Shows(card + "Worst"), Deck()[slot] == worth.rbegin()->second) << Deck()[slot];
    EXPECT_EQ(game.Shows(card + "Best"), Deck()[slot] == worth.begin()->second) << Deck()[slot];
  }
}

TEST_F(RecipeMenu, AChoiceThatIsBrokenOffAtAnyMomentChangesNothingAndCanBeMadeAgain) {
  LetCheeseburgerWait();
  const auto before = Deck();
  // Ends the choice that LetCheeseburgerWait began, so that the loop can start its own.
  game.Tap("Deck/Cancel");
  for (int steps = 0; steps < 3; ++steps) {  // while it turns, while it waits, while it flies
    game.Do("tap cheeseburger/Front/Open/Use");
    if (steps > 0) game.Do("run 0.5");
    if (steps > 1) game.Do("tap Deck/Board/0"), game.Do("run 0.3");
    Open("cheeseburger");  // closed and opened in one frame
    game.Tap("Deck/Tab");
    // With the choice broken off, a tap on a slot must not place the dish that had been waiting.
    game.Tap("Deck/Board/3");
    EXPECT_EQ(Deck(), before);
    EXPECT_TRUE(List().List().isDraggable());
  }
  game.Tap("cheeseburger/Front/Open/Use");
  game.Tap("Deck/Board/0");
  EXPECT_EQ(Deck().at(0), "cheeseburger");
}

TEST_F(RecipeMenu, ANewRecipeIsOfferedASlotAlsoWhenItsRowIsOutOfSight) {
  StartWith(game.Get<RecipeContextAccessor>().GetAllRecipeIdentifiers());
  Open("burger");
  // The list keeps rows only for what is near the view, so cake has none yet. The event must still
  // lead to a choice of slot.
  ASSERT_FALSE(List().RowOf(Recipe("cake").RecipeIndex()));
  game.Do(R"(fire RecipeToDeckRequested {"RecipeIdentifier": "cake"})");
  game.Do("run 0.5");
  game.Tap("Deck/Board/3");
  EXPECT_EQ(Deck().at(3), "cake");
}

TEST_F(RecipeMenu, ReturnsToWhereItStoodUnlessSomethingCanBeUnlocked) {
  StartWith({"burger", "soup", "salad", "fries"});
  SetBalance("SC", 0);
  Open();
  // A small offset that the menu would not take by itself, so finding it again shows that the
  // position was kept.
  List().List().setOffset({0, 40});
  game.Tap("Menu/Panel/Close");
  Open();
  EXPECT_EQ(List().List().offset().y, 40);
  game.Tap("Menu/Panel/Close");
  SetBalance("SC", 1e6);
  Open();
  // With a million coins something can be unlocked, and the list scrolls down to it instead of
  // returning to 40.
  EXPECT_GT(List().List().offset().y, 400);
}

TEST_F(RecipeMenu, ATutorialFindsWhatIsShownAndCanLockARow) {
  Open("burger");
  EXPECT_TRUE(zeph::Registrator::Get("RecipeUpgrade_burger"));
  EXPECT_TRUE(zeph::Registrator::Get("RecipeUnlock_soup"));
  EXPECT_FALSE(zeph::Registrator::Get("RecipeUpgrade_soup"));
  // A locked row ignores the tap, so burger stays at level 1.
  List().RowOf(0)->LockObjects(true);
  game.Tap(upgrade);
  EXPECT_EQ(Recipe("burger").CurrentLevelState(), 1);
  // Scrolling to cake takes the row of burger out of use, and its registered name must go with it,
  // or a tutorial would point at a row that shows another dish.
  List().ScrollTo(Recipe("cake").RecipeIndex(), 0);
  game.Do("run 0.1");
  EXPECT_FALSE(zeph::Registrator::Get("RecipeUpgrade_burger"));
  EXPECT_FALSE(zeph::Registrator::Get("RecipeUnlock_cake")) << "its turn has not come";
}

struct RecipeMenuIn : RecipeMenu, WithParamInterface<const char*> {
  // The parameter is already available while the fixture is being built, so the game starts in
  // that language.
  RecipeMenuIn() : RecipeMenu(GetParam()) {}
};
INSTANTIATE_TEST_SUITE_P(Languages, RecipeMenuIn, Values("en", "de", "ja"));

TEST_P(RecipeMenuIn, EveryTextFits) {
  // Opens the menu without a recipe and then at cake, so that rows from different parts of the
  // list are laid out and checked.
  for (auto* dish : {"", "cake"}) {
    Open(dish);
    EXPECT_THAT(game.TakeFaults(), IsEmpty());
  }
  LetCheeseburgerWait();
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("Deck/Cancel");
  // A huge balance lets Max aim as high as it can, which brings long numbers into the texts.
  SetBalance("SC", 1e30);
  game.Tap("Body/Max");
}

}  // namespace
}  // namespace ladle::world
