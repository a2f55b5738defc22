/*
 * Plays the pantry, the screen where products are upgraded and unlocked, with coins, gems and
 * waiting times. Tests set a balance, open the pantry with a tap and work its rows by index; the
 * accessors then tell whether the screen and the economy agree. Which line of products it opens on
 * depends on the coins at that moment, so SetCoins has to come before the tap. Unlocks lead on to
 * a celebration, which opens over the pantry and only after its wait.
 */
#include <gmock/gmock.h>

#include "foundation/scenes/registrator.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct Pantry : Test, RunningGame {
  Pantry() : RunningGame({.tutorials = Tutorials::Off}) { Do("run 1"); }
  // Looks the accessor up on each call, so the tests hold no reference to it across a Restart().
  ProductAccessor& Product(const std::string& identifier) { return Get<ProductContextAccessor>().Get(identifier); }
  void SetCoins(zeph::BigNum amount) {
    EconomyAccessor& coins = Get<EconomyContextAccessor>().Get("SC");
    coins.RemoveCurrency(coins.CurrentAmount());
    coins.AddCurrency(amount);
  }
  /// With so many coins left, which also decides whether the pantry opens there.
  void OpenWithGarden(zeph::BigNum coins) {
    // The 80 coins are for buying the line; the balance is then set again, so exactly the given
    // amount is left whatever the line has cost.
    SetCoins(80);
    Do("console purchase-product-line PL2");
    Do("run 1");
    SetCoins(coins);
    Tap("Pantry");
  }
  // The restart follows so that the game starts with the changed setting. It also closes the
  // pantry, which has to be opened again.
  void SellUpgradesForGems() {
    Do("remote enable_hc_upgrade true");
    Restart();
  }
  std::string Title() { return Text("ProductLine/Panel/Plate/Title"); }
  bool IsOpen(const std::string& screen) { return Get<IUICanvasManager>().IsCanvasOpen(screen); }
};

TEST_F(Pantry, ATapBuysOneLevelAndAHoldGoesOnUntilTheCoinsAreGone) {
  SetCoins(2000);
  Tap("Pantry");
  Tap("0/Unlocked/Upgrade");
  EXPECT_EQ(Text("0/Unlocked/Recipes/Level/Text"), "Level 2");
  EXPECT_EQ(Text("0/Unlocked/Progress/Bar/Text"), "2/10");
  EXPECT_THAT(Text("0/Unlocked/Stock/Value"), AllOf(StartsWith("12 "), EndsWith("14")));

  Do("hold 0/Unlocked/Upgrade 0.45");
  // The short hold buys one level, from 2 to 3, and the release must not count as a tap on top of
  // it.
  EXPECT_EQ(Product("bun").CurrentLevelState(), 3) << "letting go buys no further one";
  Do("hold 0/Unlocked/Upgrade 3");
  EXPECT_GT(Product("bun").CurrentLevelState(), 5);
  EXPECT_FALSE(Product("bun").UpgradeCanBeAfforded());
  Do("run 0.5");
  EXPECT_TRUE(Sees("0/Unlocked/Upgrade")) << "a hold never ends in the offer of gems";
}

Task<> PayLater(Lifetime&, EconomyAccessor& coins, zeph::BigNum amount) {
  // The payment arrives one second into the hold of 1.5 s, which leaves half a second for the
  // button to notice it.
  co_await seconds(1);
  coins.AddCurrency(amount);
}

TEST_F(Pantry, AFingerThatStaysBuysAgainWhenCoinsComeIn) {
  SetCoins(0);
  Tap("Pantry");
  struct : Lifetime {
  } test;
  // The amount is exactly the price of one level, so the hold can end at level 2 and no higher.
  // The price is read before the wait begins.
  PayLater(test, Get<EconomyContextAccessor>().Get("SC"), Product("bun").GetCurrentUpgradePrice().Amount()).forget();
  Do("hold 0/Unlocked/Upgrade 1.5");
  EXPECT_EQ(Product("bun").CurrentLevelState(), 2);
}

