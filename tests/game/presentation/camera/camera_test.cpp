/*
 * Moves the camera of a running game by scripted gestures, raw finger input and direct calls, and
 * judges the result by which floor point lies under which screen point. The controller answers
 * drags, wheel and pinches, while the manager locks the view onto a thing and later gives it back.
 * Glides, locks and returns are spread over frames, so a test runs game time or single frames
 * before it compares. The tests also cover who wins when gestures, locks, the interface and world
 * changes meet.
 */
#include <glm/glm.hpp>
#include <gmock/gmock.h>

#include "app/host/host.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/view/mesh_view.hpp"
#include "foundation/scenes/rect_transform_extensions.hpp"
#include "game/presentation/camera/camera_center_provider.hpp"
#include "game/presentation/camera/camera_controller.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/camera/world_ui_scaling.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "support/running_game.hpp"
#include "support/second_world.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

// Passes up to and including the given distance, and adds the real distance to a failure message.
// It serves both floor points in world units and screen points in pixels.
MATCHER_P2(IsNear, wanted, most, "") {
  *result_listener << "it is " << glm::distance(arg, wanted) << " away";
  return glm::distance(arg, wanted) <= most;
}

struct WorldCamera : testing::Test {
  // The members below are initialised from the game in the order they are declared, so it has to
  // stay first. The start size is read before the constructor runs the first second.
  RunningGame game;
  CameraManager& manager = game.Get<CameraManager>();
  CameraController& controller = game.Get<CameraController>();
  Camera& camera = manager.GetCamera();
  Scene& scene = camera.scene();
  Input& input = game.driver().host().input();
  const float startSize = camera.size();

  WorldCamera() { game.Do("run 1"); }
  void frame() { game.driver().host().loop().frame(); }
  // The floor point under the centre of the screen, which stands for where the view is.
  glm::vec3 middle() const { return camera.onFloor(scene.screen() / 2.f); }
  Object& thingAt(glm::vec3 place) {
    Object& thing = scene.add("Thing");
    thing.setPosition(place);
    return thing;
  }
  // Finds the middle of a buy sign as x + width / 2 and y + height / 2, taking only one whose
  // middle lies left of 1080. The place is valid only until the view moves. It throws when there
  // is none, so that no test taps at a made-up point.
  glm::vec2 sign() {
    JsonNode seen = game.Do("see");
    for (auto& item : seen["items"].items()) {
      auto rect = item["rect"].items();
      glm::vec2 middle(rect[0].number() + rect[2].number() / 2, rect[1].number() + rect[3].number() / 2);
      if (item["key"].text().ends_with("TablePlus/Sign/Plus/Face/Pop/Buy") && middle.x < 1080) return middle;
    }
    throw std::runtime_error("no sign in sight");
  }
  // Looks the sign up afresh, taps it and gives a popup half a second to open. A popup that was
  // open before also counts, so close it first.
  bool opensByTap() {
    glm::vec2 at = sign();
    game.Do("tap " + std::to_string(at.x) + " " + std::to_string(at.y));
    game.Do("run 0.5");
    return game.Get<IUICanvasManager>().IsAnyPopupOpen();
  }
};

TEST_F(WorldCamera, TheFloorFollowsThePointerAtEveryZoomAndGlidesOn) {
  int drags = 0;
  Subscription listening = controller.RegisterToCameraMove([&] { ++drags; });
  glm::vec3 before = middle();
  // Six pixels are too short a way to count as a drag: the view stays exactly where it was and no
  // listener is called.
  game.Do("drag 500 900 506 900 0.4");
  EXPECT_EQ(middle(), before) << "a finger trembles";
  EXPECT_EQ(drags, 0);

  for (float size : {6.f, 18.f}) {
    controller.TestZoom(size);
    // The floor point under the finger when it goes down has to stay under it through every later
    // move, near and far.
    glm::vec3 held = camera.onFloor({500, 900});
    input.press(0, {500, 900});
    frame();
    for (glm::vec2 place : {glm::vec2(540, 930), {600, 1000}, {560, 860}}) {
      input.move(0, place);
      frame();
      EXPECT_THAT(camera.onFloor(place), IsNear(held, 0.01f));
    }
    // Resting before the release takes the speed out of the movement, so nothing glides on
    // afterwards.
    game.Do("run 0.5");
    input.release(0, {560, 860});
    game.Do("run 0.5");
    EXPECT_THAT(camera.onFloor({560, 860}), IsNear(held, 0.01f)) << "who stops first does not throw";
  }
  // Two sizes with three moves each; neither the resting nor the releasing counts as a move.
  EXPECT_EQ(drags, 6);

  // 200 pixels in 0.15 seconds is a throw. The view goes on for more than 2 units and must then
  // come to a complete rest.
  game.Do("drag 500 900 500 1100 0.15");
  glm::vec3 left = middle();
  game.Do("run 2");
  glm::vec3 rest = middle();
  EXPECT_GT(glm::distance(left, rest), 2);
  game.Do("run 0.2");
  EXPECT_EQ(middle(), rest);
}

