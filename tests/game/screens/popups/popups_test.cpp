/*
 * Drives the popups of a running game by opening screens, firing events and tapping, then asks
 * which canvas is open and what it says. Much of it is about order: a celebration waits until the
 * player is free, comes after the one before it, and gives way to the welcome after an absence.
 * Other tests follow the manager, the way from the shop back to where it was entered, and the
 * satisfaction meter. Time moves on through run commands, so the seconds between a step and its
 * check are part of what is tested.
 */
#include <gmock/gmock.h>

#include "engine/scene/call.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/service/customer_satisfaction_system.hpp"
#include "game/presentation/canvases/popup_data.hpp"
#include "game/screens/popups/satisfaction_ranges.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "support/bought_restaurant.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace ladle::world;
using namespace testing;

namespace {

struct Popups : Test {
  RunningGame game{{.tutorials = Tutorials::Off}};

  bool IsOpen(const std::string& screen) { return game.Get<IUICanvasManager>().IsCanvasOpen(screen); }
  // Runs a second after opening, so that the screen has come in before it is read or tapped.
  void Open(const std::string& screen) {
    game.Do("open " + screen);
    game.Do("run 1");
  }
  void Unlock(const std::string& recipe) {
    // The identifier is set into the JSON as it is: fries gives {"RecipeIdentifier": "fries"}. A
    // name with a quotation mark in it would break the command.
    game.Do(R"(fire RecipeUnlockedEvent {"RecipeIdentifier": ")" + recipe + "\"}");
    game.Do("run 0.1");
  }
  template <class T>
  T& Part(const std::string& path) {
    // The path starts below scene/Screens. Neither the object nor its component is checked, so
    // both must exist when this is called.
    return *game.Get<Camera>().scene().find("scene/Screens/" + path)->get<T>();
  }
};

// Celebrations

TEST_F(Popups, ANewIngredientNamesNoDishThatLacksSomethingElse) {
  game.Do("console add-gold 100000");
  // The loop completes two commands, purchase-product-line PL2 and purchase-product lettuce. The
  // line is bought before the product.
  for (std::string thing : {"product-line PL2", "product lettuce"}) game.Do("console purchase-" + thing);
  game.Do("run 1");
  Open("SuccessfulProductUnlocked");
  EXPECT_EQ(game.Text("Body/Recipe/Card/Name"), "Garden Salad");

  // Clears away the first celebration, so that the next one is opened afresh with the egg.
  game.Get<IUICanvasManager>().CloseAllCanvases(true);
  game.Do(R"(fire ProductUnlockedEvent {"ProductIdentifier": "egg"})");  // each of its dishes takes cheese or dough too
  Open("SuccessfulProductUnlocked");
  EXPECT_FALSE(game.Shows("Body/Recipe/Card"));
}

TEST_F(Popups, TheFirstTapBringsACelebrationInAndTheSecondClosesIt) {
  game.Do(R"(fire ProductUnlockedEvent {"ProductIdentifier": "lettuce"})");
  Open("ProductLine");
  game.Do("open SuccessfulProductUnlocked");
  game.Do("run 0.1");
  game.Do("tap 540 320");  // where its button will be
  game.Do("run 0.05");
  EXPECT_TRUE(IsOpen("SuccessfulProductUnlocked"));
  EXPECT_THAT(game.Text("SuccessfulProductUnlocked"), HasSubstr("Lettuce"));

  // Two taps on the same spot, with no run between them. The first closes the celebration; the
  // second must neither report the closing again nor reach the ProductLine canvas beneath.
  game.Do("tap 540 1100");
  game.Do("tap 540 1100");
  EXPECT_FALSE(IsOpen("SuccessfulProductUnlocked"));
  EXPECT_TRUE(IsOpen("ProductLine"));
  EXPECT_THAT(game.Signals("SuccessfulProductUnlockClosed"), SizeIs(1));
}

