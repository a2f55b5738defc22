#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/asset_folders.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/events/world/event_world_bundle_ensurer_system.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/closing_world.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "support/full_disk.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using enum EventWorldState;
using testing::HasSubstr;
using testing::IsEmpty;

struct EventWorldScreens : testing::Test {
  static constexpr auto button = "PRWorldEvent", go = "EventWorldPopup/Panel/Body/Go",
                        start = "BeachPage/Panel/Body/Start";

  void HurryTo(EventWorldState state) {
    if (Beach().State() == Idle) game.Do("console trigger-event-world");
    for (int tries = 0; Beach().State() != state && tries < 3; ++tries) {
      game.Do("console hurry-event-worlds");
      game.Do("run 4");
    }
    ASSERT_EQ(Beach().State(), state);
  }
  void ClearTheView() { game.Get<IUICanvasManager>().CloseAllCanvases(true), game.Do("run 0.5"); }
  void Enter() {
    HurryTo(Active);
    game.Do("run 3");
    game.Tap(go);
    game.Tap(start);
    game.Do("run 6");
    ASSERT_EQ(World(), "PRWorld");
    game.Tap("WorldIntro/Panel/Body/Open");
    game.Do("run 3");
  }
  EventWorldAccessor& Beach() { return game.Get<EventWorldContextAccessor>().Get("PRWorld"); }
  std::string World() { return game.Get<universe::IWorldManager>().WorldIdentifier(); }

  RunningGame game{{.cloud = packedFolder() / "cloud"}};
};

TEST_F(EventWorldScreens, IsAnnouncedButCannotBeEnteredBeforeItsTimeOrAfter) {
  HurryTo(SilentTimer);
  game.Do("run 1");
  EXPECT_FALSE(game.Sees(button));
  HurryTo(VisibleTimer);
  EXPECT_THAT(game.Text(button), HasSubstr("Soon"));
  game.Tap(button);
  EXPECT_THAT(game.Text("BeachPage/Panel/Body/Card"), HasSubstr("Starting in 23h 59m"));
  EXPECT_THAT(game.Text("Card/Pass/Text"), HasSubstr("USD 4.99"));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap(start);
  HurryTo(Active);
  EXPECT_EQ(game.Text(start), "Start");
  HurryTo(CollectRewards);
  game.Tap(start);
  game.Do("run 3");
  EXPECT_EQ(World(), "USWorld");

  game.Tap("BeachPage/Panel/Close");
  EXPECT_THAT(game.Text(button), HasSubstr("Finished"));
  game.Tap(button);
  game.Tap(go);
  EXPECT_FALSE(game.Sees(button));
  game.Restart();
  EXPECT_EQ(Beach().State(), Idle);
}

TEST_F(EventWorldScreens, ARestartLeadsHomeAndThePageGoesOn) {
  Enter();
  EXPECT_FALSE(game.Sees(button));
  game.Restart();
  game.Do("run 5");
  EXPECT_EQ(World(), "USWorld");
  EXPECT_FALSE(game.Sees(go)) << "he has been there";
  ClearTheView();
  EXPECT_THAT(game.Text(button), HasSubstr("1d 23h"));
  game.Tap(button);
  EXPECT_EQ(game.Text(start), "Continue");
}

TEST_F(EventWorldScreens, TakesNoGemsForWhatMightNeverBeReady) {
  Enter();
  const zeph::BigNum gems = game.Balance("HC");
  const std::string pay = "Gem dialog/Dialog/Pay";
  game.Do("console add-gold -100");
  game.Tap("CookPlus/Sign/Plus/Face/Pop/Buy");
  game.Tap("Unlock/Panel/Body/Unlock");
  EXPECT_NE(game.Text(pay), "Closing soon");
  game.Do("console shorten-timer EVENTWORLD@30@PRWorld@level 171600");  // which leaves 20 minutes
  game.Do("run 1");
  game.Tap(pay);
  EXPECT_EQ(game.Text(pay), "Closing soon");
  game.Do("run 7");
  game.Tap("Unlock/Panel/Body/Unlock");
  EXPECT_EQ(game.Text(pay), "Closing soon");
  game.Tap(pay);
  EXPECT_EQ(game.Balance("HC"), gems);
}

