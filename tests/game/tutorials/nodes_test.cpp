// The steps that speak, point and act on screens, each in a graph of its own in the running game.
#include <glm/glm.hpp>
#include <gmock/gmock.h>

#include "engine/scene/camera.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/recycling_list.hpp"
#include "foundation/scenes/registrator_state_change_flagger.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/tutorials/framework/pointer_manager.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "game/tutorials/nodes/node_tools.hpp"
#include "game/tutorials/runtime/tutorial_data_loading_system.hpp"
#include "game/world_core/interfaces/camera.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/tutorial_manager.hpp"
#include "kernel/text.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

using namespace testing;

struct Step : Test, RunningGame {
  Step() { Get<TutorialDataLoadingSystem>().CreateAndGetCanvas(); }

  /// And lets some time pass.
  void Begin(const std::string& steps, double seconds = 0.5) {
    // The steps are pasted between the brackets of a JSON array, so several of them need commas
    // between them. Each call makes new data and with it new nodes; BeginAgain keeps the old ones.
    data = std::make_shared<TutorialData>();
    data->identifier = "T_Mouse";
    data->graph = zeph::FlowGraphAsset(JsonNode::parse(R"({"steps": [)" + steps + "]}"));
    BeginAgain(seconds);
  }
  /// With the very same nodes.
  void BeginAgain(double seconds = 0.5) {
    // A fresh source is needed because a token that was cancelled in an earlier run would end the
    // new one too.
    cancelling = {};
    // The task is not awaited: it goes on while the tests move the game's time with Do, and Runs
    // tells whether it is still active.
    Get<ITutorialManager>().StartTutorial(cancelling.token(), data).forget();
    Do("run " + toText(seconds));
  }
  bool Runs() { return Get<ITutorialManager>().ActiveTutorialExists(); }
  bool IsOpen(const std::string& screen) { return Get<IUICanvasManager>().IsCanvasOpen(screen); }
  // Empty while no hand is shown, which the tests use as proof that a step has cleaned up.
  std::optional<Rect> PointedAt() { return Get<UIPointerManager::UIPointerManagerWrapper>().realInstance->Target(); }
  // Taps where the hand points and not at a known button, so it also proves that the hand is in
  // the right place. Without a hand, value() throws and the test fails here.
  void FollowTheHand() {
    const glm::vec2 place = PointedAt().value().middle();
    Tap(toText(int(place.x)) + " " + toText(int(place.y)));
  }
  RecyclingList& Menu() { return Registered<RecyclingList>("MenuScroll"); }

  std::shared_ptr<TutorialData> data;
  CancelSource cancelling;
  // The first is a spot on the screen away from the steps' targets, tapped to see whether a step
  // swallows it. The second is a piece of JSON without a closing brace, so it goes last in a node.
  const std::string pantry = "316 100", hand = R"("hasPointer": true, "targetMovesOnScreen": true)";
};

TEST_F(Step, AClickStepLetsOnlyItsButtonBeTapped) {
  Begin(R"({"node": "ClickUINode", "uiRegistryKey": "MenuButton", )" + hand + "}");
  // The tap must neither end the step nor reach the pantry behind the blocker.
  Tap(pantry);
  EXPECT_TRUE(Runs() && !IsOpen("ProductLine"));
  // A button that can be reached is waited for without a limit such as the one in
  // ItGivesUpOnWhatCannotBeReached.
  Do("run 10");
  FollowTheHand();
  EXPECT_TRUE(IsOpen("Menu") && !Runs() && !PointedAt());
}

TEST_F(Step, OneThatIsCancelledLeavesNothingBehind) {
  Tap("Buttons/Menu");
  Begin(R"({"node": "ClickUINode", "uiRegistryKey": "RecipeUpgrade_burger", "checkForScrollable": true,
            "disablePlayerDrag": true, )" +
        hand + "}");
  EXPECT_FALSE(Menu().isDraggable());
  // Cancelling only asks for the end; the short run after it gives the step time to put the
  // dragging back and take the hand away.
  cancelling.cancel();
  Do("run 0.1");
  EXPECT_TRUE(Menu().isDraggable() && !PointedAt());
  Tap("Menu/Panel/Close");

  Begin(R"({"node": "ClickWorldNode", "key": "LinePlus", )" + hand + "}");
  cancelling.cancel();
  Do("run 0.1");
  // A single fault for both halves: the cancelled click on the screen ends quietly, the one in the
  // world reports itself.
  EXPECT_THAT(TakeFaults(), ElementsAre(HasSubstr("ClickWorldNode")));
  // A sign other than the step's own target, so the tap gets through only if the blocker is gone.
  Tap("TablePlus/Sign/Plus/Face/Pop/Buy");
  EXPECT_TRUE(IsOpen("Unlock"));
}

