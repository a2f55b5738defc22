/*
 * Presses and releases fingers at pixel positions, lets a loop on a virtual clock run for the time
 * between, and counts which world objects take this for a tap. Input passes through the interface
 * and the world touches to the click manager, which calls the object under the finger. The fixture
 * builds all of this in its member initialisers, so the order of declaration is the order of
 * construction and must not be changed lightly. The tests cover the limits of a tap, screens in
 * the way, the filter, decorating and waiting for a click.
 */
#include <gtest/gtest.h>

#include "engine/input/input.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/world_touches.hpp"
#include "engine/world/box_collider.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/loop.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

struct Thing final : ClickableMono {
  void OnObjectClicked() override { ++taps; }
  Task<> Wait() {
    co_await WaitForClick({});
    ++waits;
  }
  int taps = 0, waits = 0;
};

// Draws nothing, yet as a graphic under a canvas it still catches touches, which is all the tests
// need of it.
struct Cover final : Graphic {
  void paint(Painter&, const Rect&) override {}
};

/// Two things side by side under the camera, and a screen that can cover both.
struct Taps : testing::Test {
  // The body runs after the member initialisers, so both things already stand in the scene when
  // the camera is added 10 units above them, pitched by 90 degrees to look down. The screen starts
  // inactive and covers nothing until a test switches it on.
  Taps() {
    Object& eye = scene.add("camera");
    eye.setLocalPose({{0, 10, 0}, fromEuler({90, 0, 0}), glm::vec3(1)});
    eye.add<Camera>();
    screen.add<Canvas>();
    screen.setActive(false);
    screen.addChild("cover").add<Rectangle>().stretch();
    screen.children().front()->add<Cover>();
    loop.frame();
  }

  // Runs as the initialiser of the scene member, so the manager, the decorations and the container
  // must be declared above it. The injector has to be set here, before put() adds the first thing.
  Scene& open() {
    container.bindInstance<const WorldClickManager>(manager);
    container.bindInstance<const IDecorationMode>(decorations);
    container.start();
    Scene& scene = stage.open("World");
    scene.setInjector([this](Component& component) { container.inject(component); });
    return scene;
  }

  Thing& put(float x) {
    Object& object = scene.add("thing");
    object.setPosition({x, 0, 0});
    object.add<BoxCollider>();
    return object.add<Thing>();
  }
  /// The middle of the screen is between the things.
  void tap(float x, double seconds = 0.1, float moved = 0) {
    // One unit of the world is 120 pixels wide: x = -2 gives 540 - 240 = 300 and x = 2 gives 780,
    // the pixels that the two-finger check uses directly.
    glm::vec2 at{540 + x * 120, 960};
    input.press(0, at);
    loop.frame();
    // The frame after the press has already used up one step, which is taken off so that the
    // finger is down for the given time in all.
    loop.run(seconds - loop.clock().unscaledDelta());
    input.release(0, at + glm::vec2(moved, 0));
    loop.frame();
  }

  // A step of 1/64 second is exact in binary, so 0.25 seconds are 16 steps without rounding and
  // the limit can be tested to the step.
  Loop loop{std::make_unique<VirtualClock>(VirtualClock().utc(), 1.0 / 64)};
  Stage stage{loop};
  Input input{loop};
  Interface interface{stage, input};
  WorldTouches touches{stage, input, interface};
  // The callback is dropped, so a test that sets isVisible relies on the manager asking
  // Visibility() when the tap comes.
  struct : IDecorationMode {
    bool isVisible = false;
    bool Visibility() const override { return isVisible; }
    Subscription RegisterToVisibilityChange(std::function<void(bool)>) override { return {}; }
  } decorations;
  WorldClickManager manager{touches};
  Container container;
  Scene& scene = open();
  Object& screen = scene.add("screen");
  Thing &left = put(-2), &right = put(2);
};

// Pins both limits from either side: 15 steps of holding count and 16 don't, 24 pixels of movement
// count and 25 don't.
TEST_F(Taps, AreShortAndStayInPlace) {
  tap(-2);
  tap(-2, 0.25 - 1.0 / 64);
  tap(-2, 0.1, 24);
  EXPECT_EQ(left.taps, 3);
  tap(-2, 0.25);
  tap(-2, 0.1, 25);
  EXPECT_EQ(left.taps, 3);
  EXPECT_EQ(right.taps, 0);

  input.press(0, {300, 960});
  input.press(1, {780, 960});
  loop.run(0.1);
  input.release(0, {300, 960});
  input.release(1, {780, 960});
  loop.run(0.1);
  EXPECT_EQ(left.taps + right.taps, 3) << "two fingers are no tap";

  // With steps of 0.33 seconds the press frame takes the whole time and nothing is left to run.
  // The tap lasts longer than 0.25 seconds but must count.
  static_cast<VirtualClock&>(loop.clock()).setStep(0.33);
  tap(-2, 0.33);
  EXPECT_EQ(left.taps, 4) << "a frame may last longer than a tap";
}

TEST_F(Taps, DoNotGoThroughScreensUnlessATutorialSaysSo) {
  screen.setActive(true);
  tap(-2);
  EXPECT_EQ(left.taps, 0);
  manager.IgnoreGraphicRaycaster(*screen.get<Canvas>());
  tap(-2);
  EXPECT_EQ(left.taps, 1);
  manager.UnignoreGraphicRaycaster(*screen.get<Canvas>());
  tap(-2);
  EXPECT_EQ(left.taps, 1);
  // The tag is set on the covering child, not on the canvas, and lets taps through although the
  // canvas is no longer ignored.
  screen.children().front()->setTag("NonWorldDragBlockingBlocker");
  tap(-2);
  EXPECT_EQ(left.taps, 2);
}

TEST_F(Taps, ReachOnlyWhatTheyMayMean) {
  manager.SetFilterMode(true);
  manager.AddClickableObjectToFilter(right);
  tap(-2);
  tap(2);
  EXPECT_EQ(left.taps, 0);
  EXPECT_EQ(right.taps, 1);
  left.OnClick();
  EXPECT_EQ(left.taps, 1) << "the game's own taps pass the filter";
  manager.SetFilterMode(false);
  decorations.isVisible = true;
  tap(2);
  EXPECT_EQ(right.taps, 1) << "the player decorates";
}

TEST_F(Taps, CanBeWaitedFor) {
  tap(-2);
  // The wait begins after a first tap, which must not satisfy it. The extra frame after the second
  // tap gives the coroutine time to go on.
  left.Wait().forget();
  loop.run(0.1);
  EXPECT_EQ(left.waits, 0) << "that was before";
  tap(-2);
  loop.frame();
  EXPECT_EQ(left.waits, 1);
}

}  // namespace
