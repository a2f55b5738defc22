/*
 * Checks which object a touch reaches, first among the rectangles of canvases and then among
 * colliders seen by a camera. Small components write down what they are told in one shared string,
 * and each test compares that string with the expected order of events. Touches are queued in the
 * input and handed out as the loop runs. A group of tests covers quick second taps, which must not
 * hit something that has only just appeared under the finger.
 */
#include "engine/ui/interface.hpp"

#include <gtest/gtest.h>

#include "engine/input/input.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/world_touches.hpp"
#include "engine/world/box_collider.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

using namespace ladle;

namespace {

// Shared by the components below, which have no link to the fixture. It outlives a test, so the
// fixture's constructor clears it.
std::string told;

struct Patch : Graphic {
  void paint(Painter&, const Rect&) override {}
};
struct Key final : Graphic, Pressable {
  // Can be changed while a finger is down, to see whether the key is asked again at the release.
  bool isOpen = true;
  void paint(Painter&, const Rect&) override {}
  bool isInteractable() const override { return isOpen; }
  void pressed(const Pointer&) override { told += object().name() + " down "; }
  void tapped(const Pointer&) override { told += object().name() + " tap "; }
  void released(const Pointer&) override { told += object().name() + " up "; }
};
struct Sledge final : Graphic, Draggable {
  void paint(Painter&, const Rect&) override {}
  void dragBegan(const Pointer&) override { told += "drag "; }
  void dragged(const Pointer&) override {}
  void dragEnded(const Pointer&) override { told += "drop "; }
};

struct InterfaceTest : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Input input{loop};
  Interface interface{stage, input};
  Scene& scene = stage.open("Screens");
  Object& canvas = scene.add("hud");
  InterfaceTest() {
    canvas.add<Canvas>();
    told.clear();
  }
  template <class T>
  Object& put(Object& parent, const char* name, glm::vec2 position, glm::vec2 size) {
    // With anchor and pivot both at {0, 0}, position is the lower left corner and the size delta
    // is the whole size. On the usual screen of 1080 by 1920 these numbers are pixels as well.
    Object& object = parent.addChild(name);
    auto& room = object.add<Rectangle>();
    room.setAnchor({0, 0});
    room.setPivot({0, 0});
    room.setAnchoredPosition(position);
    room.setSizeDelta(size);
    object.add<T>();
    return object;
  }
  std::string tap(glm::vec2 at) {
    told.clear();
    input.press(0, at);
    input.release(0, at);
    loop.run(0.1);
    return told;
  }
};

TEST_F(InterfaceTest, RectanglesFollowTheirAnchors) {
  Object& panel = canvas.addChild("panel");
  panel.setActive(false);  // laid out all the same
  auto& room = panel.add<Rectangle>();
  // Margins at the lower left, then at the upper right: 1080 - 40 - 60 = 980 and 1920 - 100 - 0 =
  // 1820.
  room.stretch({40, 100}, {60, 0});
  EXPECT_EQ(room.size(), glm::vec2(980, 1820));
  auto& corner = panel.addChild("corner").add<Rectangle>();
  corner.setAnchor({1, 1});
  corner.setPivot({1, 1});
  corner.setAnchoredPosition({-10, -10});
  corner.setSizeDelta({50, 50});
  EXPECT_EQ(corner.rectIn(canvas), (Rect{{1080 / 2 - 120, 1920 / 2 - 60}, {50, 50}}));
  // Anchors in the wrong order span the same room as in the right one: from 0.25 to 0.75 of 980
  // makes 490.
  corner.setAnchors({0.75f, 0}, {0.25f, 1});  // crossed
  corner.setSizeDelta({0, 0});
  EXPECT_EQ(corner.size(), glm::vec2(490, 1820));

  stage.setScreen({2160, 2880});  // 4:3: as high as before, and wider
  // Called for its effect, not its result: the canvas takes up the new screen. It stays 1920 high
  // and becomes 1440 wide, which less the margins of 100 leaves 1340.
  interface.touchables();
  EXPECT_EQ(room.size(), glm::vec2(1340, 1820));

  room.setAnchors({0, 0}, {1, 0});
  room.setSizeDelta({0, 900});
  room.setAnchoredPosition({0, -1240});
  float y = panel.localPosition().y;
  // Moves the object and not its rectangle. The anchored position must follow, from -1240 to 0, or
  // the next layout would undo the movement.
  moveLocalTo(panel, {0, y + 1240, 0}, 0.3);
  loop.run(0.5);
  EXPECT_NEAR(room.anchoredPosition().y, 0, 1e-3);
}

