/*
 * Plays the sale of tables, cooks and product lines from the plus in the world to the popup and
 * its buy button. Tests set the balance, tap the plus, and then compare what is owned, what was
 * paid, whether the ghost of the bought thing is shown and what the camera does. Popup, plus,
 * ghost and camera have to change together, also when the popup is closed from outside, when coins
 * arrive while it is open and when the game restarts during a wait.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "foundation/scenes/registrator.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "support/popups.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

// "/Grey" or "/Green" is appended to these paths to ask for the colour of the button.
const std::string tablePlus = "TablePlus/Sign/Plus/Face/Pop/Buy", cookPlus = "CookPlus/Sign/Plus/Face/Pop/Buy";
const std::string ghost = "TablePoints/1/table-ghost", buy = "Body/Unlock";

struct UnlockPopup : testing::Test, RunningGame {
  UnlockPopup() : RunningGame({.tutorials = Tutorials::Off}) { Do("run 1"); }

  // Empties the balance before adding, so the result is exactly the amount, whatever the game
  // started with or a test has earned.
  void SetCoins(zeph::BigNum amount) {
    EconomyAccessor& coins = Get<EconomyContextAccessor>().Get("SC");
    coins.RemoveCurrency(coins.CurrentAmount());
    coins.AddCurrency(amount);
  }
  // Tables count from 0 here: with one table owned, index 1 is the next one for sale, the same
  // index as in the path of the ghost.
  zeph::BigNum Price() { return Get<TablesContextAccessor>().GetUnlockPrice(1).Amount(); }
  int Tables() { return Get<TablesContextAccessor>().GetUnlockedTableCount(); }
  // Following nullptr means following nothing. This says nothing about a lock, which is asked for
  // separately with IsLocked().
  bool IsCameraFree() { return Get<ICameraController>().IsFollowing(nullptr); }
};

TEST_F(UnlockPopup, ThePlusTurnsGreenAtThePriceAndSellsOneTable) {
  // One coin short must still be grey, and the exact price must be enough.
  SetCoins(Price() - zeph::BigNum(1));
  EXPECT_TRUE(Shows(tablePlus + "/Grey"));
  EXPECT_FALSE(Shows("TablePlus/Sign/Arrow/Bob/Face"));
  SetCoins(Price());
  EXPECT_TRUE(Shows(tablePlus + "/Green"));
  EXPECT_TRUE(Shows("TablePlus/Sign/Arrow/Bob/Face"));

  Do("run 0.5");
  Tap(tablePlus);
  EXPECT_TRUE(Shows(ghost));
  EXPECT_FALSE(Shows(tablePlus));
  // Only the plus whose popup is open hides; the one for cooks stays.
  EXPECT_TRUE(Shows(cookPlus));
  EXPECT_THAT(TakeFaults(), testing::IsEmpty());
  Tap(buy);
  EXPECT_EQ(Tables(), 2);
  EXPECT_EQ(Balance("SC"), zeph::BigNum(0));
  EXPECT_FALSE(Shows(ghost));
  // Having paid the exact price leaves 0 coins, so the plus that returns for the following table
  // is grey.
  EXPECT_TRUE(Shows(tablePlus + "/Grey"));
  EXPECT_TRUE(IsCameraFree());
}

TEST_F(UnlockPopup, GemsMakeUpForMissingCoins) {
  SetCoins(zeph::BigNum(10));
  zeph::BigNum gems = Balance("HC");
  Tap(tablePlus);
  Tap(buy);
  // The first tap on the buy button sells nothing; it only opens the dialog that asks for gems.
  EXPECT_EQ(Tables(), 1);
  // The gem price is read from the button, so the test holds for any price as long as the text
  // begins with digits.
  zeph::BigNum asked(std::stoi(Text("Dialog/Pay")));
  Tap("Dialog/Pay");
  EXPECT_EQ(Tables(), 2);
  EXPECT_EQ(Balance("HC"), gems - asked);
  EXPECT_FALSE(Sees(buy));
}

TEST_F(UnlockPopup, GemsAreNoLongerOfferedOnceTheCoinsHaveComeIn) {
  SetCoins(zeph::BigNum(10));
  Tap(tablePlus);
  Tap(buy);
  ASSERT_TRUE(Sees("Dialog/Pay"));
  // The coins come in behind the open dialog, which has to withdraw its offer by itself.
  SetCoins(Price());
  Do("run 0.3");
  EXPECT_FALSE(Sees("Dialog/Pay"));
}

TEST_F(UnlockPopup, KeepsTheCameraWhileBoostsBegin) {
  Tap(tablePlus);
  for (const char* boost : {"Cutter", "Jukebox"}) Do(std::string("console start-boost ") + boost + " 60");
  Do("run 10");
  // Without a boost that has really begun, the check of the camera would prove nothing, so the
  // test stops here if there is none.
  ASSERT_TRUE(Get<const BoostContextAccessor>().JukeboxBoostUsed());
  EXPECT_TRUE(Get<ICameraController>().IsLocked());
}

TEST_F(UnlockPopup, ClosedFromOutsideItLetsGoAtOnceAndCanBeOpenedAgain) {
  Tap(tablePlus);
  EXPECT_FALSE(IsCameraFree());
  Get<IUICanvasManager>().CloseCanvas("Unlock");
  // No time runs between closing and this check, so the camera must be released within the call
  // and not at the end of an animation.
  EXPECT_TRUE(IsCameraFree());
  Do("open Unlock");
  Do("run 1");
  EXPECT_TRUE(Sees(buy));
  EXPECT_TRUE(Shows(ghost));
  // One closing has sent one event, and opening the popup again adds none.
  EXPECT_EQ(Signals("UnlockPopupClosedEvent").size(), 1u);
  Tap("Panel/Close");
  EXPECT_FALSE(Shows(ghost));
  EXPECT_TRUE(Shows(tablePlus));
}

TEST_F(UnlockPopup, TheCameraShowsTheLineAndNotItsPlus) {
  Do("console add-gold 1000000");
  HoldBackRewards(*this);
  Do("console add-experience 400");
  Do("console purchase-product-line PL2");
  Do("run 1");
  Tap("Lines/Plus/Sign/Plus/Face/Pop/Buy");
  // The camera has to follow the object registered for the place of the line, although the tap
  // went to the plus.
  EXPECT_TRUE(Get<CameraManager>().IsCameraFollowing(zeph::Registrator::Get("productLinePosition2")->object()));
}

TEST_F(UnlockPopup, ThePlusGivesWayToATimerAlsoAfterARestart) {
  Do("console add-gold 1e12");
  HoldBackRewards(*this);
  Do("console add-experience 1000");  // too little for an offer of the shop
  // The first cook comes at once and the second has to be waited for, which is why the plus is
  // gone after the loop.
  for (int i = 0; i < 2; ++i) {
    Tap(cookPlus);
    Tap(buy);
    Do("run 2");
  }
  EXPECT_FALSE(Shows(cookPlus));
  RestartUngreeted(*this, 60);
  HoldBackRewards(*this);
  Do("run 1");
  Get<IUICanvasManager>().CloseAllCanvases(true);  // the first of the levels has its popup
  // A change of the balance must not bring the plus back while the finished cook still waits for a
  // tap, although there are coins enough for another.
  Do("console add-gold 1");
  Do("run 1.5");
  EXPECT_FALSE(Shows(cookPlus));
  Tap("Tick/Take");
  EXPECT_EQ(Get<WorkersContextAccessor>().GetOwnedCookCount(), 3);
  EXPECT_TRUE(Shows(cookPlus));
}

}  // namespace
}  // namespace ladle::world
