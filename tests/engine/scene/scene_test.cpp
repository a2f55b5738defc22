/*
 * Drives a Scene on a virtual clock and checks which hooks its components get, in what order, and
 * what is left when objects, scenes or builders go. Test components append words to one shared
 * string, told; frame() empties it, runs the loop once and returns what that frame wrote, so an
 * expectation reads like a transcript. Words written between frames have to be checked before the
 * next frame() wipes them. Further tests cover injection, tasks that end with their owner, poses
 * under parents and placements, and a Stage opening and closing scenes.
 */
#include <stdexcept>

#include <glm/glm.hpp>
#include <gtest/gtest.h>

#include "engine/scene/stage.hpp"
#include "kernel/clock.hpp"
#include "kernel/completion.hpp"
#include "kernel/console.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/waits.hpp"

using namespace ladle;

namespace {

std::string told;

struct Teller : Component {
  void say(const char* what) { told += object().name() + ":" + what + " "; }
  void created() override { say("created"); }
  void enabled() override { say("enabled"); }
  void started() override { say("started"); }
  void update() override { say("update"); }
  void disabled() override { say("disabled"); }
  void destroyed() override { say("destroyed"); }
};

struct SceneTest : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Scene scene{"Room"};
  // Stands after scene, so it is destroyed first and its callback cannot outlive the scene it
  // uses.
  Subscription update = loop.on(Phase::Update, [this] { scene.update(); });
  void SetUp() override { told.clear(); }
  std::string frame() {
    told.clear();
    loop.frame();
    return told;
  }
};

TEST_F(SceneTest, HooksOfAWholeTreeComeInOrder) {
  scene.setInjector([](Component& component) { told += component.object().name() + ":given "; });
  Object& table = scene.assemble(nullptr, "table", [](Object& table) {
    table.add<Teller>();
    table.addChild("plate").add<Teller>();
    Object& hidden = table.addChild("hidden");
    hidden.setActive(false);
    hidden.add<Teller>();
  });
  // The whole tree is injected before its first created, and created runs through the tree before
  // the first enabled. hidden is inactive, so it is injected but gets neither hook yet.
  EXPECT_EQ(told, "table:given plate:given hidden:given table:created plate:created table:enabled plate:enabled ");
  EXPECT_EQ(frame(), "table:started plate:started table:update plate:update ");
  table.find("plate")->get<Teller>()->setEnabled(false);
  table.find("hidden")->setActive(true);
  // Whatever the two calls above wrote is wiped by frame(), so started is all that shows of hidden
  // waking up. plate is disabled and gets no update.
  EXPECT_EQ(frame(), "hidden:started table:update hidden:update ");
  told.clear();
  table.setActive(false);
  // plate was switched off earlier, so it is not told a second time.
  EXPECT_EQ(told, "table:disabled hidden:disabled ");
  EXPECT_EQ(frame(), "");
  Ref<Object> weak = table;
  Ref<Teller> plate = table.find("plate")->get<Teller>();
  table.destroy();
  // References read as empty right after destroy(), although the destroyed hooks come with the
  // next frame.
  EXPECT_FALSE(weak || plate);
  EXPECT_EQ(frame(), "table:destroyed plate:destroyed hidden:destroyed ");
  EXPECT_TRUE(scene.roots().empty());
}

struct Greeter : Component {
  INJECT(Greeter, (Named<std::string, "Greeting"> text)) { greeting = text; }
  void created() override { told += greeting; }
  std::string greeting;
};

TEST_F(SceneTest, ComponentsGetWhatTheyNeedFromTheContainerBeforeTheyAreCreated) {
  Container container;
  container.bindValue("Greeting", std::string("Bonjour"));
  container.start();
  scene.setInjector([&](Component& component) { container.inject(component); });
  scene.add("door").add<Greeter>();
  // No frame has run: created comes within add(), and it can write the greeting because injection
  // came first.
  EXPECT_EQ(told, "Bonjour");
}