TEST_F(Pantry, TheLastLevelPaysItsRewardOnce) {
  // Enough that coins never stop the hold, which therefore ends at the last level.
  SetCoins(1e30);
  zeph::BigNum gems = Balance("HC");
  Tap("Pantry");
  Do("hold 0/Unlocked/Upgrade 4");
  Do("run 1");
  EXPECT_TRUE(Shows("0/Unlocked/Max"));
  EXPECT_FALSE(Sees("0/Unlocked/Upgrade") || Sees("0/Unlocked/Reward"));
  EXPECT_THAT(TakeFaults(), IsEmpty());
  Restart();
  // Checked after a restart, so a reward paid once more on loading would show up too.
  EXPECT_EQ(Balance("HC"), gems + 5);
}

TEST_F(Pantry, GemsMakeUpForCoinsOnlyWhereTheRemoteConfigurationSaysSo) {
  SetCoins(0);
  Tap("Pantry");
  Tap("0/Unlocked/Upgrade");
  EXPECT_FALSE(Sees("Dialog/Pay"));
  // Without the setting the button explains the refusal instead of offering gems.
  EXPECT_TRUE(Shows("0/Unlocked/Upgrade/Why"));

  SellUpgradesForGems();
  // Coins in plenty keep the loop below from running forever on a refused upgrade. It stops one
  // level short, so that the purchase with gems is the one that reaches the last level and earns
  // the reward of 5.
  SetCoins(1e30);
  while (Product("bun").CurrentLevelState() < Product("bun").LevelStateCount() - 1) Product("bun").AttemptUpgrade();
  SetCoins(0);
  zeph::BigNum gems = Balance("HC");
  Tap("Pantry");
  Tap("0/Unlocked/Upgrade");
  int asked = std::stoi(Text("Dialog/Pay"));
  Tap("Dialog/Pay");
  EXPECT_TRUE(Product("bun").ReachedMaxUpgrade());
  EXPECT_EQ(Balance("HC"), gems - asked + 5) << "the last level's reward, as with coins";
}

TEST_F(Pantry, WithoutGemsTheirDialogLeadsToTheShop) {
  SellUpgradesForGems();
  SetCoins(0);
  Get<EconomyContextAccessor>().Get("HC").RemoveCurrency(Balance("HC"));
  Tap("Pantry");
  Tap("0/Unlocked/Upgrade");
  Tap("Dialog/Pay");
  EXPECT_TRUE(IsOpen("Shop"));
  // The tap on the pay button has led to the shop and must not have given the level away.
  EXPECT_EQ(Product("bun").CurrentLevelState(), 1);
  Tap("Shop/Panel/Close");
  Tap("Pantry");
  EXPECT_TRUE(Sees("0/Unlocked/Upgrade"));
}

TEST_F(Pantry, ACelebrationAndAProductsRecipesLeadToTheMenuAndLeaveItUsable) {
  OpenWithGarden(300);
  Tap("1/Locked/Unlock");
  Do("run 1.5");
  Tap("Recipe/Action");
  // The celebrated product leads to the menu at a recipe that uses it, still locked and ready to
  // be unlocked.
  EXPECT_TRUE(Sees("salad/Front/Locked/Unlock"));
  Tap("Menu/Panel/Close");
  Tap("Pantry");
  Tap("0/Unlocked/Recipes");
  Tap("cheeseburger");
  EXPECT_TRUE(Sees("cheeseburger/Front/Locked/Unlock"));
  EXPECT_FALSE(IsOpen("ProductLine") || IsOpen("ProductToRecipe"));
}

TEST_F(Pantry, AnUnlockIsCelebratedAndCountedAfterwards) {
  OpenWithGarden(300);
  EXPECT_EQ(Title(), "Garden") << "where something can be unlocked";
  EXPECT_FALSE(Sees("2/Locked/Unlock")) << "potatoes need lettuce";
  Do("tap 1/Locked/Unlock");
  Do("run 0.5");
  // While the pantry waits for the celebration, its close button is out of reach.
  EXPECT_FALSE(Sees("Panel/Close"));
  const std::string all = "/" + toText(Get<ProductContextAccessor>().GetAllProductIdentifiers().size());
  // The count stays at 2 until the celebration has been closed. The total comes from the accessor,
  // so adding a product does not break the test.
  EXPECT_EQ(Text("Panel/Unlocked/Text"), "2" + all);
  Do("run 2");
  ASSERT_TRUE(IsOpen("SuccessfulProductUnlocked"));
  Tap("540 1800");
  EXPECT_EQ(Text("Panel/Unlocked/Text"), "3" + all);
  EXPECT_TRUE(Sees("1/Unlocked/Upgrade") && Sees("2/Locked/Unlock"));
}

