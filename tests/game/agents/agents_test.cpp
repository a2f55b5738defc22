#include <string>
#include <vector>

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/motion/animator.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/world/path_walker.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/agents/behaviour_agent.hpp"
#include "game/agents/movement.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world {
namespace {

using testing::ElementsAre;
using Lines = std::vector<std::string>;

/// Somebody alone on an empty floor.
struct Character : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{assetFolders()};
  Prefabs prefabs{content};
  Stage stage{loop, &content};
  Scene& scene = stage.open("Floor");
  Object& person = prefabs.make("prefabs/people/person.json", scene);
  Movement& movement = person.add<Movement>();
  BehaviourAgent& agent = person.add<BehaviourAgent>();
  AnimatorManager& animations = *person.get<AnimatorManager>();
  Lines told;

  Character() { scene.part<Ground>().grid().scan(); }
  Object& Place(float x, float z, float yaw = 0) {
    Object& place = scene.add("Place");
    place.setPosition({x, 0, z});
    place.setLocalEuler({0, yaw, 0});
    return place;
  }
  std::function<void()> Tell(std::string what) {
    return [this, what] { told.push_back(what); };
  }
  std::string_view State() { return person.get<Animator>()->stateName(); }
};

TEST_F(Character, WalksToHisPlaceAndTurnsAsItDoes) {
  Task<> move = movement.MoveToLocation({}, Place(0, 3, 90), {.stopAction = Tell("there")});
  loop.run(0.9);
  EXPECT_EQ(State(), "Walk");
  loop.run(0.2);
  EXPECT_THAT(told, ElementsAre("there"));
  EXPECT_EQ(person.position(), glm::vec3(0, 0, 3));
  EXPECT_FALSE(move.isDone()) << "he is still turning";
  loop.run(0.2);
  EXPECT_TRUE(move.isDone());
  EXPECT_EQ(State(), "Idle");
  EXPECT_NEAR(yawOf(person.forward()), 90, 0.01);
}

TEST_F(Character, ASecondMoveEndsTheFirstWithoutItsStopAction) {
  Task<> first = movement.MoveToLocation({}, Place(0, 9), {.stopAction = Tell("first")});
  loop.run(0.5);
  movement.MoveToLocation(Place(3, 0), {.idleAction = Tell("idle"), .stopAction = Tell("second")}).forget();
  EXPECT_TRUE(first.isDone());
  loop.run(4);
  EXPECT_THAT(told, ElementsAre("second", "idle"));
}

TEST_F(Character, PassesAPointOneUnitEarlyWithoutALeap) {
  Task<> move = movement.MoveToLocation(Place(0, 5), {.continueBeforeReach = true});
  while (!move.isDone()) loop.frame();
  EXPECT_NEAR(person.position().z, 4, 0.06);
}

TEST_F(Character, FollowsAPlaceThatHasMoved) {
  Object& place = Place(0, 3);
  Task<> move = movement.MoveToLocation({}, place);
  loop.run(0.5);
  place.setPosition({0.8f, 0, 3});
  loop.run(0.52);
  EXPECT_LT(person.position().x, 0.2f) << "he leapt";
  loop.run(1);
  EXPECT_TRUE(move.isDone());
  EXPECT_EQ(person.position(), place.position());
}

TEST_F(Character, WhoCannotMoveAnyMoreEndsHisMoveWhereHeStands) {
  movement.MoveToLocation({}, Place(0, 9), {.stopAction = Tell("stopped")}).forget();
  loop.run(1);
  movement.ChangeMobility(false);
  loop.run(1);
  EXPECT_THAT(told, ElementsAre("stopped"));
  EXPECT_NEAR(person.position().z, 3, 0.1);
}

TEST_F(Character, TheSpeedChangeThatEndsLastWins) {
  movement.SetMovementSpeed(5, 1).forget();
  movement.SetMovementSpeed(9, 0).forget();
  EXPECT_EQ(movement.Follower().speed(), 9);
  loop.run(1.1);
  EXPECT_EQ(movement.Follower().speed(), 5);
}

TEST_F(Character, TriggersAreFiltered) {
  auto after = [&](std::initializer_list<std::string_view> triggers) {
    for (auto trigger : triggers) animations.SetTrigger(trigger);
    loop.run(2);
    return State();
  };
  EXPECT_EQ(after({"Walk", "Idle"}), "Idle") << "the last of a frame counts, also when it is playing";
  animations.LockAnimation(true);
  EXPECT_EQ(after({"Walk"}), "Idle");
  animations.LockAnimation(false);
  EXPECT_EQ(after({"Checkout"}), "Idle");  // it leads back by itself
  animations.SetTrigger("Checkout");
  loop.run(0.1);
  EXPECT_EQ(State(), "Idle");
  animations.ResetLastTrigger();
  animations.SetTrigger("Checkout");
  loop.run(0.1);
  EXPECT_EQ(State(), "Checkout");
}

class Telling final : public BaseBehaviour {
 public:
  Telling(Lines& told, std::string name, InterruptibleType type) : told_(told), name_(std::move(name)), type_(type) {}
  InterruptibleType GetInterruptibleType() const override { return type_; }
  BehaviourType GetBehaviourType() const override { return BehaviourType::Dance; }
  void Complete() { BehaviourSystem().BehaviourCompleted(*this); }

 private:
  void OnStart() override { told_.push_back("start " + name_); }
  void OnResume() override { told_.push_back("resume " + name_); }
  void OnPause() override { told_.push_back("pause " + name_); }
  void OnCanceled() override { told_.push_back("cancel " + name_); }

  Lines& told_;
  std::string name_;
  InterruptibleType type_;
};

struct Behaviours : Character {
  using enum InterruptionType;
  using enum InterruptibleType;
  BehaviourSystem system{agent};

  std::shared_ptr<Telling> Add(std::string name, InterruptionType how, InterruptibleType type = NotInterruptible) {
    auto behaviour = makeBehaviour<Telling>(told, name, type);
    system.AddBehaviour(behaviour, how);
    return behaviour;
  }
};

TEST_F(Behaviours, UrgentOnesComeFirstThenPausedOnesThenTheRest) {
  auto work = Add("work", DontInterrupt, PauseOnInterrupt);
  auto later = Add("later", DontInterrupt);
  auto a = Add("a", TryInterrupt), b = Add("b", ForceInterrupt), c = Add("c", ForceInterrupt);
  for (auto& running : {a, c, b, work, later}) running->Complete();
  Add("new", DontInterrupt);
  EXPECT_THAT(told, ElementsAre("start work", "pause work", "start a", "start c", "start b", "resume work",
                                "start later", "start new"));
}

TEST_F(Behaviours, AStopWaitsUntilItMayInterrupt) {
  Telling* work = Add("work", DontInterrupt, CancelOnInterrupt).get();  // only the system holds it
  work->SetInterruptibleAtTheMoment(false);
  Add("urgent", ForceInterrupt);
  EXPECT_THAT(told, ElementsAre("start work"));
  work->SetInterruptibleAtTheMoment(true);
  EXPECT_THAT(told, ElementsAre("start work", "cancel work", "start urgent"));
}

TEST_F(Behaviours, AnAgentRefusesWhatItWasNotMadeFor) {
  EXPECT_FALSE(agent.AddNewBehaviour(makeBehaviour<Telling>(told, "dance", NotInterruptible), ForceInterrupt));
  EXPECT_TRUE(told.empty());
}

}  // namespace
}  // namespace ladle::world