TEST_F(WorldCamera, WheelAndFingersZoomRoundTheirPlaceWithinTheLimits) {
  Object& sign = thingAt({0, 0, 0});
  sign.add<WorldUICameraZoomScaler>();
  glm::vec3 kept = camera.onFloor({700, 1200});
  // Each notch divides the size by 1.15, so three make it about 1.52 times smaller. They arrive
  // without any time between them, and none may be lost.
  for (int i = 0; i < 3; ++i) game.Do("wheel 700 1200 1");
  game.Do("run 1");
  EXPECT_NEAR(camera.size(), startSize / std::pow(1.15f, 3), 0.01f) << "quick notches add up";
  EXPECT_THAT(camera.onFloor({700, 1200}), IsNear(kept, 0.05f));
  EXPECT_FLOAT_EQ(sign.localScale().x, 1.6f);

  game.Do("console zoom 20");
  // A pinch divides the size: 20 / 2 = 10. The next one would give 10 / 10 = 1, but the near limit
  // stops it at 5.
  game.Do("pinch 2");
  EXPECT_NEAR(camera.size(), 10, 0.01f);
  EXPECT_NEAR(sign.localScale().x, 1.25f, 0.01f);
  game.Do("pinch 10");
  EXPECT_EQ(camera.size(), 5);
  EXPECT_FLOAT_EQ(sign.localScale().x, 0.9f);

  // The first number is a factor: 5 * 10 = 50, and reversing it leads back to 5. The 0.3 seconds
  // outlast the 0.2 of the movement.
  controller.Zoom(10, 0.2f);
  game.Do("run 0.3");
  EXPECT_FLOAT_EQ(camera.size(), 50);
  controller.ReverseLastZoom(10, 0.2f);
  game.Do("run 0.3");
  EXPECT_NEAR(camera.size(), 5, 0.001f);
}

TEST_F(WorldCamera, ZoomsOutUntilTheWholeHouseIsSeen) {
  game.Do("wheel 540 960 -30");
  game.Do("run 2");
  int slabs = 0;
  for (auto* view : scene.getAll<MeshView>()) {
    const Object& slab = view->object();
    if (slab.path().find("/Floors/") == std::string::npos || !slab.name().ends_with(" edge")) continue;
    ++slabs;
    // Two opposite corners in the slab's own units: with a scale of 8 they lie 4 to either side of
    // its position. Both must fall within the width of the screen.
    for (glm::vec3 corner : {glm::vec3(0.5f, 0, 0.5f), {-0.5f, 0, -0.5f}})
      EXPECT_THAT(camera.toScreen(slab.position() + corner * slab.localScale()).x,
                  testing::AllOf(testing::Gt(0), testing::Lt(1080)))
          << slab.name();
  }
  // Without this the test would also pass if the names had changed and no slab had been looked at.
  EXPECT_GE(slabs, 2);
}

TEST_F(WorldCamera, NeverShowsTheEdgeOfTheLawn) {
  // The lawn reaches half its scale to each side of the origin, so a width of 200 would put the
  // edge at 100.
  float edge = scene.roots().front()->find("Outside/Lawn")->localScale().x / 2;
  for (glm::vec2 screen : {glm::vec2(1080, 2400), {2560, 1080}}) {
    scene.setScreen(screen);
    for (float size : {20.f, 100.f}) {
      controller.TestZoom(size);
      // The drags run thousands of pixels off the screen in 0.05 seconds, to throw the view
      // against its bounds on all four sides.
      for (const char* far : {"540 -9000", "540 9000", "-9000 960", "9000 960"}) {
        game.Do(std::string("drag 540 960 ") + far + " 0.05");
        game.Do("run 0.1");
        for (glm::vec2 corner : {glm::vec2(0, 0), {0, 1}, {1, 0}, {1, 1}}) {
          // The larger of the two absolute values is enough for all sides: a corner at x -30 and z
          // 12 counts as 30.
          glm::vec3 seen = glm::abs(camera.onFloor(corner * screen));
          EXPECT_LT(std::max(seen.x, seen.z), edge) << size << " " << far;
        }
      }
    }
  }
  scene.setScreen({1080, 1920});
}