TEST_F(SceneTest, AComponentThatCannotHaveWhatItNeedsGetsNoHooks) {
  console::setEcho(console::Echo::Off);
  scene.setInjector([](Component& component) {
    // Fails for door alone; the bell below it is injected normally.
    if (component.object().name() == "door") throw std::runtime_error("nothing to give");
  });
  Object& door = scene.add("door");
  door.add<Teller>();
  door.addChild("bell").add<Teller>();
  door.setActive(false);
  door.setActive(true);
  // Switching door off and on again must not bring its Teller back into the round of hooks.
  EXPECT_EQ(told.find("door"), told.npos) << told;
  EXPECT_EQ(frame(), "bell:started bell:update ");
  door.destroy();
  EXPECT_EQ(frame(), "bell:disabled bell:destroyed ");
}

TEST_F(SceneTest, NoTaskGoesOnInTheFrameInWhichItsObjectGoes) {
  struct Waiter : Component {
    Completion<> bell;
    Task<> waitForAFrame() {
      co_await nextFrame();
      told += "goes on ";
    }
    Task<> waitForTheBell() {
      co_await bell;
      told += "hears it ";
    }
    void created() override { waitForAFrame().forget(), waitForTheBell().forget(); }
    void destroyed() override { told += "destroyed "; }
  };
  Object& door = scene.add("door");
  // Keeps a copy of the completion, as the component holding the other one is about to go.
  Completion<> bell = door.add<Waiter>().bell;
  door.destroy();
  bell.set();
  // Both waits could end here, since a new frame comes and bell is set, yet neither task writes
  // its word.
  EXPECT_EQ(frame(), "destroyed ") << "what it holds references to is marked as well";
}

TEST_F(SceneTest, AnEmptyReferenceSaysWhatItLacks) {
  auto failure = [](const Ref<Object>& reference) {
    try {
      // Reached with a name only if the reference holds something; otherwise the arrow throws and
      // the message is returned instead.
      return reference->name();
    } catch (const std::logic_error& error) {
      return std::string(error.what());
    }
  };
  Ref<Object> door = scene.add("door");
  door->destroy();
  EXPECT_EQ(failure(door), "a Ref<ladle::Object> is used, but what it referred to has gone");
  EXPECT_EQ(failure({}), "a Ref<ladle::Object> is used, but it was never set");
}

TEST_F(SceneTest, HooksMayChangeAndBreakTheirScene) {
  struct Wild : Component {
    int rounds = 0;
    void created() override { object().addChild("born").add<Teller>(); }
    void update() override {
      // Round 1 removes a child, round 2 adds an object and round 3 removes this component, all
      // from within update. Each round then throws, and the next one must come nevertheless.
      if (++rounds == 1) object().find("born")->destroy();
      if (rounds == 2) scene().add("late").add<Teller>();
      if (rounds == 3) destroy();
      throw std::runtime_error("wild");
    }
    void destroyed() override { scene().find("late")->destroy(); }
  };
  console::setEcho(console::Echo::Off);
  int logged = 0;
  auto log = console::listen([&](auto, auto) { ++logged; });
  scene.add("wild").add<Wild>();
  frame();
  // late is added during this frame's update: it is created and enabled at once, but started and
  // updated a frame later.
  EXPECT_EQ(frame(), "late:created late:enabled ");
  // Wild destroys itself in this round, and its destroyed hook destroys late, whose last hooks
  // still fall into the same frame.
  EXPECT_EQ(frame(), "late:started late:update late:disabled late:destroyed ");
  EXPECT_EQ(logged, 3);
  // Wild's destroy() took the component, not its object, so the root named wild remains.
  EXPECT_EQ(scene.roots().size(), 1u);
  console::setEcho(console::Echo::All);
}