TEST_F(Step, ItGivesUpOnWhatCannotBeReached) {
  Begin(R"({"node": "ClickUINode", "uiRegistryKey": "MenuButton"})");
  // The screen opens over the button while the step is already waiting. The step must then end
  // with one fault, and the player must be able to close what covers it.
  Do("open DailyReward");
  Do("run 6");
  EXPECT_FALSE(Runs());
  EXPECT_THAT(TakeFaults(), ElementsAre(HasSubstr("cannot reach")));
  EXPECT_TRUE(Sees("DailyReward/Panel/Close"));
}

TEST_F(Step, AThingInTheWorldIsTappedThroughTheBlocker) {
  Object& hopper = *RegisteredObject("ProductLine_PL1").find("Hopper");
  auto& name = hopper.add<zeph::Registrator>();
  name.ForceSetGlobalId("USWorld");
  // The key is set by a task that is not awaited, so the game runs a little before a step looks
  // for it.
  name.SetKey("Hopper").forget();
  Do("run 0.1");
  Begin(R"({"node": "CameraTargetNode", "key": "Hopper", "cameraZoom": 14, "cameraMovementSpeed": 5},
           {"node": "ClickWorldNode", "key": "Hopper", )" +
            hand + "}",
        4);
  // Without keepTrackingAfterNode the camera has let go of the hopper by the time the click step
  // waits.
  EXPECT_TRUE(Get<ICameraController>().IsFollowing(nullptr));
  EXPECT_FALSE(Sees("Buttons/Menu"));
  FollowTheHand();
  EXPECT_TRUE(IsOpen("ProductLine") && !Runs());
}

// Compares the floor point in the middle of the screen before and after. "true" has to come first,
// as it brings the view back to where the second round starts; after "false" the camera stays at
// the product line.
TEST_F(Step, ThePlayerGetsHisViewBackUnlessItIsToStay) {
  Camera& camera = Get<ICameraController>().GetCamera();
  auto middle = [&] { return camera.onFloor(camera.scene().screen() / 2.f); };
  const glm::vec3 before = middle();
  for (const char* revert : {"true", "false"}) {
    Begin(R"({"node": "CameraTargetNode", "key": "ProductLine_PL1", "cameraZoom": 14, "cameraMovementSpeed": 5,
              "keepTrackingAfterNode": true},
             {"node": "ClearCameraTargetNode", "revertZoom": )" +
              std::string(revert) + "}",
          6);
    EXPECT_EQ(glm::distance(middle(), before) < 0.1f, revert == std::string("true"));
  }
}

TEST_F(Step, AHandThatDoesNotBlockWaitsWhileItsButtonIsAway) {
  const std::string step = R"({"node": "NotBlockingClickUINode", "uiRegistryKey": "MenuButton", )" + hand + "}";
  // The button has no flagger yet, so this run only yields the fault. The same step works once the
  // component is added.
  Begin(step);
  EXPECT_THAT(TakeFaults(), ElementsAre(HasSubstr("requires RegistratorStateChangeFlagger")));

  auto& flagger = RegisteredObject("MenuButton").add<zeph::RegistratorStateChangeFlagger>();
  Begin(step);
  EXPECT_TRUE(PointedAt() && Sees("Buttons/Pantry"));
  // The step itself goes on while its button is away: only the hand goes, and it returns with the
  // button without a new run.
  flagger.ChangeRegistratorState(false);
  EXPECT_FALSE(PointedAt());
  flagger.ChangeRegistratorState(true);
  FollowTheHand();
  EXPECT_TRUE(IsOpen("Menu") && !Runs() && !PointedAt());
}