TEST_F(Popups, OnlyRecipesWithoutAPlaceOnTheMenuAskForOne) {
  const auto& recipes = game.Get<RecipeContextAccessor>().GetAllRecipeIdentifiers();  // the first four take theirs
  // The sixth recipe is put on the menu by hand, so it has its place before it is unlocked. Of the
  // three below only the fifth, at index 4, is left without one.
  game.driver().world().Data().StateData->recipesAtDeck.push_back(recipes.at(5));
  for (auto [recipe, label, requests] : {std::tuple{recipes.at(3), "To the menu", 0},
                                         {recipes.at(4), "Put on the menu", 1},
                                         {recipes.at(5), "To the menu", 0}}) {
    Unlock(recipe);
    game.Do("run 2");
    EXPECT_EQ(game.Text("Body/Action/Text"), label);
    // The lower row is there only from the third ingredient on: two ingredients do without it,
    // three need it.
    EXPECT_EQ(game.Shows("Needs/Lower"), game.Get<RecipeContextAccessor>().Get(recipe).IngredientProducts().size() > 2);
    game.Tap("Body/Action");
    EXPECT_FALSE(IsOpen("SuccessfulRecipeUnlocked"));
    // The third recipe expects 0 after the second has seen 1, so Signals must yield only what came
    // since it was last asked.
    EXPECT_THAT(game.Signals("RecipeToDeckRequested"), SizeIs(requests));
  }
}

TEST_F(Popups, RecipesWhoseTimersEndWaitForAFreeMomentAndForEachOther) {
  // Decoration mode keeps the player busy. Both recipes end in it, and neither may be shown until
  // Done is tapped.
  game.Tap("Corner/Decoration");
  Unlock("fries");
  Unlock("cheeseburger");
  game.Do("run 2");
  EXPECT_FALSE(IsOpen("SuccessfulRecipeUnlocked"));
  game.Tap("Mode/Done");
  for (auto* recipe : {"French Fries", "Cheeseburger"}) {
    game.Do("run 3");
    ASSERT_TRUE(IsOpen("SuccessfulRecipeUnlocked"));
    EXPECT_THAT(game.Text("SuccessfulRecipeUnlocked"), HasSubstr(recipe));
    // Closes this celebration to make room for the next. After the second one the queue must be
    // empty, which the last check of the test confirms.
    game.Do("tap 540 100");
  }
  game.Do("run 3");
  EXPECT_FALSE(IsOpen("SuccessfulRecipeUnlocked"));
}

TEST_F(Popups, ARecipeThatComesWhileHeTouchesTheMenuIsCelebratedBeforeHeLeavesIt) {
  game.Tap("Buttons/Menu");
  // The finger stays down while the recipe arrives, and the celebration is held back until it
  // lifts. The menu itself is no obstacle, as it is still open when the popup comes.
  game.Do("finger 1 down 540 1500");
  game.Do("run 0.1");
  Unlock("fries");
  game.Do("run 2");
  EXPECT_FALSE(IsOpen("SuccessfulRecipeUnlocked"));
  game.Do("finger 1 up");
  game.Do("run 2");
  EXPECT_TRUE(IsOpen("SuccessfulRecipeUnlocked"));
}

TEST_F(Popups, ARecipeWaitsWhileHeChoosesWhichDishMakesWayForAnother) {
  BuyEverything(game.driver().world());
  Unlock("omelette");
  Unlock("cake");
  game.Do("run 3");
  // The button of the first celebration leads to the menu, where a dish has to be given up. The
  // second celebration waits until that choice is cancelled and the menu closed.
  game.Tap("SuccessfulRecipeUnlocked/Panel/Body/Action");
  game.Do("run 3");
  EXPECT_FALSE(IsOpen("SuccessfulRecipeUnlocked"));
  game.Tap("Menu/Panel/Deck/Cancel");
  game.Tap("Menu/Panel/Close");
  game.Do("run 2");
  EXPECT_TRUE(IsOpen("SuccessfulRecipeUnlocked"));
}