TEST_F(SceneTest, PosesFollowParentsAndPlacements) {
  Object& belt = scene.add("belt");
  Object& bun = belt.addChild("bun");
  belt.setLocalPosition({10, 0, 0});
  belt.setLocalEuler({0, 90, 0});
  bun.setLocalPosition({0, 0, 2});
  // Yaw 90 turns the child's (0, 0, 2) into (2, 0, 0), which the parent's 10 shifts to 12.
  EXPECT_LT(glm::distance(bun.position(), {12, 0, 0}), 1e-5f);  // forward at yaw 90 is +x
  EXPECT_LT(glm::distance(bun.forward(), {1, 0, 0}), 1e-5f);
  unsigned version = bun.poseVersion();
  EXPECT_EQ(bun.poseVersion(), version);
  belt.setLocalScale({2, 2, 2});
  // The doubled scale stretches the child's offset from 2 to 4, hence 14.
  EXPECT_LT(glm::distance(bun.position(), {14, 0, 0}), 1e-5f);
  EXPECT_NE(bun.poseVersion(), version);
  bun.setParent(nullptr);
  // Leaving the parent keeps the pose in the world, so the local values take over position, yaw
  // and scale.
  EXPECT_LT(glm::distance(bun.localPosition(), {14, 0, 0}), 1e-5f);
  EXPECT_NEAR(toEuler(bun.localRotation()).y, 90, 1e-3f);
  EXPECT_NEAR(bun.localScale().x, 2, 1e-5f);

  struct Lift final : Placement {
    void settle(Object& object) override { object.setLocalPosition(object.localPosition() + glm::vec3(0, 1, 0)); }
    void moved(Object&, const glm::vec3&) override {}
  } lift;
  bun.setPlacement(&lift);
  EXPECT_LT(glm::distance(bun.position(), {14, 1, 0}), 1e-5f);
  // lift ends with this test body while bun lives on in the fixture's scene, so it must be taken
  // off first.
  bun.setPlacement(nullptr);
}

TEST_F(SceneTest, AHundredScenesGoWithTasksUnderWay) {
  struct Busy : Component {
    void created() override { live().forget(); }
    Task<> live() {
      for (int i = 0;; ++i) {
        co_await nextFrame();
        if (i == 5) object().addChild("more").add<Busy>();
        if (i == 9) object().destroy();
      }
    }
  };
  Stage stage(loop);
  stage.lasting().add("keeper").add<Teller>();
  for (int i = 0; i < 100; ++i) {
    Scene& passing = stage.open("Passing");
    int id = passing.id();
    for (int n = 0; n < 5; ++n) passing.add("one").add<Busy>();
    for (int n = 0; n < i % 20; ++n) loop.frame();
    // The tenth awaited frame reaches i == 9 and destroys the object: after 9 frames it is still
    // there, after 10 it is not.
    EXPECT_EQ(stage.find(id)->get<Busy>() != nullptr, i % 20 < 10);
    stage.close(passing);
    EXPECT_EQ(stage.get<Busy>(), nullptr);
  }
  loop.frame();
  EXPECT_EQ(stage.scenes().size(), 1u);
  // told is not cleared during the loop, so this covers all hundred rounds: closing a passing
  // scene never disabled the keeper in the lasting one.
  EXPECT_EQ(told.find("disabled"), std::string::npos);
}

TEST_F(SceneTest, ATreeWhoseBuilderThrowsGoesWithoutAHook) {
  auto build = [](Object& table) {
    table.add<Teller>();
    throw std::runtime_error("no legs");
  };
  EXPECT_THROW(scene.assemble(nullptr, "table", build), std::runtime_error);
  EXPECT_EQ(scene.find("table"), nullptr);
  EXPECT_EQ(frame(), "");
  EXPECT_TRUE(scene.roots().empty());
}

TEST_F(SceneTest, WhatAPartWaitsForEndsWithItsScene) {
  struct Reader : Lifetime {
    explicit Reader(Scene&) {}
    Task<> read() {
      co_await nextFrame();
      told += "read";
    }
  };
  // The scene is a temporary that goes at the end of this statement, while its task still waits
  // for a frame.
  makeOwned<Scene>("Passing")->part<Reader>().read().forget();
  EXPECT_EQ(frame(), "");
  scene.part<Reader>().read().forget();
  EXPECT_EQ(frame(), "read");
}

}  // namespace