TEST_F(Step, ALineEndsByTheFirstOfItsExits) {
  const std::string line = R"({"node": "DialogueNode", "text": "Hi", "exitMethod": ["Click", "Timer", "Event"],
    "exitTimer": 3, "backgroundStyle": "Tracker", "registrator": "MenuButton", "eventTrigger": {"eventType": "TableUnlockedEvent"}})";
  // Each exit is tried on a new line of dialogue. The timer round adds up to 0.5 + 2.6 + 0.1 = 3.2
  // seconds, past the 3 of exitTimer; the other two last only 0.6, so there it is the tap or the
  // event that ends the line.
  for (const char* exit : {"tap 500 1000", "run 2.6", R"(fire TableUnlockedEvent {"TableId": 0})"}) {
    Begin(line);
    EXPECT_TRUE(Runs());
    Do(exit);
    Do("run 0.1");
    EXPECT_FALSE(Runs()) << exit;
  }
}

TEST_F(Step, ALineWithoutAnExitOfItsOwnStaysUntilItIsCleared) {
  // With "None" the dialogue node hands over at once and leaves its box standing, so the pointing
  // step runs beneath it. The tap ends that step without reaching the pantry, and the last node
  // then clears the box.
  Begin(R"({"node": "DialogueNode", "text": "Hi", "exitMethod": ["None"], "screenPosition": 0.5},
           {"node": "PointUINode", "uiRegistryKey": "MenuButton"}, {"node": "ClearDialogueNode"})");
  EXPECT_TRUE(Sees("Dialogue/Panel/Button"));
  Tap(pantry);
  EXPECT_FALSE(Runs() || IsOpen("ProductLine") || Sees("Dialogue/Panel/Button"));
}

TEST_F(Step, ListsAreScrolledAndTheirRowsLocked) {
  Tap("Buttons/Menu");
  // Index -1 stands for the last row, here number 7. The scroll takes 0.3 seconds, which fits into
  // the 0.5 that Begin lets pass.
  const std::string toLast = R"({"node": "UIScrollTargetNode", "index": -1, "durationOfScrollAnimation": 0.3,
    "snapToFirstAtStart": true, "waitUntilScrollAnimationIsOver": true, "ensureRegistratorExists": true,
    "registratorIdentifier": "Recipe_cake", "timeoutForError": 1})";
  Begin(toLast);
  EXPECT_THAT(Menu().itemsInSight(), AllOf(Contains(7), Not(Contains(0))));

  // This scroll does not bring the cake's row, so the wait for it fails after 0.25 seconds. The
  // steps behind it still run: the burger is locked and its upgrade button does nothing. "stone"
  // adds no fault of its own.
  Begin(R"({"node": "UIScrollTargetNode", "instantScroll": true, "ensureRegistratorExists": true,
            "registratorIdentifier": "Recipe_cake", "timeoutForError": 0.25},
           {"node": "LockScrolledItemNode", "identifier": "burger", "lockObjects": true},
           {"node": "LockScrolledItemNode", "identifier": "stone", "lockObjects": true})");
  EXPECT_THAT(TakeFaults(), ElementsAre(HasSubstr("registrator 'Recipe_cake' timed out after 0.25 seconds.")));
  Tap("burger/Front/Open/Upgrade");
  EXPECT_EQ(Get<RecipeContextAccessor>().Get("burger").CurrentLevelState(), 1);
}

TEST_F(Step, TheLastItemIsFoundAnewInEachRun) {
  Tap("Buttons/Menu");
  const int recipes = Menu().count();
  // With one item, -1 means row 0. The second run uses the same nodes on the full list and must
  // reach recipes - 1; a node that remembered its first answer would stay at the top.
  Menu().setItems(1);
  Begin(R"({"node": "UIScrollTargetNode", "index": -1, "instantScroll": true})");
  Menu().setItems(recipes);
  BeginAgain();
  EXPECT_THAT(Menu().itemsInSight(), AllOf(Contains(recipes - 1), Not(Contains(0))));
  Tap("Menu/Panel/Close");  // its rows have lost their heights
}