TEST_F(Pantry, OpensWhereSomethingCanBeBought) {
  OpenWithGarden(1'000'000);
  // With a million coins the first line has something to buy, whereas 300 coins open the garden in
  // the test above. Once the dough has been paid for, the choice falls on the garden.
  EXPECT_EQ(Title(), "Bakery");
  Tap("1/Locked/Unlock");
  Tap("ProductLine/Panel/Close");
  Tap("Pantry");
  EXPECT_EQ(Title(), "Garden") << "the dough is on its way";
}

TEST_F(Pantry, WhatTakesItsTimeCountsDownAlsoAfterARestart) {
  SetCoins(450'000);
  Tap("Pantry");
  Tap("1/Locked/Unlock");
  EXPECT_FALSE(Sees("1/Locked/Unlock"));
  Restart(30);
  // Clears away what the start may have opened, so that only the pantry is on screen.
  Get<IUICanvasManager>().CloseAllCanvases(true);
  Do("open ProductLine");
  Do("run 1");
  // After 30 s away between 20 and 29 s are left, so the absence has counted towards the wait.
  EXPECT_THAT(Text("1/Locked/On its way/Timer/Text"), MatchesRegex("2[0-9]s"));
  Do("run 31");
  EXPECT_TRUE(IsOpen("SuccessfulProductUnlocked"));
}

TEST_F(Pantry, ClosedItForgetsTheUnlockThatItWaitedFor) {
  OpenWithGarden(300);
  Do("tap 1/Locked/Unlock");
  // Closes the pantry while it waits for the lettuce, before the celebration could open.
  Get<IUICanvasManager>().CloseAllCanvases(true);
  Do("run 2");
  SetCoins(2000);
  Do("console purchase-product potato");
  Do("run 18");
  // Makes sure that an unlock really took place; otherwise a missing celebration would prove
  // nothing.
  ASSERT_TRUE(Product("potato").IsUnlocked());
  EXPECT_FALSE(IsOpen("SuccessfulProductUnlocked"));
  Tap("Pantry");
  // A pantry that still waited for the old unlock would keep its close button hidden.
  EXPECT_TRUE(Sees("Panel/Close"));
}

TEST_F(Pantry, ArrowsGoRoundTheOwnedLinesAndTakeKeysAndUnlocksAlong) {
  OpenWithGarden(0);
  EXPECT_EQ(Title(), "Bakery");
  EXPECT_TRUE(zeph::Registrator::KeyExists("ProductUpgrade_bun"));
  // Two lines are owned, so Next twice comes back to the bakery, and Previous from there goes
  // round to the garden.
  for (auto [arrow, line] : {std::pair{"Next", "Garden"}, {"Next", "Bakery"}, {"Previous", "Garden"}}) {
    Tap(std::string("Arrows/") + arrow);
    EXPECT_EQ(Title(), line);
  }
  // Registered keys belong to the line on show: those of the bakery must go when the garden takes
  // its place.
  EXPECT_FALSE(zeph::Registrator::KeyExists("ProductUpgrade_bun"));
  EXPECT_TRUE(zeph::Registrator::KeyExists("ProductUnlock_lettuce"));
  // The unlock comes from the console and not from a tap, and the line reached by the arrows must
  // celebrate it all the same.
  Do("console unlock-product lettuce");
  Do("run 2");
  EXPECT_TRUE(IsOpen("SuccessfulProductUnlocked"));
}

TEST_F(Pantry, ASaleShowsWhatItTakesOff) {
  Tap("Pantry");
  // The accessor is told of the sale directly, and the open row must follow without being opened
  // again.
  Product("bun").ProductSaleBoostChanged(true);
  EXPECT_EQ(Text("0/Unlocked/Upgrade/Discount/Text"), "-50%");
  Product("bun").ProductSaleBoostChanged(false);
  EXPECT_FALSE(Shows("0/Unlocked/Upgrade/Discount"));
}

TEST(Discounts, AreWholePercent) {
  // As a float 0.8 lies slightly above its value, so the discount comes to 19.9999988 and still
  // has to read 20, while 66.7 goes down to 66.
  for (auto [multiplier, percent] : {std::pair{0.8f, 20}, {0.75f, 25}, {0.333f, 66}})
    EXPECT_EQ(DiscountPercent(multiplier), percent);
}

}  // namespace
}  // namespace ladle::world