TEST_F(WorldCamera, ASheetKeepsAThingInItsFreePartAndGivesTheViewBack) {
  const glm::vec3 before = middle();
  Object& thing = thingAt({4, 1.5f, -6});
  // The place is a share of the screen: 0.25 of 1080 and 0.5 of 1920 give the point 270, 960 that
  // is checked below.
  manager.CameraStableLock(thing, 8, glm::vec2(0.25f, 0.5f), 5);
  game.Do("run 0.5");
  EXPECT_NEAR(camera.size(), 8, 0.02f);
  game.Do("drag 500 900 800 1200 0.2");
  game.Do("wheel 500 900 3");
  game.Do("run 1.5");
  EXPECT_THAT(camera.toScreen(thing.position()), IsNear(glm::vec2(270, 960), 1)) << "the player has no say";
  EXPECT_TRUE(controller.ReachedTarget(thing));

  Object& sheet = scene.add("Sheet");
  sheet.add<Rectangle>();
  sheet.add<Canvas>();
  Object& free = sheet.addChild("Free");
  free.add<Rectangle>().stretch();
  // The free part now begins at 960, so its middle is at (960 + 1920) / 2 = 1440. It takes the
  // place of the point given with the lock.
  zeph::SetBottom(*free.get<Rectangle>(), 960);
  free.add<CameraCenterProvider>();
  game.Do("run 1.5");
  EXPECT_THAT(camera.toScreen(thing.position()), IsNear(glm::vec2(540, 1440), 1));

  sheet.destroy();
  manager.CameraLockDeactivated();
  game.Do("run 0.1");
  // This lock begins while the camera is still returning. The view to give back must remain the
  // first one, not the halfway view found now.
  manager.CameraStableLock(thing, 6, {}, 5);
  game.Do("run 0.3");
  manager.CameraLockDeactivated();
  game.Do("run 3");
  EXPECT_EQ(camera.size(), startSize) << "also when it was called again on its way back";
  EXPECT_THAT(middle(), IsNear(before, 0.1f));

  manager.CameraStableLock(thing, 6, {}, 5);
  game.Do("run 2");
  manager.CameraLockDeactivated();
  game.Do("run 0.3");
  // A drag during the return ends it. The 3 units allowed below leave room for the glide after the
  // drag.
  game.Do("drag 500 900 560 900 0.2");
  const glm::vec3 chosen = middle();
  game.Do("run 2");
  EXPECT_THAT(middle(), IsNear(chosen, 3)) << "he has gone elsewhere himself";
}

TEST_F(WorldCamera, NeverStaysLocked) {
  Object& thing = thingAt({4, 0, -6});
  manager.CameraLockActivated(thing);
  game.Do("run 0.3");
  EXPECT_TRUE(manager.IsCameraFollowing(thing));
  // Unlike the stable lock, this one gives way as soon as a finger is held on the screen.
  game.Do("hold 540 960 0.3");
  EXPECT_FALSE(manager.IsCameraFollowing(thing));

  manager.CameraStableLock(thing, 8, glm::vec2(0.5f, 0.8f), 5);
  game.Do("run 0.5");
  // Nobody ends this lock. Losing its thing must be enough to bring back the size and let the
  // player drag again.
  thing.destroy();
  game.Do("run 2");
  EXPECT_EQ(camera.size(), startSize);
  glm::vec3 before = middle();
  game.Do("drag 500 900 500 1200 0.2");
  EXPECT_GT(glm::distance(middle(), before), 2);
}

TEST_F(WorldCamera, WhatBeginsOnTheInterfaceLeavesItAlone) {
  JsonNode seen = game.Do("see");
  auto rect = seen["items"].items().front()["rect"].items();
  std::string button = std::to_string(int(rect[0].number() + rect[2].number() / 2)) + " " +
                       std::to_string(int(rect[1].number() + rect[3].number() / 2));
  glm::vec3 before = middle();
  // Where a gesture begins decides: this one starts on a button and ends over the floor, and still
  // must not move the view.
  game.Do("drag " + button + " 540 1000 0.2");
  game.Do("wheel " + button + " 2");
  game.Do("run 0.3");
  EXPECT_EQ(middle(), before);
  EXPECT_EQ(camera.size(), startSize);
}

