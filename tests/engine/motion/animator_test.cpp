/*
 * Plays a small controller of three clips on an object with an arm and checks states, poses and
 * clip events over time. cook() builds the controller, and its prepare() has to run after each
 * change to the lists and before an animator gets it. The fixture collects events as text in told,
 * while Board receives them as calls of a method by name. Time passes only through the loop's
 * virtual clock, so the moments at which things happen are exact to a frame.
 */
#include "engine/motion/animator.hpp"

#include <glm/glm.hpp>
#include <gmock/gmock.h>

#include "engine/scene/stage.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"

using namespace ladle;

namespace ladle {

// METHODS lists Cut, which lets a clip event find it by its name and hand over its text.
struct Board : Component {
  std::string told;
  void Cut(const std::string& what) { told += what + " "; }
  DESCRIBED(Board);
};
FIELDS(Board, told)
METHODS(Board, Cut)

}  // namespace ladle

namespace {

using Is = AnimatorCondition::Is;
using Moves = ClipTrack::Moves;

std::shared_ptr<AnimatorController> cook() {
  auto cook = std::make_shared<AnimatorController>();
  cook->parameters = {{"chop", AnimatorParameter::Kind::Trigger},
                      {"busy", AnimatorParameter::Kind::Bool},
                      {"pace", AnimatorParameter::Kind::Float, 1}};
  // The arm rises by 1 within a second and sinks again in the next.
  Clip idle{2, true, {{"arm", Moves::Position, false, {{0, {0, 0, 0}}, {1, {0, 1, 0}}, {2, {0, 0, 0}}}}}, {}};
  // Turns the arm but has no track for its position, and fires its event halfway through its 0.5
  // seconds.
  Clip chop{0.5, false, {{"arm", Moves::Rotation, false, {{0, {0, 90, 0}}}}}, {{0.25, "Cut", "bun"}}};
  Clip work{0.1f, true, {}, {{0.05f, "Tick", ""}}};
  cook->clips = {{"idle", idle}, {"chop", chop}, {"work", work}};
  // Chop returns to Idle without a condition once its clip has ended. Work runs at the speed of
  // the parameter "pace" and leaves when "busy" is unset.
  cook->states = {{"Idle", "idle", 1, "", "", {}},
                  {"Chop", "chop", 1, "", "", {{"Idle", {}, 1, 0}}},
                  {"Work", "work", 1, "pace", "", {{"Idle", {{"busy", Is::Unset}}}}}};
  cook->fromAny = {{"Chop", {{"chop", Is::Set}}, -1, 0.1f}, {"Work", {{"busy", Is::Set}}, -1, 0}};
  EXPECT_EQ(cook->prepare(), std::vector<std::string>());
  return cook;
}

struct Animating : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Scene& scene = stage.open("Kitchen");
  Object& object = scene.add("cook");
  Object& arm = object.addChild("arm");
  Animator& animator = object.add<Animator>();
  // Declared before the subscription whose listener writes to it, so it is destroyed after it.
  std::string told;
  Subscription events =
      animator.clipEvents().add([this](const ClipEvent& event) { told += event.call + event.with + " "; });
};

TEST_F(Animating, ALayerTakesOverItsPartsByItsWeight) {
  auto controller = cook();
  // cook() has already prepared the controller, but the new layer needs another round of it.
  controller->layers = {"chop"};
  ASSERT_EQ(controller->prepare(), std::vector<std::string>());
  animator.setController(controller);
  loop.run(1);
  // After one second the idle arm is at its height of 1, and the layer's clip holds its last pose.
  // At a weight of 0.5 the arm is at 0.5 and turned by 45 degrees. No frame runs in between: a new
  // weight shows at once.
  for (float weight : {0.5f, 1.f, 0.f}) {
    animator.setLayerWeight(1, weight);
    EXPECT_NEAR(arm.localPosition().y, 1 - weight, 0.02f);
    EXPECT_NEAR(arm.forward().x, std::sin(glm::radians(90 * weight)), 0.01f);
  }
}