TEST_F(Popups, ADishThatHasBeenUpgradedMeanwhileIsNoNews) {
  game.Tap("Corner/Decoration");
  Unlock("fries");
  // The level is raised while decoration mode still holds the celebration back. Once the mode is
  // left, the dish is found to be past level 1 and is dropped.
  game.driver().world().Data().StateData->persistentRecipeData.Find("fries")->currentLevelState = 11;
  game.Do("run 2");
  game.Tap("Mode/Done");
  game.Do("run 3");
  EXPECT_FALSE(IsOpen("SuccessfulRecipeUnlocked"));
}

TEST_F(Popups, ARecipeWhoseTimeRanOutInAnAbsenceIsCelebratedAfterTheWelcome) {
  for (auto* absence : {"away 3600", "put-away 3600"}) {
    SCOPED_TRACE(absence);
    // BuyEverything hands back the save, in which cake is locked again. That is needed in each
    // pass, because the timer of the first pass has unlocked it.
    BuyEverything(game.driver().world()).persistentRecipeData.Find("cake")->isUnlocked = false;
    game.Do("console start-timer cake@2 60");
    Open("Menu");
    game.Do(absence);
    game.Do("run 3");
    // The minute on the timer ends within the hour away, so the recipe is already unlocked. Only
    // its celebration waits, until the offline income is collected.
    EXPECT_TRUE(game.Get<RecipeContextAccessor>().Get("cake").IsUnlocked());
    EXPECT_FALSE(IsOpen("SuccessfulRecipeUnlocked"));
    game.Tap("OfflineIncome/Panel/Body/Buttons/Collect");
    game.Do("run 3");
    EXPECT_TRUE(IsOpen("SuccessfulRecipeUnlocked"));
    // Closes the celebration, so that the second kind of absence starts without it.
    game.Do("tap 540 100");
    game.Do("run 1");
  }
}

TEST_F(Popups, AProductListsItsOwnRecipesEachTime) {
  auto show = [&](std::string product) {
    game.Get<IUICanvasManager>().RequestCanvas("ProductToRecipe", ProductToRecipeUICanvasData{product});
    game.Do("run 1");
  };
  // The same canvas is shown twice with different products. Salad belongs to lettuce and must be
  // gone when bun is shown, or the grid has kept its old entries.
  show("lettuce");
  EXPECT_TRUE(game.Sees("Grid/salad"));
  game.Tap("ProductToRecipe/Panel/Close");
  show("bun");
  EXPECT_FALSE(game.Sees("Grid/salad"));
  EXPECT_FALSE(game.Shows("Grid/burger/Window/Padlock"));
  EXPECT_TRUE(game.Shows("Grid/cheeseburger/Window/Padlock"));
  game.Tap("Grid/cheeseburger");

  std::vector<std::string> clicks;
  for (const JsonNode& click : game.Signals("UIClickAnalyticsEvent")) clicks.emplace_back(click["Content"].text());
  // Other clicks may be among them. Each label begins with the product whose popup was open.
  EXPECT_THAT(clicks, IsSupersetOf({"lettuce-e", "bun-cheeseburger"}));
}

// The manager

