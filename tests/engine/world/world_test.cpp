/*
 * Checks colliders, zones and path walkers together in a small scene on virtual time. Boxes are
 * placed first, then the ground grid is scanned, and after that walkers are sent off and frames
 * are run while positions, zone visits and ray hits are compared.
 */
#include <glm/glm.hpp>
#include <gtest/gtest.h>

#include "engine/scene/stage.hpp"
#include "engine/world/box_collider.hpp"
#include "engine/world/path_walker.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/waits.hpp"

using namespace ladle;

namespace {

struct WorldTest : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  Stage stage{loop};
  Scene& scene = stage.open("Room");
  BoxCollider& put(const char* name, glm::vec3 place, glm::vec3 size, Collider::Kind kind = Collider::Kind::Still) {
    Object& object = scene.add(name);
    object.setPosition(place);
    auto& collider = object.add<BoxCollider>();
    collider.setKind(kind);
    // The centre lies half the height above the object's position, so the box stands on it: a
    // height of 2 puts the centre at y = 1.
    collider.setBox({0, size.y / 2, 0}, size);
    return collider;
  }
};

TEST_F(WorldTest, RaysMeetWhatMoved) {
  auto& table = put("table", {0, 0, 0}, {2, 1, 2});
  // The box is 2 wide; scaled by 2 and moved to x = 10 it covers 8 to 12. Without the scale it
  // would end at 11 and the ray at 11.5 would miss.
  table.object().setLocalScale({2, 1, 2});
  table.object().setPosition({10, 0, 0});
  auto& colliders = scene.part<Colliders>();
  Ray down{{11.5f, 9, 0}, {0, -1, 0}};
  ASSERT_TRUE(colliders.cast(down));
  EXPECT_EQ(colliders.cast(down)->collider, &table);
  EXPECT_FALSE(colliders.cast(down, Colliders::layer("Camera")));
  table.object().setActive(false);
  EXPECT_FALSE(colliders.cast(down));
}

TEST_F(WorldTest, PeopleWalkRoundThingsThroughZonesAndArrive) {
  struct Door final : Component, ZoneListener {
    // One count falls again on leaving and the other does not, so a missed or doubled call shows
    // up.
    int inside = 0, visits = 0;
    void entered(BoxCollider&) override { ++inside, ++visits; }
    void left(BoxCollider&) override { --inside; }
  };
  // The wall covers x from -5 to 5. With the goal at x = 0.3 the way round its right end is the
  // shorter one, and it leads through the door's zone, which covers x from 4 to 8.
  put("wall", {0, 0, 0}, {10, 2, 1});
  auto& door = put("door", {6, 0, 0}, {4, 2, 2}, Collider::Kind::Zone).object().add<Door>();
  auto& guest = put("guest", {0, 0, -5}, {0.5f, 2, 0.5f}, Collider::Kind::Moving).object();
  auto& walker = guest.add<PathWalker>();
  scene.part<Ground>().grid().scan();
  auto arrival = walker.goTo({0.3f, 0, 5.2f});
  int frames = 0;
  for (; !arrival.isDone() && frames < 600; ++frames) {
    loop.frame();
    // It is the guest's centre that must stay out of the wall, in each frame of the walk.
    EXPECT_FALSE(std::abs(guest.position().x) < 5 && std::abs(guest.position().z) < 0.5f);
  }
  EXPECT_EQ(guest.position(), glm::vec3(0.3f, 0, 5.2f));
  EXPECT_LT(frames, 400);
  EXPECT_EQ(door.visits, 1);
  EXPECT_EQ(door.inside, 0);
  auto second = walker.goTo({0, 0, -5});
  guest.destroy();
  loop.run(1);
  EXPECT_TRUE(second.isDone());  // cancelled
}

TEST_F(WorldTest, WhoIsDestroyedTakesNoLastStep) {
  auto& guest = put("guest", {0, 0, 0}, {0.5f, 2, 0.5f}, Collider::Kind::Moving).object();
  auto& walker = guest.add<PathWalker>();
  scene.part<Ground>().grid().scan();
  auto arrival = walker.goTo({0, 0, 5});
  loop.run(0.5);
  const glm::vec3 before = guest.position();
  // The walk must be under way, or an unchanged position would prove nothing.
  ASSERT_GT(before.z, 0);
  // Empty at first, so the comparison also fails if the handler does not run.
  std::optional<glm::vec3> after;
  auto looking = loop.on(Phase::Paths, [&] { after = guest.position(); });  // after the walkers, before he is buried
  guest.destroy();
  loop.frame();
  EXPECT_EQ(after, before);
}

TEST_F(WorldTest, WhoMovesToAnotherSceneWalksAndIsMetThere) {
  auto& collider = put("guest", {0, 0, 0}, {1, 2, 1}, Collider::Kind::Moving);
  Object& guest = collider.object();
  auto& walker = guest.add<PathWalker>();
  scene.part<Ground>().grid().scan();
  Scene& street = stage.open("Street");
  street.part<Ground>().grid().scan();
  guest.moveTo(street);
  Ray down{{0, 9, 0}, {0, -1, 0}};
  EXPECT_FALSE(scene.part<Colliders>().cast(down));
  ASSERT_TRUE(street.part<Colliders>().cast(down));
  EXPECT_EQ(street.part<Colliders>().cast(down)->collider, &collider);
  // The old scene is closed before the walk, which shows that the walker no longer needs it.
  stage.close(scene);
  loop.frame();
  auto arrival = walker.goTo({3, 0, 0});
  loop.run(3);
  EXPECT_TRUE(arrival.isDone());
  EXPECT_EQ(guest.position(), glm::vec3(3, 0, 0));
  guest.destroy();
  loop.run(1);
  EXPECT_FALSE(street.part<Colliders>().cast({{3, 9, 0}, {0, -1, 0}}));
}

}  // namespace
