/*
 * Checks that animators and rectangles can move the same objects without spoiling each other's
 * work. Each test builds a one-second clip in code, plays it on a Stage with a virtual clock, and
 * destroys or resizes something while the animation runs.
 */
#include <gtest/gtest.h>

#include "engine/motion/animator.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/clock.hpp"

using namespace ladle;

namespace {

TEST(AnimatedRectangle, WhatLiesUnderAnAnimationMayGoFirst) {
  auto rising = std::make_shared<AnimatorController>();
  rising->clips = {
      {"rise", {1, false, {{"sign", ClipTrack::Moves::Position, false, {{0, {0, 0, 0}}, {1, {0, 1, 0}}}}}, {}}}};
  rising->states.resize(1);
  rising->states[0].clip = "rise";
  // Comes after clips and states are filled in and before an animator gets the controller.
  rising->prepare();

  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Object& object = stage.open("Screens").add("door");
  Object& sign = object.addChild("sign");
  auto& rectangle = sign.add<Rectangle>();
  auto &lower = object.add<Animator>(), &upper = object.add<Animator>();
  lower.setController(rising);
  upper.setController(rising);

  rectangle.destroy();
  // The rectangle and the first animator go before the second one, which must carry on by itself.
  lower.destroy();
  loop.run(0.5);
  EXPECT_NEAR(sign.localPosition().y, 0.5, 0.02);
  upper.setController(nullptr);
  // With the last controller gone, nothing may be left attached to the sign.
  EXPECT_EQ(sign.placement(), nullptr);
}

TEST(AnimatedRectangle, APartThatItsLayoutMovesKeepsItsRest) {
  auto growing = std::make_shared<AnimatorController>();
  const std::vector<ClipTrack::Key> keys{{0, glm::vec3(0)}, {1, glm::vec3(1)}};
  const auto scale = ClipTrack::Moves::Scale;
  growing->clips = {{"grow", {1, false, {{"", scale, false, keys}, {"face", scale, false, keys}}, {}}}};
  growing->states.resize(1);
  growing->states[0].clip = "grow";
  growing->prepare();

  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Object& card = stage.open("Screens").add("card");
  auto& room = card.add<Rectangle>();
  Object& face = card.addChild("face");
  face.add<Rectangle>().setAnchor({0, 1});
  card.add<Animator>().setController(growing);

  loop.run(0.5);
  // Resizing the parent halfway makes the layout place the face anew while its scale is still half
  // grown.
  room.setSizeDelta({300, 300});
  EXPECT_NEAR(card.localScale().x, 0.5, 0.02);
  loop.run(1);
  // After 1.5 s the clip has reached its last key, so any other value would mean that something of
  // the half-grown scale had stuck.
  EXPECT_EQ(face.localScale().x, 1);
}

}  // namespace
