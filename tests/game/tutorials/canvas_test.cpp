/*
 * Checks what the tutorials' canvas shows and which taps it catches: the blocker with its hole,
 * the dimming, the pointing hand and the typed dialogue. The fixture opens a Classroom with one
 * empty tutorial and creates the canvas as the runtime does. Tests then call the managers from the
 * container, let the loop run, and compare places in pixels of a screen of 504 by 896.
 */
#include "engine/ui/canvas.hpp"

#include "classroom.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/tracking/ui_tracker.hpp"
#include "game/tutorials/framework/blockers.hpp"
#include "game/tutorials/framework/dialogue_manager.hpp"
#include "game/tutorials/framework/pointer_settings.hpp"
#include "game/tutorials/framework/shade.hpp"
#include "game/tutorials/runtime/tutorial_data_loading_system.hpp"
#include "support/finish.hpp"

namespace ladle::world {
namespace {

using namespace testing;

// Covers x from 100 to 150 and y from 200 to 280. The points and places in the tests are reckoned
// from these edges.
const Rect hole{{100, 200}, {50, 80}};

// The tests pass *Over(...) straight into a call, so the tracker ends with that statement, while
// its effect is still checked many frames later.
Owned<zeph::UITracker> Over(Rect rect, zeph::Padding padding = {}) {
  return makeOwned<zeph::UITracker>(zeph::UITracker::Targets{std::make_shared<zeph::StaticPositionTrackerTarget>(rect)},
                                    zeph::UITrackerSettings{.Padding = padding});
}

struct OnTheCanvas : Classroom, Lifetime {
  void SetUp() override {
    room->stage.setScreen({504, 896});
    // A tutorial without steps, so that nothing but the test uses the canvas. It must be written
    // before Open().
    Write("T", "");
    Open();
    loop.run(0.5);
    canvas = Get<TutorialDataLoadingSystem>().CreateAndGetCanvas();
  }
  void TearDown() override { endLifetime(*this); }
  Rect Pixels(const char* path) {
    return zeph::RectTransformTrackerTarget(*canvas->find(path)->get<Rectangle>()).GetWorldRect();
  }
  // Takes the line and the token by value, because the coroutine goes on after the caller's
  // statement is over. ended rises however the line ends: by a tap, by the next line, by a cancel
  // or with the canvas.
  Task<> Say(Dialogue line, CancelToken token = {}) {
    co_await Get<IDialogueManager>().StartSequence(token, nullptr, line);
    ++ended;
  }
  DialogueManager& Speech() { return *canvas->getBelow<DialogueManager>(); }

