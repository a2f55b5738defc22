/*
 * Drives world signs through a running game and checks what they show, how long they stay and what
 * replaces it. A test puts one or more signs from a prefab into the timer manager's scene, calls
 * the sign as its owner would, lets game time pass with "run" and then looks the result up by a
 * path that starts with the name given to the sign. Times are picked just before and just after a
 * limit, so changing a sign's duration means changing these numbers too.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/prefab/prefabs.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/production/signs/circle_progress_ui_view.hpp"
#include "game/production/signs/cook_world_ui_shower.hpp"
#include "game/production/signs/customer_world_ui_shower.hpp"
#include "game/production/signs/delivery_world_ui_shower_view.hpp"
#include "game/production/signs/stock_bubbles.hpp"
#include "game/production/unlocks/unlock_timer_world_ui.hpp"
#include "game/production/unlocks/unlock_timer_world_ui_manager.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using testing::HasSubstr;

/// Signs without their owners, in the middle of the view.
struct Signs : testing::Test, RunningGame {
  Signs() : RunningGame({.tutorials = Tutorials::Off}) {}

  // The name becomes the first part of paths such as "Tried/Denied/Sign", so two signs in one test
  // need different names. With aside = 6 a sign stands at (-11, 0, -2) instead of (-5, 0, 4). The
  // prefab must contain a Sign, as the result of the search is dereferenced unchecked.
  template <class Sign>
  Sign& Make(const std::string& prefab, const std::string& name, float aside = 0) {
    Object& made = Get<Prefabs>().make("prefabs/signs/" + prefab + ".json", Get<UnlockTimerWorldUIManager>().scene());
    made.setName(name);
    made.setPosition({-5 - aside, 0, 4 - aside});
    return *made.getBelow<Sign>();
  }
};

// A repeated mood starts its two seconds afresh. The last of the five calls is 0.33 s old when the
// loop ends, so the checks fall at 1.83 s and 2.13 s after it, though the first call is by then
// more than three seconds old.
TEST_F(Signs, AMoodStaysForTwoSecondsAndDoesNotWander) {
  auto& guest = Make<CustomerWorldUIShower>("guest", "Tried");
  for (int i = 0; i < 5; ++i) {
    guest.ShowFailed();
    Do("run 0.33");
  }
  Do("run 1.5");
  EXPECT_TRUE(Shows("Tried/Denied/Sign"));
  Do("run 0.3");
  EXPECT_FALSE(Shows("Tried/Denied/Sign"));
  EXPECT_EQ(guest.object().find("Denied")->localPosition(), glm::vec3(0));
}

// The second job starts 0.05 s after the first has run out. One second of four gives a share of
// 0.25, and after 4.3 s the sign must be gone.
TEST_F(Signs, TheNextDishTakesOverTheRingAtOnce) {
  auto& cook = Make<CookWorldUIShower>("cook", "Tried");
  cook.ShowSuccessful(1, "burger");
  Do("run 1.05");
  cook.ShowSuccessful(4, "pizza");
  Do("run 1");
  EXPECT_EQ(cook.object().find("Cooking/Sign/Icon")->get<ImageView>()->icon(), "Pizza");
  EXPECT_NEAR(cook.object().getBelow<Ring>()->share(), 0.25, 0.02);
  Do("run 3.3");
  EXPECT_FALSE(Shows("Tried/Cooking/Sign"));
}

TEST_F(Signs, ACancelledRingIsGoneUntilTheNextJob) {
  auto& waiter = Make<CircleProgressUIView>("waiter", "Tried");
  RadialTimer& ring = *waiter.object().getBelow<RadialTimer>();
  waiter.StartProgressUI(4);
  Do("run 1");
  ring.Cancel();
  // This second shows that the cancelled ring does not go on filling; the next job then starts
  // from zero and is half done after 1 s of 2.
  Do("run 1");
  EXPECT_EQ(ring.FillRate(), 0);
  EXPECT_FALSE(ring.object().isActive());
  waiter.StartProgressUI(2);
  Do("run 1");
  EXPECT_NEAR(ring.FillRate(), 0.5, 0.02);
  EXPECT_TRUE(ring.object().isActive());
}

TEST_F(Signs, ADeliveryTellsMoreForEightSeconds) {
  auto& delivery = Make<DeliveryWorldUIShowerView>("delivery", "Tried");
  delivery.EnableCanvas("burger", 5);
  // Food 1 is reported twice, yet the list below must have three entries: a repeated status
  // updates its entry and adds none.
  for (int food : {0, 1, 1, 2}) delivery.FoodStatusChanged(food, BixOrderStatus::Cooking, "burger");
  EXPECT_EQ(Text("Tried/Sign/Small"), "×5");
  Tap("Tried/Sign/Small/Touch");
  EXPECT_THAT(Text("Tried/Sign/Large"), HasSubstr("Deliver 5"));
  Object& foods = *delivery.object().find("Sign/Large/Foods");
  ASSERT_EQ(foods.children().size(), 3u);
  EXPECT_EQ(foods.getBelow<ImageView>()->icon(), "Burger");
  EXPECT_THAT(TakeFaults(), testing::IsEmpty());
  Do("run 7.5");
  EXPECT_FALSE(Shows("Tried/Sign/Large"));

  Tap("Tried/Sign/Small/Touch");
  // The large sign has just been opened again, so it goes while its time is still running. From
  // here on the reference delivery is dangling and must not be used.
  delivery.object().destroy();
  Do("run 9");  // its timer finds nobody
}

TEST_F(Signs, TimersAtOnePlaceStandStillWhereEachCanBeSkipped) {
  const std::vector<std::string> names{"Left", "Middle", "Right"};
  for (const std::string& name : names) Make<UnlockTimerWorldUI>("timer", name);
  // Only a tenth of a unit away, at (-5.1, 0, 3.9), so it crowds the three that share one spot.
  Make<UnlockTimerWorldUI>("timer", "Beside", 0.1f);
  Do("run 2");
  auto place = [&](const std::string& name) {
    return Get<UnlockTimerWorldUIManager>().scene().find(name)->find("Sign/Pop")->localPosition();
  };
  // The first two seconds are for the signs to move apart; after that less than 0.01 of movement
  // in a second counts as standing still.
  const glm::vec3 before = place("Right");
  Do("run 1");
  EXPECT_LT(glm::distance(place("Right"), before), 0.01f);
  for (const std::string& name : names) {
    Tap(name + "/Sign/Pop/Buttons/Skip");
    Do("run 0.7");
    EXPECT_TRUE(Shows(name + "/Sign/Pop/Buttons/Pair")) << name;
  }
  TakeFaults();  // without a purchase they keep their samples
}

TEST_F(Signs, OnlyOneStockSignStaysOpenAndNotForLong) {
  auto& buns = Make<ProductStockUIShowerView>("stock", "Buns");
  auto& dough = Make<ProductStockUIShowerView>("stock", "Doughs", 6);
  buns.Setup("bun");
  dough.Setup("dough");
  // Both are opened in a row with no time between, so opening the buns has to close the doughs.
  dough.ShowUI();
  buns.ShowUI();
  Do("run 1");
  EXPECT_FALSE(Shows("Doughs/Bubble"));
  ProductAccessor& bun = Get<ProductContextAccessor>().Get("bun");
  // Spending the whole stock while the sign is open must change its text to zero without another
  // ShowUI().
  bun.SpendIngredient(bun.OwnedAmount());
  EXPECT_EQ(Text("Buns/Bubble"), "0/" + std::to_string(bun.GetCurrentMaxStock()));
  Do("run 3.6");
  EXPECT_FALSE(Shows("Buns/Bubble"));

  buns.ShowUI();
  Do("run 0.5");
  // The sign is checked about 1.1 s after opening, well before the 4.6 s allowed above, so that
  // the drag closes it and not the passing of time.
  Do("drag 900 500 700 500 0.3");
  Do("run 0.3");
  EXPECT_FALSE(Shows("Buns/Bubble"));
}

}  // namespace
}  // namespace ladle::world