TEST_F(WorldCamera, FingersThatMeanTheViewTapNoSign) {
  glm::vec2 at = sign();
  input.press(1, at);
  input.press(2, at - glm::vec2(200, 0));
  frame();
  // The fingers go from 200 to 250 pixels apart, so the size becomes 200 / 250 = 0.8 of what it
  // was. The first finger never leaves the sign, and its release must still not count as a tap.
  input.move(2, at - glm::vec2(250, 0));
  frame();
  input.release(1, at);
  input.release(2, at - glm::vec2(250, 0));
  game.Do("run 0.5");
  EXPECT_FALSE(game.Get<IUICanvasManager>().IsAnyPopupOpen());
  EXPECT_NEAR(camera.size(), startSize * 200 / 250, 0.01f);

  game.Do("drag 700 900 500 800 0.1");
  // The first tap only stops the glide; the second finds the view at rest and opens the popup.
  EXPECT_FALSE(opensByTap()) << "it stopped a view that glided";
  EXPECT_TRUE(opensByTap());
}

TEST_F(WorldCamera, NeitherARestingFingerNorAGlideThatHasEndedKeepsASignFromATap) {
  input.press(1, {900, 900});
  game.Do("run 1");
  EXPECT_TRUE(opensByTap());
  input.release(1, {900, 900});
  // The popup has to go, or the last check would find it open and prove nothing.
  game.Get<IUICanvasManager>().CloseAllCanvases(true);
  game.Do("run 2");

  // Both throws go the same way, so the second meets the bounds. After only 0.05 seconds a free
  // glide would still be under way and swallow the tap.
  for (double rest : {0.6, 0.05}) {
    game.Do("drag 300 1300 800 900 0.08");
    game.Do("run " + std::to_string(rest));
  }
  EXPECT_TRUE(opensByTap()) << "the bounds have stopped the view";
}

TEST_F(WorldCamera, AHeldFingerThrowsNothingWhenALockEnds) {
  // The thing lies where the camera already looks and the size is unchanged, so the lock itself
  // causes no movement.
  manager.CameraStableLock(thingAt(middle()), startSize, {}, 5);
  input.press(1, {500, 900});
  frame();
  input.move(1, {900, 1400});
  frame();
  glm::vec3 before = middle();
  manager.CameraLockDeactivated();
  frame();
  EXPECT_THAT(middle(), IsNear(before, 0.01f));
  // The long way the finger went under the lock is forgotten; only these 30 pixels count.
  input.move(1, {930, 1400});
  frame();
  EXPECT_GT(glm::distance(middle(), before), 0.3f) << "it drags from where it is";
}

TEST(WorldCameras, NeitherLockNorScreenFollowsThePlayerIntoAnotherWorld) {
  SecondWorld second;
  RunningGame game({.content = {second.path()}, .tutorials = Tutorials::Off});
  for (std::string world : {"ItalyWorld", "USWorld"}) {
    // The camera is fetched again after each switch, since the one that was locked belongs to the
    // world that is left.
    Camera& left = game.Get<CameraManager>().GetCamera();
    game.Get<CameraManager>().CameraStableLock(left.scene().add("Thing"), 6, {}, 5);
    game.Do("open Truck");
    game.Do("console switch-world " + world);
    game.Do("run 0.8");
    game.Do("open ProductLine");  // still on its way when the world goes
    game.Do("run 3");

    EXPECT_FALSE(game.Get<IUICanvasManager>().IsAnyPopupOpen());
    EXPECT_TRUE(game.Sees("Pantry") && game.Sees("Mood"));
    Camera& camera = game.Get<CameraManager>().GetCamera();
    game.Do("wheel 540 960 3");
    game.Do("run 1");
    glm::vec3 held = camera.onFloor({500, 900});
    // The floor can follow this finger only if neither the old lock nor a screen left open still
    // holds the view.
    game.Do("drag 500 900 600 950 2");
    EXPECT_THAT(camera.onFloor({600, 950}), IsNear(held, 0.2f)) << world;
  }
}

}  // namespace