TEST_F(InterfaceTest, TouchesReachWhatLiesOnTop) {
  Object& lower = put<Key>(canvas, "lower", {0, 0}, {200, 200});
  put<Key>(canvas, "upper", {120, 0}, {200, 200});
  EXPECT_EQ(tap({50, 50}), "lower down lower tap lower up ");
  EXPECT_EQ(tap({150, 50}), "upper down upper tap upper up ");
  EXPECT_EQ(tap({500, 50}), "");
  // A graphic that cannot be pressed passes the touch to the key it sits on.
  put<Patch>(lower, "label", {20, 20}, {60, 60});
  EXPECT_EQ(tap({50, 50}), "lower down lower tap lower up ");

  Object& dialog = scene.add("dialog");
  dialog.add<Canvas>().setOrder(5);
  // Covers the whole screen. Though it cannot be pressed, it keeps touches from the canvas below
  // until its group lets them through.
  Object& veil = put<Patch>(dialog, "veil", {0, 0}, {1080, 1920});
  EXPECT_EQ(tap({50, 50}), "");
  EXPECT_TRUE(interface.touchables().empty());
  auto& group = dialog.add<CanvasGroup>();
  group.setBlocksTouches(false);
  EXPECT_EQ(interface.touchables().size(), 2u);
  veil.destroy();
  canvas.add<CanvasGroup>().setInteractable(false);
  EXPECT_EQ(tap({50, 50}), "");
  EXPECT_FALSE(interface.touchables().front().isEnabled);

  // The finger belongs to the interface even over a key that is switched off, so it must not count
  // as a touch of the world.
  input.press(0, {50, 50});
  loop.frame();
  EXPECT_TRUE(interface.holds(0));
}

TEST_F(InterfaceTest, DraggingReleasesWhatWasPressed) {
  Object& list = put<Sledge>(canvas, "list", {0, 0}, {1080, 600});
  // Cuts off the lowest 100 units, so the row cannot be touched at y = 50 although it begins at 0.
  list.add<Mask>().setInsets(0, 100, 0, 0);
  put<Key>(list, "row", {0, 0}, {1080, 300});
  EXPECT_EQ(tap({50, 50}), "");  // masked
  EXPECT_EQ(tap({50, 150}), "row down row tap row up ");
  told.clear();
  input.press(0, {50, 150});
  // The way of 150 is enough for a drag. The row is then let go without a tap before the list
  // takes over, so a scroll does not press what lies under it.
  input.move(0, {50, 160});
  input.move(0, {50, 300});
  input.release(0, {50, 300});
  loop.run(0.2);
  EXPECT_EQ(told, "row down row up drag drop ");
}

TEST_F(InterfaceTest, AButtonThatIsSwitchedOffUnderAFingerIsNotTapped) {
  Object& buy = put<Key>(canvas, "buy", {0, 0}, {200, 200});
  input.press(0, {50, 50});
  loop.frame();
  buy.get<Key>()->isOpen = false;  // as another finger may do
  input.release(0, {50, 50});
  loop.frame();
  // The release is still told, so a key can undo its pressed look, but the tap is left out.
  EXPECT_EQ(told, "buy down buy up ");
}

struct SecondTap : InterfaceTest {
  WorldTouches world{stage, input, interface};
  const glm::vec2 spot{600, 1000};

  /// What has just opened there.
  void cover(const char* name) { put<Key>(canvas, name, {500, 900}, {200, 200}); }
  void expectOnlyLater(const char* name) {
    const std::string all = std::string(name) + " down " + name + " tap " + name + " up ";
    // Both taps come within about 0.2 seconds and must go unheard. After the pause the key
    // answers, and then at once again, since nothing new has come under the finger.
    EXPECT_EQ(tap(spot), "");
    EXPECT_EQ(tap(spot), "");
    loop.run(0.5);
    EXPECT_EQ(tap(spot), all);
    EXPECT_EQ(tap(spot), all) << "the same one as often as he likes";
  }
};

TEST_F(SecondTap, MeansWhatWasThereBefore) {
  cover("skip");
  tap(spot);
  cover("pay");
  // Hits nothing, so it guards nothing: the key that appears there next answers at once. The guard
  // at the first spot goes on meanwhile.
  tap({100, 100});
  put<Key>(canvas, "else", {0, 0}, {200, 200});
  EXPECT_EQ(tap({100, 100}), "else down else tap else up ") << "another finger, elsewhere";
  expectOnlyLater("pay");
}

