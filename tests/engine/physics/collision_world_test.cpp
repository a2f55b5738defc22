/*
 * Checks what rays hit, whether space is taken, and which moving bodies enter or leave zones. The
 * builders make still colliders, which tests turn into bodies, zones or disabled things by setting
 * fields before add(). Rays and space are answered from the present state, whereas sweep() tells
 * what has changed since the sweep before.
 */
#include "engine/physics/collision_world.hpp"

#include <cmath>

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <gtest/gtest.h>

using namespace ladle;

namespace {

// The right factor acts first: a direction is pitched about x, then turned about y. A positive
// pitch turns +z downwards.
glm::quat turned(float yaw, float pitch = 0) {
  return glm::angleAxis(glm::radians(yaw), glm::vec3(0, 1, 0)) *
         glm::angleAxis(glm::radians(pitch), glm::vec3(1, 0, 0));
}

Collider box(glm::vec3 centre, glm::vec3 halfSize, float yaw = 0) {
  Collider collider;
  collider.centre = centre;
  collider.halfSize = halfSize;
  collider.rotation = turned(yaw);
  return collider;
}

Collider sphere(glm::vec3 centre, float radius) {
  auto collider = box(centre, glm::vec3(radius));
  collider.shape = Collider::Shape::Sphere;
  return collider;
}

/// "+Mouse:Outside" for entering, "-" for leaving.
std::string told(const std::vector<Crossing>& crossings) {
  std::string text;
  for (auto& crossing : crossings) {
    text += (crossing.way == Crossing::Way::Enter ? "+" : "-") + crossing.bodyTag + ":" + crossing.zoneTag + " ";
  }
  return text;
}

}  // namespace

TEST(CollisionWorld, ACameraThatLooksDownHitsWhatIsDrawnThere) {
  CollisionWorld world;
  auto bench = box({0, 0.5f, 0}, {3, 0.5f, 0.25f}, 45);  // its long side runs from the far left to the near right
  // Any address would do; it only has to come back with the hit.
  bench.owner = &world;
  auto benchId = world.add(bench);
  auto ball = sphere({0, 3, 0}, 0.5f);
  ball.layer = 4;
  auto ballId = world.add(ball);

  auto look = turned(45, 30);
  // Aims at a point on the floor from far outside, as an orthographic camera does for every pixel.
  auto aim = [&](float x, float y, float z) {
    return Ray{glm::vec3(x, y, z) - look * glm::vec3(0, 0, 50), look * glm::vec3(0, 0, 1)};
  };
  // Mask 1 takes in the default layer but not the ball's layer 4. The ray to (1.9, 1, 1.9) needs
  // it, because it crosses the middle at a height of 1 + 2.69 * 0.577 = 2.55, inside the ball that
  // spans 2.5 to 3.5. A ray that starts within the bench does not hit it and meets the ball 2
  // further up.
  struct {
    const char* what;
    Ray ray;
    LayerMask layers;
    ColliderId hit;
    float distance;
  } const cases[] = {
      {"the ball over the bench", aim(0, 3, 0), everyLayer, ballId, 49.5f},
      {"the ball's layer left out", aim(0, 3, 0), 1, ColliderId::None, 0},
      {"the bench's middle", aim(0, 1, 0), everyLayer, benchId, 50},
      {"the bench's near end", aim(1.9f, 1, -1.9f), everyLayer, benchId, 50},
      {"where that end would be if it were turned the other way", aim(1.9f, 1, 1.9f), 1, ColliderId::None, 0},
      {"from inside the bench", {{0, 0.5f, 0}, {0, 1, 0}}, everyLayer, ballId, 2},
      {"away from it", {{0, 0.5f, -9}, {0, 0, -1}}, everyLayer, ColliderId::None, 0},
      {"along two of its edges", {{0, 9, 0}, {0, -1, 0}}, 1, benchId, 8},
      {"just over it", {{0, 1.001f, -9}, {0, 0, 1}}, everyLayer, ColliderId::None, 0},
  };
  for (auto& [what, ray, layers, hit, distance] : cases) {
    SCOPED_TRACE(what);
    auto found = world.cast(ray, layers);
    ASSERT_EQ(found ? found->collider : ColliderId::None, hit);
    if (!found) continue;
    EXPECT_NEAR(found->distance, distance, 1e-3);
    EXPECT_EQ(found->owner, hit == benchId ? &world : nullptr);
  }
}

TEST(CollisionWorld, AllHitsComeNearestFirstThenInTheOrderOfAdding) {
  CollisionWorld world;
  // Far is added before near, so sorting by distance shows. Near and its twin are equally far, and
  // only the order of adding decides.
  auto far = world.add(box({0, 0, 9}, {1, 1, 1})), gone = world.add(box({0, 0, 4}, {1, 1, 1}));
  auto near = world.add(box({0, 0, 5}, {1, 1, 1})), twin = world.add(box({0, 0, 5}, {1, 1, 1}));
  auto off = world.add(box({0, 0, 2}, {1, 1, 1}));
  auto zone = box({0, 0, 3}, {1, 1, 1});
  zone.kind = Collider::Kind::Zone;
  world.add(zone);
  world.remove(gone);
  world.setEnabled(off, false);
  std::vector<ColliderId> hits;
  for (auto& hit : world.castAll({})) hits.push_back(hit.collider);
  EXPECT_EQ(hits, (std::vector{near, twin, far}));
  EXPECT_EQ(world.find(gone), nullptr);
  // A removed id gives empty bounds, while a disabled collider keeps its own: 2 - 1 = 1 in z.
  EXPECT_EQ(world.bounds(gone).size(), glm::vec3(0));
  EXPECT_EQ(world.bounds(off).low, glm::vec3(-1, -1, 1));
}

