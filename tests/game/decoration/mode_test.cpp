// The decoration mode as a player has it: by touch, and across restarts.
#include <gmock/gmock.h>

#include "engine/scene/scene.hpp"
#include "engine/sound/mixer.hpp"
#include "engine/view/mesh_view.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/decoration/ui/decoration_spot_indicator_ui.hpp"
#include "game/decoration/ui/decoration_spot_ui_manager.hpp"
#include "game/economy/decoration/decorations_data_holder.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/shop/offers/shop_offer_popup_system.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/signals.hpp"
#include "support/popups.hpp"
#include "support/running_game.hpp"
#include "support/second_world.hpp"
#include "support/worlds.hpp"

namespace ladle::world {
namespace {

using namespace testing;

const std::string walls = "Walls/Pin/Sign/Pop/Hop/Marker", tiles = "Kitchen floor/Pin/Sign/Pop/Hop/Marker";

struct Decorator : RunningGame {
  explicit Decorator(std::vector<std::filesystem::path> content = {})
      : RunningGame({.content = std::move(content), .tutorials = Tutorials::Off}) {
    Do("run 0.2");
    HoldBackRewards(*this);
  }
  void ReachLevel(int level) {
    while (Get<LevelAccessor>().Level() < level) Do("console add-experience 10");
  }
  void Enter() {
    Tap("Corner/Decoration");
    Do("run 1.2");
  }
  void Open(const std::string& marker) {
    ReachLevel(4);
    Enter();
    Tap(marker);
  }
  bool IsCameraFree() { return Get<ICameraController>().IsFollowing(nullptr); }
  bool IsOpen(const std::string& screen) { return Get<IUICanvasManager>().IsCanvasOpen(screen); }
  std::string Walls() {
    for (auto* spot : driver().container().get<Scene>("Spots").getAll<SkinManager>())
      if (spot->Cluster().clusterID == "walls")
        return spot->object().getBelow<MeshView>(Object::Inactive::Skip)->mesh();
    return "";
  }
};

TEST(Decorating, ASkinIsTriedOnBoughtOnceAndKept) {
  Decorator game;
  game.Do("console add-currency DT 20");
  game.Open(walls);
  EXPECT_FALSE(game.IsCameraFree() || game.Shows(tiles) || game.Sees("Mode/Done"));
  game.Tap("Body/3");
  EXPECT_THAT(game.Walls(), HasSubstr("copper"));
  EXPECT_THAT(game.TakeFaults(), IsEmpty());
  game.Tap("Outside");
  EXPECT_THAT(game.Walls(), HasSubstr("shabby"));
  EXPECT_TRUE(game.IsCameraFree());

  game.Tap(walls);
  game.Do("tap 2/Buy");
  EXPECT_EQ(game.Balance("DT"), 5);
  game.Do("run 0.5");
  EXPECT_THAT(game.Walls(), HasSubstr("diner"));
  EXPECT_FALSE(game.IsCameraFree() || game.Shows(walls)) << "he watches the change";
  game.Do("run 1.5");
  EXPECT_TRUE(game.IsCameraFree());
  EXPECT_EQ(game.Text("Progress/Bar"), "37%");
  EXPECT_EQ(game.Signals("DecorationUsageEvent").at(0)["Content"].text(), "walls-wallsDiner");

  for (std::string cell : {"0", "2"}) {
    game.Tap(walls);
    game.Tap(cell + "/Select");
    game.Do("run 1");
  }
  game.Tap("Mode/Done");
  game.Do("run 1");
  EXPECT_TRUE(game.Sees("Buttons/Menu") && !game.Shows(walls));
  game.Restart();
  EXPECT_THAT(game.Walls(), HasSubstr("diner"));
  EXPECT_EQ(game.Balance("DT"), 5);
}

TEST(Decorating, WhoCannotPayIsLedToTheShop) {
  Decorator game;
  game.Open(tiles);
  game.Tap("1/Buy");
  EXPECT_TRUE(game.IsOpen("Shop") && game.IsCameraFree());
  game.Get<IUICanvasManager>().CloseAllCanvases(true);
  game.Do("run 1");
  EXPECT_TRUE(game.Sees(tiles) && game.Sees("Mode/Done"));
  EXPECT_FALSE(game.Sees("Buttons/Menu"));
}

TEST(Decorating, ASkinThatIsTappedBeforeItIsLoadedIsTriedOnThen) {
  Decorator game;
  game.Enter();
  auto markers = game.Get<DecorationSpotUIManager>().Spots();
  auto marker = std::ranges::find(markers, "walls", &DecorationSpotIndicatorUI::ClusterId);
  game.Get<IUICanvasManager>().RequestCanvas("decorationFooterUI", (*marker)->FooterData());
  game.Do("run 1");
  game.Tap("Body/3");
  EXPECT_THAT(game.Walls(), HasSubstr("shabby"));
  (*marker)->FooterData().SkinManager->ChangeFocus(true);  // as the marker's tap does
  game.Do("run 0.3");
  EXPECT_THAT(game.Walls(), HasSubstr("copper"));
}

TEST(Decorating, TheMarkersStayWhereNoFooterComes) {
  Decorator game;
  game.ReachLevel(4);
  game.Enter();
  game.Do("run 2");
  game.Get<IUICanvasManager>().UnregisterCanvas("decorationFooterUI");
  game.Tap(walls);
  EXPECT_THAT(game.TakeFaults(), Not(IsEmpty()));
  EXPECT_TRUE(game.Shows(walls) && game.Sees("Mode/Done"));
}

TEST(Decorating, ALevelOpensASpotWhichIsNewUntilItIsTapped) {
  Decorator game;
  game.Enter();
  game.Do("tap " + tiles);
  EXPECT_EQ(game.Text(tiles + "/Level"), "Opens at level 4");
  EXPECT_FALSE(game.IsOpen("decorationFooterUI"));
  game.Tap("Mode/Done");
  game.ReachLevel(4);
  game.Do("run 1");
  EXPECT_TRUE(game.Shows("Corner/Decoration/Badge/Mark"));
  game.Enter();
  EXPECT_TRUE(game.Shows(tiles + "/New"));
  game.Tap(tiles);
  game.Tap("Outside");
  EXPECT_TRUE(game.Shows(walls + "/New") && !game.Shows(tiles + "/New"));
}

TEST(Decorating, TheCameraComesFreeWhateverEndsTheFooter) {
  SecondWorld italy;
  for (auto commands : std::vector<std::vector<std::string>>{
           {"open Manager"},
           {"console switch-decoration-mode"},
           {"tap 1/Buy", "put-away 60", "open Manager"},
           {"tap 1/Buy", "console switch-world ItalyWorld", "run 8", "console switch-world USWorld", "run 6"}}) {
    Decorator game({italy.path()});
    game.Do("console add-currency DT 5");
    game.Open(walls);
    game.Tap("Body/3");
    for (auto& command : commands) game.Do(command);
    game.Do("run 2");
    EXPECT_TRUE(game.IsCameraFree() && !game.IsOpen("decorationFooterUI")) << commands.back();
    EXPECT_THAT(game.Walls(), Not(HasSubstr("copper"))) << commands.back();
    EXPECT_NE(game.Get<DecorationAccessor>().IsDecorationUnlocked("wallsSunny"), game.Balance("DT") == 5);
  }
}

TEST(Decorating, TheRestaurantIsHeardAgainHoweverTheModeHasEnded) {
  for (const char* end : {"sleep 400", "console switch-world ItalyWorld"}) {
    Decorator game;
    game.Enter();
    const Mixer& mixer = game.Get<Mixer>();
    EXPECT_NE(mixer.parameter("WorldVolume"), mixer.initialParameter("WorldVolume"));
    game.Do(end);
    game.Do("run 5");
    EXPECT_EQ(mixer.parameter("WorldVolume"), mixer.initialParameter("WorldVolume")) << end;
  }
}

TEST(Decorating, APopupThatFallsDueOnTheWayInWaitsForTheWayOut) {
  RunningGame game({.tutorials = Tutorials::Off});
  game.Do("run 1");
  game.Do("console add-experience 100");
  game.Do("run 0.7");
  game.Tap("Corner/Decoration");
  game.Do("run 1.2");
  game.Tap("Mode/Done");
  game.Do("run 2");
  EXPECT_TRUE(game.Sees("Choices/Collect"));
}

TEST(Decorating, MarkersStayAsideWhileTheyAreHiddenOrASpotIsOpen) {
  Decorator game;
  game.ReachLevel(4);
  game.Do("tap Corner/Decoration");
  while (!game.Shows(tiles)) game.Do("run 0.05");
  ASSERT_FALSE(game.Shows(walls));
  game.Get<DecorationSpotUIManager>().Spots().front()->OnClick();  // before the others have come
  game.Do("run 2");
  EXPECT_FALSE(game.Shows(walls));
  game.Tap("Outside");
  for (bool isShown : {false, true}) {
    game.Tap("Mode/Hide");
    EXPECT_EQ(game.Shows(walls), isShown);
  }
}

TEST(Decorating, ATutorialPutsAllMarkersAsideAndBringsOneBack) {
  Decorator game;
  game.ReachLevel(4);
  game.Enter();
  game.Get<DecorationModeUIManager>().FocusChangeLockedByTutorial = true;
  game.Get<SignalBus>().fire(FocusForceClose{});
  game.Do("run 1");
  EXPECT_FALSE(game.Shows(walls));
  game.Get<DecorationSpotUIManager>().SetFocus(false, {"walls"});
  game.Do("run 1");
  EXPECT_FALSE(game.Shows(tiles));
  game.Tap(walls);
  EXPECT_TRUE(game.IsOpen("decorationFooterUI") && !game.Shows(walls));
}

TEST(Decorating, TheInspectorsSignIsOnDirtySpotsOnly) {
  Decorator game;
  game.ReachLevel(4);
  game.Do("console wear-skin kitchenFloor 1");
  game.Do("console add-currency DT 5");  // which the other spots could be cleaned for
  game.Get<InspectorAccessor>().InspectStart();
  game.Get<InspectorAccessor>().SetFine();
  game.Enter();
  EXPECT_TRUE(game.Shows(walls + "/Inspected"));
  EXPECT_FALSE(game.Shows(tiles + "/Inspected"));
}

TEST(Decorating, CellsPassOverUnlistedSkinsAndSellNoGift) {
  TemporaryFolder content;
  auto change = [&](const std::string& file, const std::string& from, const std::string& to) {
    std::string text = SecondWorld::Own(file);
    content.write(file, text.replace(text.find(from), from.size(), to));
  };
  change("prefabs/spots/walls-spot.json", R"("wallsSunny",)", R"("wallsSunny", "showInUI": false,)");
  change("data/USWorld/ec.json", R"("wallsCopper", "unlockPrice": {"serializedAmount": "40")",
         R"("wallsCopper", "unlockPrice": {"serializedAmount": "999")");
  Decorator game({content.path()});
  game.Open(walls);
  EXPECT_EQ(game.Text("Body/1/Name"), "Diner");
  EXPECT_EQ(game.Text("Body/2/Price"), "Gift only");
  EXPECT_FALSE(game.Sees("2/Buy") || game.Shows("Body/3"));
}

TEST(Decorating, LaterWorldsCanBeWhollyDecorated) {
  Decorator game;
  for (const std::string& world : OwnWorlds().later) {
    SCOPED_TRACE(world);
    EnterWorld(game, world);
    HoldBackRewards(game);
    game.Get<ShopOfferPopupSystem>().Dispose();  // the levels bring offers
    game.ReachLevel(7);
    game.Do("console add-currency DT 145");
    game.Do("run 1");
    game.Enter();
    for (auto* marker : game.Get<DecorationSpotUIManager>().Spots()) {
      if (game.Text("Progress/Bar") == "100%") break;
      marker->OnClick();
      game.Do("run 0.5");
      EXPECT_THAT(game.TakeFaults(), IsEmpty());
      game.Tap("2/Buy");
    }
    game.Do("run 4");
    game.Tap("Due/Claim");
    game.Do("run 1");
    EXPECT_TRUE(game.Get<DecorationAccessor>().RewardClaimed());
  }
}

TEST(Decorating, ThePlayerSpendsHisTokensAndComesBack) {
  Decorator game;
  game.ReachLevel(7);
  game.Do("console add-currency DT 30");
  EXPECT_EQ(toJson(game.Do("play 45")["mishaps"]), "[]");
  EXPECT_TRUE(game.Get<DecorationAccessor>().RewardClaimed() && game.Sees("Buttons/Menu"));
}

TEST(Decorating, TheRewardIsOfferedUntilItIsPaidAndThenNeverAgain) {
  Decorator game;
  auto gems = game.Balance("HC");
  game.Do("console wear-skin all 1");
  auto awaitOffer = [&] {
    game.Enter();
    game.Do("run 3");
    return game.Sees("Due/Claim");
  };
  ASSERT_TRUE(awaitOffer());
  game.Tap("Panel/Info");
  game.Tap("Body/Done");
  game.Do("run 0.2");
  game.Tap("Due/Claim");  // the way back has led to the claim; the game ends before it pays
  RestartUngreeted(game, 0);
  game.Do("run 1");
  EXPECT_EQ(game.Balance("HC"), gems);

  ASSERT_TRUE(awaitOffer());
  game.Tap("Due/Claim");
  game.Do("run 1");
  EXPECT_FALSE(game.Get<DecorationModeUIManager>().Visibility());
  RestartUngreeted(game, 0);
  game.Do("run 1");
  EXPECT_FALSE(awaitOffer());
  EXPECT_TRUE(game.Shows("Gift/Tick"));
  EXPECT_EQ(game.Balance("HC"), gems + game.Get<DecorationAccessor>().RewardAmount());
}

}  // namespace
}  // namespace ladle::world
