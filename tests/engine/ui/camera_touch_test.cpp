/*
 * Checks how a camera follows fingers on the floor: dragging, gliding on after release, stopping
 * at its limits and zooming with two fingers. The fixture wires the input, the interface and the
 * world touches into a container, which injects the CameraTouch. Tests feed finger events to the
 * input, run frames and compare floor points or the camera's middle.
 */
#include "engine/ui/camera_touch.hpp"

#include <glm/glm.hpp>
#include <gtest/gtest.h>

#include "engine/input/input.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/world_touches.hpp"
#include "kernel/clock.hpp"
#include "kernel/container.hpp"
#include "kernel/json.hpp"
#include "kernel/loop.hpp"

using namespace ladle;

namespace {

struct CameraTouchTest : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Input input{loop};
  Interface interface{stage, input};
  WorldTouches touches{stage, input, interface};
  Container container;
  Scene& scene = stage.open("Room");
  Camera* camera = nullptr;
  CameraTouch* mover = nullptr;

  CameraTouchTest() {
    container.bindInstance(touches);
    container.start();
    // Has to be set before the assembly below, which injects the components it builds.
    scene.setInjector([this](Component& component) { container.inject(component); });
    scene.assemble(nullptr, "Camera", [this](Object& object) {
      object.setLocalPose({{-20, 20, 20}, fromEuler({35, 135, 0}), glm::vec3(1)});
      camera = &object.add<Camera>();
      mover = &object.add<CameraTouch>();
      // An empty list of problems means that both limits were read.
      EXPECT_EQ(fromJson(*mover, R"({"lowest": [-10, -10], "highest": [10, 10]})"), JsonProblems());
    });
    mover->setMiddle({0, 0});
  }

  /// A finger moves there in so many frames and stays down.
  void drag(glm::vec2 from, glm::vec2 to, int frames = 20) {
    input.press(0, from);
    loop.frame();
    // Counts from 1, so the last step lands exactly on the goal.
    for (int i = 1; i <= frames; ++i) {
      input.move(0, from + (to - from) * float(i) / float(frames));
      loop.frame();
    }
  }
};

TEST_F(CameraTouchTest, TheFloorFollowsTheFingerAndGlidesOn) {
  drag({500, 900}, {508, 900}, 4);
  // A drag of 8 in all is below what counts as a movement.
  EXPECT_NEAR(glm::length(mover->middle()), 0, 1e-3f) << "a finger trembles";
  input.release(0, {508, 900});
  loop.frame();

  drag({500, 900}, {530, 900});
  // The floor point now under the finger must stay under it, wherever the finger goes.
  glm::vec3 held = camera->onFloor({530, 900});
  for (glm::vec2 place : {glm::vec2(600, 1000), {700, 1100}, {760, 1160}}) {
    input.move(0, place);
    loop.frame();
    EXPECT_LT(glm::distance(camera->onFloor(place), held), 0.01f);
  }
  input.release(0, {760, 1160});
  loop.frame();
  glm::vec2 left = mover->middle();
  loop.run(3);
  glm::vec2 rest = mover->middle();
  EXPECT_GT(glm::distance(left, rest), 0.5f);
  loop.run(1);
  // Exactly equal: the glide has to come to a full stop, not creep on.
  EXPECT_EQ(mover->middle(), rest);

  for (int i = 0; i < 3; ++i) {
    drag({500, 1700}, {500, 100}, 5);
    input.release(0, {500, 100});
    loop.run(5);
  }
  // At yaw 135 the camera looks along (0.707, -0.707) on the floor, and three long swipes push it
  // against the limit of 10.
  EXPECT_NEAR(glm::dot(mover->middle(), glm::vec2(0.70711f, -0.70711f)), 10, 0.001f) << "the farthest it goes ahead";
}

TEST_F(CameraTouchTest, TwoFingersZoomRoundWhatLiesBetweenThem) {
  glm::vec2 around(700, 1200);
  glm::vec3 kept = camera->onFloor(around);
  auto pinch = [&](float factor) {
    input.pinch(around, factor);
    // A pinch may take several frames to arrive, so the loop runs until no input is left.
    do loop.frame();
    while (!input.isIdle());
  };
  pinch(1.25f);
  EXPECT_NEAR(camera->size(), 8 / 1.25f, 0.01f);
  EXPECT_LT(glm::distance(camera->onFloor(around), kept), 0.01f);
  pinch(10);
  // 6.4 / 10 would be 0.64, but the size stops at 4; the next pinch would give 40 and stops at 12.
  EXPECT_EQ(camera->size(), 4);
  pinch(0.1f);
  EXPECT_EQ(camera->size(), 12);
}

}  // namespace