TEST_F(EventWorldScreens, WhoIsInsideAtTheEndIsPaidOnceAndBroughtHome) {
  Enter();
  const zeph::BigNum gems = game.Balance("HC");
  game.Get<QuorEventPassContextAccessor>().GetCurrent().UnlockThreshold(5);
  HurryTo(CollectRewards);
  game.Do("run 3");
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Do(R"(fire RecipeUnlockedEvent {"RecipeIdentifier": "ribs"})");  // nobody can cook it any more
  game.Do("tap EventWorldPopup/Panel/Close");
  game.Do("run 0.1");
  EXPECT_EQ(Beach().State(), Idle);
  EXPECT_EQ(World(), "PRWorld");
  EXPECT_TRUE(game.Get<const IClosingWorld>().IsClosing()) << "until he is home";
  game.Do("run 11");
  EXPECT_EQ(World(), "USWorld");
  game.Restart();
  EXPECT_EQ(Beach().State(), Idle);
  EXPECT_EQ(game.Balance("HC"), gems + 10);
}

TEST_F(EventWorldScreens, WhoIsAwayAtTheEndIsPaidAtHomeAlsoForAPassThatComesLate) {
  Enter();
  game.Do("console skip-missions 5");
  game.Do("away 200000");
  game.Do("run 5");
  ClearTheView();
  ASSERT_EQ(Beach().State(), CollectRewards);
  const zeph::BigNum gems = game.Balance("HC");
  EXPECT_THAT(game.Text(button), HasSubstr("Claim"));
  game.Tap(button);
  EXPECT_THAT(game.Text("EventWorldPopup/Panel/Body/Rewards"), HasSubstr("10"));
  game.Get<QuorEventPassContextAccessor>().Get("PRWorld").ActivateEventPass();
  EXPECT_THAT(game.Text("EventWorldPopup/Panel/Body/Rewards"), HasSubstr("60"));
  game.Tap(go);
  game.Restart();
  EXPECT_EQ(Beach().State(), Idle);
  EXPECT_EQ(game.Balance("HC"), gems + 60);
}

TEST_F(EventWorldScreens, IsFetchedOverWifiOrWhenHeAsks) {
  auto isThere = [this] { return game.Get<EventWorldBundleEnsurerSystem>().GetData("PRWorld").EnsuredWorldBundles; };
  game.Do("network mobile");
  HurryTo(VisibleTimer);
  game.Do("run 5");
  EXPECT_FALSE(isThere());
  HurryTo(Active);
  game.Do("run 3");
  EXPECT_FALSE(isThere());
  game.Tap(go);
  game.Do("run 2");
  EXPECT_TRUE(game.Sees(start));
}

TEST_F(EventWorldScreens, ComesByItselfOnceThereIsWifi) {
  game.Do("network mobile");
  HurryTo(VisibleTimer);
  game.Do("network wifi");
  game.Do("run 3");
  EXPECT_TRUE(game.Get<EventWorldBundleEnsurerSystem>().GetData("PRWorld").EnsuredWorldBundles);
}

TEST_F(EventWorldScreens, AFullDiskIsNotBlamedOnTheNetwork) {
  game.Do("network off");
  HurryTo(Active);
  game.Do("run 3");
  game.Do("network wifi");
  {
    const FullDiskAt full(4096);
    game.Tap(go);
    EXPECT_THAT(game.Text("EventWorldPopup/Panel/Body/NoInternet"), HasSubstr("storage is full"));
  }
  game.TakeFaults();  // the writes that have failed
  game.Tap(go);
  game.Do("run 2");
  EXPECT_TRUE(game.Sees(start));
}

TEST_F(EventWorldScreens, WithoutANetworkThePopupStaysUntilThereIsOne) {
  game.Do("network off");
  HurryTo(Active);
  game.Do("run 3");
  game.Tap(go);
  EXPECT_TRUE(game.Shows("EventWorldPopup/Panel/Body/NoInternet"));
  game.Do("network wifi");
  game.Tap(go);
  game.Do("run 2");
  EXPECT_TRUE(game.Sees(start));
}

TEST_F(EventWorldScreens, NeedsNoNetworkOnceItIsOnTheDevice) {
  Enter();
  game.Do("at-start network off");
  game.Restart();
  game.Do("run 5");
  ClearTheView();
  game.Tap(button);
  game.Tap(start);
  game.Do("run 8");
  EXPECT_EQ(World(), "PRWorld");
}

}  // namespace
}  // namespace ladle::world