  Ref<Object> canvas;
  int ended = 0;
};

TEST_F(OnTheCanvas, OnlyTheHoleLetsTapsThrough) {
  auto& blocker = Get<IUIBlockerManager>();
  EXPECT_FALSE(IsBlocked({10, 10}));
  blocker.Activate(*Over(hole));
  EXPECT_FALSE(IsBlocked({125, 240}));
  for (glm::vec2 beside : {glm::vec2{99, 240}, {151, 240}, {125, 281}, {125, 199}, {1, 1}, {503, 895}})
    EXPECT_TRUE(IsBlocked(beside)) << beside.x << " " << beside.y;

  blocker.Deactivate();
  loop.frame();
  // y grows upwards, so up moves the edge at 280 to 290 and down the one at 200 to 185. To the
  // sides the hole now reaches from 95 to 170. The points lie one pixel inside and outside of
  // these.
  blocker.Activate(*Over(hole, {.up = 10, .right = 20, .left = 5, .down = 15}));
  loop.run(0.2);
  EXPECT_FALSE(IsBlocked({96, 186}) || IsBlocked({169, 289}));
  EXPECT_TRUE(IsBlocked({94, 186}) && IsBlocked({169, 291}));

  blocker.Deactivate();
  // The screen stays blocked for three frames after Deactivate(), and is free in the check after
  // the third.
  for (int frame = 0; frame < 3; ++frame, loop.frame()) EXPECT_TRUE(IsBlocked({1, 1}));
  EXPECT_FALSE(IsBlocked({1, 1}));
}

TEST_F(OnTheCanvas, TheDimmingFadesInAndCatchesNothing) {
  auto& dimming = Get<IUIVisualBlockerManager>();
  const Shade& shade = *canvas->find("Dimming/Left")->get<Shade>();
  dimming.SetTarget(*Over(hole));
  dimming.SetColor({0, 0, 0, 1});
  // Half of the way to full black in a quarter of a second. The lower target of 0.3 is then
  // reached exactly within another quarter, without overshooting.
  loop.run(0.25);
  EXPECT_NEAR(shade.colour().a, 0.5, 0.05);
  dimming.SetColor({0, 0, 0, 0.3f});
  loop.run(0.25);
  EXPECT_EQ(shade.colour().a, 0.3f);
  EXPECT_FALSE(IsBlocked({1, 1}));
  EXPECT_LT(zeph::UITracker::ShiftDifference(Pixels("Dimming/Center"), hole), 0.01);
}

TEST_F(OnTheCanvas, TheHandStaysWithItsFirstTarget) {
  auto& pointer = Get<IUIPointerManager>();
  Object& hand = *canvas->find("Pointing/Pointer");
  EXPECT_FALSE(hand.isOn());
  for (auto animation : {PointerAnimation::Point, PointerAnimation::Press, PointerAnimation::Static}) {
    pointer.Activate(*Over(hole), SimplePointerSettings{PointerAnchor::Top, 1, animation}.GetFullSettings());
    // Comes while the hand already has a target and must change nothing: the hand stays at (125,
    // 280), the middle of the hole's upper edge. Deactivate() at the end lets the next round set
    // its own.
    pointer.Activate(*Over({}), {});
    const glm::vec3 before = hand.find("Turn/Aim/Hand")->localPosition();
    loop.run(1.2);
    EXPECT_EQ(hand.find("Turn/Aim/Hand")->localPosition() == before, animation == PointerAnimation::Static);
    EXPECT_LT(glm::distance(Canvas::toScreen(hand, {0, 0}), {125, 280}), 0.01);
    const glm::vec2 up = Canvas::toScreen(*hand.find("Turn"), {0, 100}) - Canvas::toScreen(*hand.find("Turn"), {0, 0});
    EXPECT_LT(glm::distance(up, {0, -50}), 0.01) << "turned down, and half as large";
    EXPECT_FALSE(IsBlocked({125, 300}));
    pointer.Deactivate();
  }
}

TEST_F(OnTheCanvas, HandAndFrameAreWholeAtTheEdge) {
  // Ends at (504, 896), in the very corner of the screen, where a hand beside it or a frame around
  // it would stick out.
  const Rect corner{{440, 850}, {64, 46}};
  Get<IUIPointerManager>().Activate(*Over(corner), SimplePointerSettings{PointerAnchor::Right}.GetFullSettings());
  Get<IUIVisualBlockerManager>().SetTarget(*Over(corner));
  loop.frame();
  EXPECT_LE(Pixels("Pointing/Pointer").end().x, 504);
  EXPECT_LT(Pixels("Dimming/Center").end().x, 504);
  EXPECT_LT(Pixels("Dimming/Center").end().y, 896);
}

TEST_F(OnTheCanvas, ALineIsTypedByCharactersAndTags) {
  Say({.text = "ä<b>bc</b>", .endWithClick = true}).forget();
  std::vector<std::string> steps;
  const double start = loop.clock().time();
  for (; !Speech().WaitsForClick(); loop.frame())
    if (steps.empty() || steps.back() != Speech().TypedText()) steps.push_back(Speech().TypedText());
  // A step is a whole character, also one of two bytes like "ä", or a whole tag. These five steps
  // take 0.25 seconds, so 0.05 each.
  EXPECT_THAT(steps, ElementsAre("ä", "ä<b>", "ä<b>b", "ä<b>bc", "ä<b>bc</b>"));
  EXPECT_NEAR(loop.clock().time() - start, 0.25, 0.04);
}

TEST_F(OnTheCanvas, OneTapFinishesTheTypingAndAnotherTheLine) {
  const std::string text(100, 'a');
  Say({.text = text, .endWithClick = true, .timeUntilSkipText = 0.5f, .timeUntilEndDialogue = 0.5f}).forget();
  // Both passes tap too early and then again after half a second. In the first the late tap
  // completes the text, which would need five seconds by itself; in the second it ends the line.
  for (int expected : {0, 1}) {
    Tap({250, 800});
    EXPECT_EQ(Speech().WaitsForClick(), expected == 1) << "too early";
    loop.run(0.5);
    Tap({250, 800});
    EXPECT_EQ(Speech().TypedText(), text);
    EXPECT_EQ(ended, expected);
  }
  EXPECT_FALSE(IsBlocked({250, 800}));

  Say({.text = text, .unskippable = true}).forget();
  Tap({250, 100});
  EXPECT_NE(Speech().TypedText(), text);
  EXPECT_FALSE(IsBlocked({250, 800})) << "it waits for something else than a tap";
}

TEST_F(OnTheCanvas, TheNextLineEndsTheLastAndSlides) {
  Say({.text = "A first line", .endWithClick = true, .turnOffAnimationWithClick = true, .position = 0}).forget();
  loop.run(0.3);
  CancelSource stop;
  Say({.text = "Second", .position = 0.5f}, stop.token()).forget();
  // The first line ends within the call that starts the second, before a frame has run.
  EXPECT_EQ(ended, 1);
  loop.run(0.33);
  // The panel slides from 0 to 448, half of the screen's height. After 0.33 seconds it is near
  // 317, well past the middle, so it slows down towards its end.
  EXPECT_NEAR(Pixels("Dialogue/Panel").corner.y, 448 * 0.707, 15);
  loop.run(0.4);
  EXPECT_NEAR(Pixels("Dialogue/Panel/Speech/Card").corner.y, 448, 1);
  EXPECT_TRUE(IsBlocked({250, 500})) << "the old line has not taken the new one's button";
  stop.cancel();
  EXPECT_EQ(ended, 2);
}

TEST_F(OnTheCanvas, NothingWaitsForACanvasThatIsGone) {
  Say({.text = "Hello", .endWithClick = true}).forget();
  // The waiting line must end with its canvas. What is asked for afterwards must return as well,
  // and not wait for a canvas that will not come.
  canvas->destroy();
  loop.run(0.1);
  Say({.text = "Hello", .endWithClick = true}).forget();
  Get<IUIBlockerManager>().Activate(*Over(hole));
  Get<IUIPointerManager>().Activate(*Over(hole), {});
  EXPECT_EQ(ended, 2);
  EXPECT_EQ(Get<IUIBlockerManager>().GetGraphicRaycaster(), nullptr);
}

}  // namespace
}  // namespace ladle::world