TEST(CollisionWorld, SpaceIsTakenByStillThingsOnly) {
  const Collider board = box({0, 0, 0}, {2, 1, 0.1f}, 45);
  auto walker = board, zone = board, off = board;
  walker.kind = Collider::Kind::Moving;
  zone.kind = Collider::Kind::Zone;
  off.enabled = false;
  // The probe is a box 0.2 wide. The turned board fills an upright box up to (2 + 0.1) * 0.707 =
  // 1.48, so (1, 0, 1) is inside that but far from the board. At the ball the probe's nearest
  // corner decides: (0.8, 0.8) is 1.13 from the centre and free, (0.6, 0.6) is 0.85 and taken.
  struct {
    const char* what;
    Collider collider;
    glm::vec3 at;
    bool taken;
  } const cases[] = {
      {"in a turned board", board, {1, 0, -1}, true},
      {"beside it, inside the upright box round it", board, {1, 0, 1}, false},
      {"on top of it", board, {1, 1.1f, -1}, false},
      {"touching a box", box({0, 0, 0}, {1, 1, 1}), {1.1f, 0, 0}, false},
      {"reaching into a box", box({0, 0, 0}, {1, 1, 1}), {1.05f, 0, 0}, true},
      {"past a ball's round side", sphere({0, 0, 0}, 1), {0.9f, 0, 0.9f}, false},
      {"in a ball", sphere({0, 0, 0}, 1), {0.7f, 0, 0.7f}, true},
      {"in somebody who walks", walker, {0, 0, 0}, false},
      {"in a zone", zone, {0, 0, 0}, false},
      {"in a thing that is off", off, {0, 0, 0}, false},
  };
  for (auto& [what, collider, at, taken] : cases) {
    SCOPED_TRACE(what);
    CollisionWorld world;
    world.add(collider);
    EXPECT_EQ(world.isOccupied(Bounds::around(at, glm::vec3(0.1f))), taken);
    // Mask 2 leaves out the default layer, so here even solid things do not count.
    EXPECT_FALSE(world.isOccupied(Bounds::around(at, glm::vec3(0.1f)), 2));
  }
}

TEST(CollisionWorld, ZonesTellWhoEntersAndLeaves) {
  CollisionWorld world;
  auto zone = box({0, 0, 0}, {2, 2, 2});
  zone.kind = Collider::Kind::Zone;
  zone.tag = "Outside";
  auto outside = world.add(zone);
  // The first zone keeps its place and tag in the world while this collider is reused for the
  // second.
  zone.centre.x = 3;  // both reach from 1 to 2
  zone.tag = "Door";
  auto door = world.add(zone);
  auto body = sphere({-9, 0, 0}, 0.5f);
  body.kind = Collider::Kind::Moving;
  body.tag = "Mouse";
  auto mouse = world.add(body);
  world.add(box({0, 0, 0}, {1, 1, 1}));  // furniture enters nothing

  auto walkTo = [&](float x) {
    world.place(mouse, {x, 0, 0}, turned(0));
    return told(world.sweep());
  };
  EXPECT_EQ(told(world.sweep()), "");
  EXPECT_EQ(walkTo(0), "+Mouse:Outside ");
  EXPECT_EQ(walkTo(0.2f), "");
  // With its radius of 0.5 the body spans 1 to 2 and is in both zones. At 4 it spans 3.5 to 4.5
  // and is in Door alone.
  EXPECT_EQ(walkTo(1.5f), "+Mouse:Door ");
  EXPECT_EQ(walkTo(4), "-Mouse:Outside ");
  EXPECT_EQ(walkTo(1.5f), "+Mouse:Outside ");

  world.setEnabled(outside, false);
  EXPECT_EQ(told(world.sweep()), "-Mouse:Outside ");
  world.setEnabled(outside, true);
  world.setEnabled(mouse, false);
  // Outside is on again, but the body is off, so it enters nothing and only leaves Door.
  EXPECT_EQ(told(world.sweep()), "-Mouse:Door ");
  world.setEnabled(mouse, true);
  EXPECT_EQ(told(world.sweep()), "+Mouse:Outside +Mouse:Door ");
  world.remove(door);
  world.remove(mouse);
  // Leaving is told even after body and zone are removed, with their tags, and just once.
  EXPECT_EQ(told(world.sweep()), "-Mouse:Outside -Mouse:Door ");
  EXPECT_EQ(told(world.sweep()), "");
}