TEST_F(SecondTap, MeansWhatWasHeldUntilItWasGone) {
  cover("upgrade");
  input.press(0, spot);
  // Held far longer than the pause that ends the guard. As "sell" is still guarded after the
  // release, the time cannot count from the press.
  loop.run(2);
  canvas.children().front()->destroy();
  cover("sell");
  input.release(0, spot);
  loop.frame();
  expectOnlyLater("sell");
}

TEST_F(SecondTap, MeansTheThingInTheWorldThatHasOpenedAScreen) {
  scene.add("camera").add<Camera>();
  scene.get<Camera>()->object().setLocalPose({{0, 10, 0}, fromEuler({90, 0, 0}), {1, 1, 1}});
  Object& table = scene.add("table");
  table.add<Key>();
  table.add<BoxCollider>().setBox({0, 0, 0}, {2, 1, 2});
  EXPECT_EQ(tap(spot), "table down table tap table up ");
  cover("buy");
  expectOnlyLater("buy");
}

TEST_F(SecondTap, CountsTheFramesOfASlowDevice) {
  cover("shop");
  // Two frames of a third of a second outlast the pause of about 0.6 seconds that is enough
  // elsewhere. Still nothing of the two quick taps may reach "pack".
  dynamic_cast<VirtualClock&>(loop.clock()).setStep(1.0 / 3);
  input.press(0, spot);
  input.release(0, spot);
  input.press(0, spot);
  input.release(0, spot);
  loop.frame();
  loop.frame();
  cover("pack");
  told.clear();
  loop.run(1);
  EXPECT_EQ(told, "");
}

TEST_F(InterfaceTest, WhatTheInterfaceLeavesAloneReachesTheWorld) {
  WorldTouches world(stage, input, interface);
  scene.add("camera").add<Camera>();
  scene.get<Camera>()->object().setLocalPose({{0, 10, 0}, fromEuler({90, 0, 0}), {1, 1, 1}});
  Object& table = scene.add("table");
  table.add<Key>();
  // The collider is on a child and the key on its parent, so a hit has to look upwards for what
  // can be pressed.
  table.addChild("top").add<BoxCollider>().setBox({0, 0, 0}, {2, 1, 2});
  ASSERT_EQ(world.touchables().size(), 1u);
  EXPECT_NEAR(world.touchables()[0].size.x, 240, 0.01);  // 120 pixels a unit
  EXPECT_EQ(tap({600, 1000}), "table down table tap table up ");
  // The table spans 2 units of 120 pixels around x = 540, so it ends at 660. A miss by 25 pixels
  // still counts, one by 50 does not.
  EXPECT_EQ(tap({685, 960}), "table down table tap table up ") << "missed by less than a fingertip";
  EXPECT_EQ(tap({710, 960}), "");
  Object& chair = scene.add("chair");
  chair.add<Key>();
  // From 1.3 to 1.6 units, which is 696 to 732. At 690 the chair is 6 pixels away and the table
  // 30, so the chair wins until it is closed.
  chair.add<BoxCollider>().setBox({1.45f, 0, 0}, {0.3f, 1, 0.3f});  // its edge is at 696
  EXPECT_EQ(tap({690, 960}), "chair down chair tap chair up ") << "the nearest of two";
  chair.get<Key>()->isOpen = false;
  EXPECT_EQ(tap({690, 960}), "table down table tap table up ");
  EXPECT_EQ(tap({714, 960}), "") << "what cannot be touched is not missed";
  chair.destroy();
  loop.frame();
  told.clear();
  input.press(0, {600, 1000});
  loop.run(0.5);  // too long for a tap
  input.release(0, {600, 1000});
  loop.run(0.1);
  EXPECT_EQ(told, "table down table up ");
  // Covers the table on the screen. A plain graphic is enough to keep touches from the world.
  put<Patch>(canvas, "panel", {0, 0}, {1080, 1200});
  EXPECT_EQ(tap({600, 1000}), "");
  EXPECT_TRUE(world.touchables().empty());
}

TEST_F(InterfaceTest, AnObjectOutlivesItsRectangle) {
  Object& tag = canvas.addChild("tag");
  tag.add<Rectangle>().destroy();
  loop.frame();
  // With the rectangle gone, the position belongs to the object again and no layout may overwrite
  // it.
  tag.setLocalPosition({1, 2, 0});
  EXPECT_EQ(tag.localPosition(), glm::vec3(1, 2, 0));
}

}  // namespace