TEST_F(Animating, StatesFollowParametersAndFireEvents) {
  animator.setController(cook());
  EXPECT_EQ(animator.stateName(), "Idle");
  animator.setTrigger("chop");
  animator.setTrigger("nobody knows this");
  loop.frame();
  EXPECT_EQ(animator.stateName(), "Chop");
  // A trigger is used up by the transition that it causes.
  EXPECT_EQ(animator.value("chop"), 0);
  loop.run(0.2);
  EXPECT_EQ(told, "");
  loop.run(0.1);
  EXPECT_EQ(told, "Cutbun ");
  loop.run(0.3);
  EXPECT_EQ(animator.stateName(), "Idle");

  told.clear();
  animator.setBool("busy", true);
  animator.setFloat("pace", 20);  // three and a third rounds of the clip in a frame
  loop.frame();
  loop.run(0.1);
  // A tenth of a second at twenty times the speed is 2 seconds, or 20 rounds of the clip. Each
  // round has to fire its event, even when a single frame covers several.
  EXPECT_EQ(told.size(), 20 * std::string("Tick ").size());
  object.setActive(false);
  loop.run(1);
  EXPECT_EQ(told.size(), 20 * std::string("Tick ").size());
  object.setActive(true);
  // Switching the object off and on starts the controller afresh, so it is in its first state
  // again.
  EXPECT_EQ(animator.stateName(), "Idle");
}

TEST_F(Animating, PosesAreRelativeAndFade) {
  // The pose at the time the controller is set is what clips add to: 0.5 seconds into Idle the arm
  // is at 1 + 0.5.
  arm.setLocalPosition({1, 1, 0});
  animator.setController(cook());
  loop.run(0.5);
  EXPECT_LT(glm::distance(arm.position(), {1, 1.5, 0}), 1e-4f);
  animator.setTrigger("chop");
  loop.frame();
  loop.run(0.05);
  // Half of the fade of 0.1 seconds has passed, so the turn is half of 90 degrees. Idle had come
  // to about 0.57 and counts by half, which gives 1.28.
  EXPECT_NEAR(toEuler(arm.localRotation()).y, 45, 1);
  EXPECT_NEAR(arm.localPosition().y, 1.28, 0.03);
  loop.run(0.2);
  // With the fade over, Idle has no more say, and the arm returns to where it rested.
  EXPECT_LT(glm::distance(arm.localPosition(), {1, 1, 0}), 1e-4f);
  object.destroy();
  loop.frame();
}

TEST_F(Animating, EventsCallMethodsOfTheObject) {
  std::vector<std::string> logged;
  auto log = console::listen([&](auto, std::string_view text) { logged.emplace_back(text); });
  // Ends the listener of the fixture, which leaves methods of the object as the receivers of
  // events.
  events.end();
  animator.setController(cook());
  animator.play("Chop");
  loop.run(0.5);
  EXPECT_THAT(logged, testing::ElementsAre(testing::HasSubstr("\"cook\" has the method \"Cut\"")));
  Board& board = object.add<Board>();
  for (int i = 0; i < 2; ++i) {
    animator.play("Chop");
    loop.run(0.5);
  }
  EXPECT_EQ(board.told, "bun bun ");
  board.destroy();
  animator.play("Chop");
  loop.run(0.5);
  // The method is missing again, but the same complaint is not repeated.
  EXPECT_EQ(logged.size(), 1u);
}

TEST_F(Animating, EventsMayChangeTheController) {
  auto first = std::make_shared<AnimatorController>();
  first->clips = {{"wave", {1, false, {}, {{0, "Next", ""}}}}};
  first->states = {{"Wave", "wave", 1, "", "", {{"Wave", {}, 1, 0}}}};
  first->prepare();
  // Gives up the test's own hold on the controller. The listener then replaces it while one of its
  // events is being told.
  animator.setController(std::move(first));
  auto change = animator.clipEvents().add([this](const ClipEvent&) { animator.setController(cook()); });
  loop.frame();
  EXPECT_EQ(told, "Next ");
  EXPECT_EQ(animator.stateName(), "Idle");
  // The new controller starts at its beginning; the rest of the frame is not played on it.
  EXPECT_EQ(animator.progress(), 0);
}

TEST(AnimatorController, SaysWhatDoesNotFit) {
  AnimatorController bad;
  bad.states = {{"Idle", "gone", 1, "pace", "", {{"Nowhere", {{"trigger"}}}}}};
  // prepare() goes on after a mistake and lists them all.
  EXPECT_EQ(bad.prepare(),
            (std::vector<std::string>{"there is no clip \"gone\"", "there is no parameter \"pace\"",
                                      "there is no parameter \"trigger\"", "there is no state \"Nowhere\""}));
}

}  // namespace