TEST_F(Popups, TheManagersPopupFollowsHerTime) {
  game.Do("run 1");
  game.Tap("Right/Manager");
  EXPECT_TRUE(game.Sees("Away/Hire"));
  game.Do("console hire-manager 1 8");
  game.Do("run 1");
  EXPECT_FALSE(game.Sees("Away/Hire"));
  EXPECT_FLOAT_EQ(Part<Gauge>("Manager/Panel/Body/OnDuty/Time").share(), 0.1f);
  // The manager was hired for one minute, so 61 seconds outlast her time and the offer to hire
  // returns.
  game.Do("run 61");
  EXPECT_TRUE(game.Sees("Away/Hire"));
  game.Do("console hire-manager 8640 8");
  game.Do("run 1");
  // The gauge is not in proportion to the time: one minute filled a tenth of it, and 8640 minutes
  // fill 0.85. Those minutes are the 6 days named below, 8640 / 1440.
  EXPECT_FLOAT_EQ(Part<Gauge>("Manager/Panel/Body/OnDuty/Time").share(), 0.85f);

  Open("ManagerClaimPopup");
  EXPECT_THAT(game.Text("ManagerClaimPopup"), AllOf(HasSubstr("6 days"), HasSubstr("8 hours")));
  game.Tap("ManagerClaimPopup/Panel/Body/Great");
}

TEST_F(Popups, AButtonCanGiveManagersHoursOrEmptyATable) {
  game.Do("run 1");
  auto call = [&](const std::string& screen, const std::string& method, const std::string& with) {
    Open(screen);
    // Looks up the method by its name on the screen's object and passes the argument as text,
    // which is JSON for one method and a bare number for the other.
    findMethodOn(Part<Rectangle>(screen).object(), method).method(with);
  };
  call("OfflineIncome", "AddHoursToManager", R"({"durationIncrease": 84.5, "extraHours": 8})");
  Open("Manager");
  EXPECT_FLOAT_EQ(Part<Gauge>("Manager/Panel/Body/OnDuty/Time").share(), 0.5f);

  float before = game.Get<CustomerSatisfactionSystem>().Satisfaction();
  call("CustomerSatisfaction", "SetTableEmptied", "0");
  EXPECT_LT(game.Get<CustomerSatisfactionSystem>().Satisfaction(), before);
}

TEST_F(Popups, TheShopDoesNotLeadFromTheManagerToAnAbsenceThatNeverWas) {
  Open("Manager");
  game.Tap("Away/Hire");
  game.Tap("Shop/Panel/Close");
  EXPECT_FALSE(IsOpen("OfflineIncome"));
}

TEST_F(Popups, TheShopLeadsBackToWhatWasEarnedWhateverIsDoneThere) {
  game.Do("away 18000");
  game.Do("run 2");
  // The amount is already in the balance, but the counter leaves it out until it is collected. The
  // test therefore expects the balance less what was earned.
  const zeph::BigNum earned = game.Get<OfflineEarningAccessor>().EarnedAmount;  // paid, but to be seen as it lands
  EXPECT_EQ(game.Text("Top/Counters/Coins/Value"), (game.Balance("SC") - earned).GetReadableName());
  const std::vector<std::string> nothing, reading{"NightShift/Info", "InfoManager/Panel/Body/Done"},
      taking{"Free/1/Take"};
  for (const auto& deeds : {nothing, reading, taking}) {
    game.Tap("OfflineIncome/Panel/Body/Manager/Offer/Hire");
    for (const std::string& deed : deeds) game.Tap(deed);
    game.Tap("Shop/Panel/Close");
    // What was taken for free is shown in a popup of its own after the shop closes, and that has
    // to be claimed before the income is back.
    if (deeds == taking) game.Tap("ShopPurchasedItems/Panel/Body/Claim");
    EXPECT_TRUE(IsOpen("OfflineIncome"));
  }
  game.Tap("OfflineIncome/Panel/Body/Buttons/Collect");
  EXPECT_FALSE(IsOpen("OfflineIncome"));
}

TEST(Welcome, OffersNoManagerBeforeTheShopIsOpen) {
  // Builds its own game, because the fixture has the tutorials turned off and this offer depends
  // on how far they have come.
  RunningGame game({.tutorials = Tutorials::On});
  game.Do("open OfflineIncome");
  game.Do("run 1");
  EXPECT_TRUE(game.Shows("OfflineIncome/Panel/Body/Buttons/Collect"));
  EXPECT_FALSE(game.Shows("OfflineIncome/Panel/Body/Manager"));
}