TEST_F(Step, ScreensAreOpenedAndClosed) {
  Begin(R"({"node": "RequestUINode", "canvasId": "WorldIntro"})");
  EXPECT_TRUE(IsOpen("WorldIntro"));
  Begin(R"({"node": "CloseWorldIntroUINode"}, {"node": "RequestUINode", "canvasId": "Manager"})");
  // Closing the intro through its own node is what marks the world as unlocked before.
  EXPECT_TRUE(Get<WorldUnlockAccessor>().IsWorldUnlockedBefore());
  // Announces the closing of this one screen and leaves the manager's open.
  Begin(R"({"node": "CloseSingleUINode", "canvasId": "SuccessfulProductUnlocked"})");
  EXPECT_THAT(Signals("SuccessfulProductUnlockClosed"), SizeIs(1));
  EXPECT_TRUE(IsOpen("Manager"));
  // The buttons stay hidden after this graph has ended, until another node switches them on again.
  Begin(R"({"node": "CloseAllUINode", "ignoreStatic": true}, {"node": "EnableInGameUICanvasNode", "state": false})");
  EXPECT_FALSE(IsOpen("Manager") || Shows("Buttons/Menu"));
  Begin(R"({"node": "EnableInGameUICanvasNode", "state": true})", 1);
  EXPECT_TRUE(Sees("Buttons/Menu"));
}

TEST_F(Step, TheDecorationModeShowsOneMarkerAlone) {
  const std::string tables = "Tables/Pin/Sign/Pop";
  // The indicators are narrowed to one cluster, so the tables keep their marker and the walls lose
  // theirs. The wait of 1 second lies within the 3 that Begin is given.
  Begin(R"({"node": "LockFocusChangeFromScript", "locked": true}, {"node": "ChangeDecoModeNode", "open": true},
           {"node": "OpenDecorationGemNode"}, {"node": "WaitNode", "seconds": 1},
           {"node": "ChangeDecoFocusForGivenSpotIndicatorsNode", "open": true, "clusterIdsToChangeVisibility": ["tables"]})",
        3);
  EXPECT_TRUE(Get<DecorationModeUIManager>().Visibility() && Shows(tables));
  EXPECT_FALSE(RegisteredObject("Spot_walls").find("Sign/Pop")->isActive());
  // Leaving the focus and entering it again without a list of clusters brings the walls' marker
  // back.
  Begin(R"({"node": "LockFocusChangeFromScript"}, {"node": "ChangeDecoFocusNode"},
           {"node": "ChangeDecoFocusNode", "open": true})",
        3);
  EXPECT_TRUE(RegisteredObject("Spot_walls").find("Sign/Pop")->isActive());
}

TEST_F(Step, WaitsEndWithTheirSignalOrTheirTime) {
  // No event has the first type, so that wait must let the graph pass or the run would never end.
  // "A" then fails the check of the property and the step stays; "B" matches and ends it.
  Begin(R"({"node": "WaitUntilEventCalledNode", "eventTrigger": {"eventType": "NoSuchEvent"}},
           {"node": "WaitUntilEventCalledNode", "eventTrigger": {"eventType": "TutorialAboutToStartEvent", "properties": [
              {"propertyName": "TutorialIdentifier", "checkProperty": true, "targetValue": "B"}]}})");
  for (std::string name : {"A", "B"}) {
    EXPECT_TRUE(Runs());
    Do(R"(fire TutorialAboutToStartEvent {"TutorialIdentifier": ")" + name + "\"}");
    Do("run 0.1");
  }
  EXPECT_FALSE(Runs());

  // At 2.4 seconds the limit of 2.5 is still ahead, and 0.2 more goes past it.
  Begin(R"({"node": "WaitUntilRegistratorExistsNode", "registratorId": "nothing", "timeout": 2.5})", 2.4);
  EXPECT_TRUE(Runs());
  Do("run 0.2");
  EXPECT_FALSE(Runs());
}

TEST_F(Step, ARestLetsPopupsComeFirstAndOutlastsThem) {
  Begin(R"({"node": "RestNode", "seconds": 2}, {"node": "PointUINode", "uiRegistryKey": "MenuButton"})");
  Do("console add-experience 40");
  // The rest is only 2 seconds long, yet it does not end while the reward is open. Meanwhile the
  // manager counts no tutorial as active, which lets the popup come.
  Do("run 10");
  EXPECT_TRUE(IsOpen("LevelUpReward") && !Runs());
  Get<IUICanvasManager>().CloseAllCanvases(true);
  Do("run 2");
  EXPECT_TRUE(Runs());

  // Now the pointing step is active, so the new reward is held back until the tap ends that step.
  Do("console add-experience 80");
  Do("run 5");
  EXPECT_FALSE(IsOpen("LevelUpReward"));
  Tap(pantry);
  EXPECT_TRUE(IsOpen("LevelUpReward"));
}

}  // namespace
}  // namespace ladle::world