TEST_F(Popups, AnExplanationFadesInAndLeadsBack) {
  Open("Manager");
  game.Do("tap Manager/Panel/Info");
  auto& last = Part<CanvasGroup>("InfoManager/Panel/Body/Hiring");
  // The last paragraph is still invisible after 0.9 seconds and fully there after 1.3, so the
  // paragraphs before it have had their time.
  game.Do("run 0.9");
  EXPECT_FALSE(IsOpen("Manager"));
  EXPECT_EQ(last.alpha(), 0);
  game.Do("run 0.4");
  EXPECT_EQ(last.alpha(), 1);
  EXPECT_THAT(game.Text("InfoManager"), AllOf(HasSubstr("2 hours"), HasSubstr("8 hours")));

  game.Tap("InfoManager/Panel/Body/Done");
  EXPECT_TRUE(IsOpen("Manager"));
  game.Tap("Manager/Panel/Close");
  EXPECT_TRUE(game.Sees("Right/Manager"));
}

// Satisfaction

TEST(SatisfactionRanges, AreCalledByTheirPercentages) {
  std::vector<float> three{0.3f, 0.7f, 1}, four{0.25f, 0.5f, 0.75f, 1};
  // Each bound is the upper end of its range and belongs to it. The last range is named by where
  // it starts, 70, so the one before it ends at 69 and not at 70.
  EXPECT_EQ(SatisfactionRangeText(three, 0), "30");
  EXPECT_EQ(SatisfactionRangeText(three, 1), "31–69");
  EXPECT_EQ(SatisfactionRangeText(three, 2), "70");
  EXPECT_EQ(SatisfactionRangeText(four, 1), "26–50");
  // A value on a bound counts to the lower range, so 0.3 is in range 0. Anything above the last
  // bound stays in the last range, as 1.5 does.
  for (auto [value, range] : {std::pair{0.f, 0u}, {0.3f, 0u}, {0.456f, 1u}, {1.f, 2u}, {1.5f, 2u}})
    EXPECT_EQ(SatisfactionRangeOf(three, value), range) << value;
  // Percentages are cut off, not rounded, but kept within the range as it is named. 0.456 gives
  // 45; 0.305 would give 30 but lies in the range from 31, so it gives 31; 0.7 lies in the range
  // up to 69 and gives 69.
  for (auto [value, percent] : {std::pair{0.3f, 30}, {0.305f, 31}, {0.456f, 45}, {0.7f, 69}, {0.705f, 70}, {1.f, 100}})
    EXPECT_EQ(SatisfactionPercent(three, value), percent) << value;
}

TEST_F(Popups, SatisfactionShowsItsNumbersAtOnceAndItsMoodInTime) {
  game.Do("run 1");
  game.Tap("Left/Mood");
  game.Tap("Meter/Explain");
  EXPECT_THAT(game.Text("Stage/Mode"), HasSubstr("So-so"));
  // Raises the signal by hand with 0.856. The figure, the result and the marked range follow at
  // once, while the mood on the stage takes up to three seconds.
  game.Get<CustomerSatisfactionSystem>().SatisfactionUpdated()(0.856f);
  EXPECT_EQ(game.Text("Meter/Value"), "85%");
  EXPECT_THAT(game.Text("Body/Result"), HasSubstr("1.5 times"));
  EXPECT_TRUE(game.Shows("Ranges/Happy/Current"));
  EXPECT_THAT(game.Text("Stage/Mode"), HasSubstr("So-so"));
  game.Do("run 3");
  EXPECT_THAT(game.Text("Stage/Mode"), HasSubstr("Delighted"));

  game.Tap("CustomerSatisfaction/Panel/Info");
  game.Tap("InfoCustomerSatisfaction/Panel/Close");
  EXPECT_FALSE(game.Get<IUICanvasManager>().IsAnyPopupOpen());
}

}  // namespace
