/*
 * Measures path searches, scans and walking in a small restaurant. Its constructor puts colliders
 * into a CollisionWorld and then scans the PathGrid, which asks that world what is occupied. Paths
 * are searched in the grid directly or by PathFollowers, which move Guests towards a destination
 * and get a new one on arrival.
 */
#include <memory>
#include <random>
#include <vector>

#include <benchmark/benchmark.h>

#include "engine/paths/path_follower.hpp"
#include "engine/paths/path_grid.hpp"
#include "engine/physics/collision_world.hpp"

using namespace ladle;

namespace {

struct Guest final : Walker {
  glm::vec3 at{0};
  float facing = 0;
  glm::vec3 position() const override { return at; }
  float yaw() const override { return facing; }
  void setPlace(const glm::vec3& position, float yaw) override {
    at = position;
    facing = yaw;
  }
};

/// Walls with a door to the street, two rows of tables, the pass and the cooks' counters.
struct Restaurant {
  CollisionWorld things;
  // Holds the address of this Restaurant, so one must not be copied or moved after it is made.
  PathGrid grid{[this](const Bounds& part) { return things.isOccupied(part); }};

  Restaurant() {
    for (float side : {-20.f, 20.f}) put(side, 0, 0.2f, 15);
    put(0, 15, 20, 0.2f);
    // Sizes are halves: this wall reaches from x -20 to 3 and the next from 7 to 20, so the door
    // between them is 4 wide.
    put(-8.5f, -15, 11.5f, 0.2f);
    put(13.5f, -15, 6.5f, 0.2f);
    put(0, -12, 1.4f, 0.6f);
    for (float z : {-8.f, -3.f}) {
      for (float x = -15; x <= 15; x += 5) put(x, z, 0.9f, 0.9f);
    }
    put(0, 3, 8, 0.5f);
    for (float x = -12; x <= 12; x += 3) put(x, 9.5f, 0.9f, 0.5f);
    // Comes last, as the grid has to see everything that was put down.
    grid.scan();
  }
  void put(float x, float z, float halfX, float halfZ) {
    Collider thing;
    thing.centre = {x, 0.5f, z};
    thing.halfSize = {halfX, 0.5f, halfZ};
    things.add(thing);
  }
};

}  // namespace

static void pathFromStreetToKitchen(benchmark::State& state) {
  Restaurant restaurant;
  std::vector<glm::vec3> path;
  for (auto _ : state) benchmark::DoNotOptimize(restaurant.grid.findPath({-22, 0, -24}, {12, 0, 8}, path));
}
BENCHMARK(pathFromStreetToKitchen);

/// What a new table costs: a scan round it and the first search on the new ground.
static void tableAppears(benchmark::State& state) {
  Restaurant restaurant;
  std::vector<glm::vec3> path;
  for (auto _ : state) {
    restaurant.grid.scan(Bounds::around({0, 0.5f, -8}, {1, 0.5f, 1}));
    restaurant.grid.findPath({-22, 0, -24}, {12, 0, 8}, path);
  }
}
BENCHMARK(tableAppears);

/// A frame of so many people who wander about the restaurant, searches included.
static void peopleWalking(benchmark::State& state) {
  Restaurant restaurant;
  std::mt19937 random(1);
  // x runs from -18 to 17 and z from -30 to 13. Places with z below -15 lie on the street, so
  // people go in and out.
  auto somewhere = [&] { return glm::vec3(int(random() % 36) - 18, 0, int(random() % 44) - 30); };
  std::vector<std::unique_ptr<Guest>> guests;
  std::vector<std::unique_ptr<PathFollower>> followers;
  // Declared last, so the listeners go before the followers they call.
  Subscriptions arrivals;
  for (int i = 0; i < state.range(); ++i) {
    guests.push_back(std::make_unique<Guest>());
    guests.back()->at = somewhere();
    auto& follower = *followers.emplace_back(std::make_unique<PathFollower>(*guests.back()));
    follower.setGrid(&restaurant.grid);
    follower.setDestination(somewhere());
    arrivals += follower.reached.add([&] { follower.setDestination(somewhere()); });
  }
  for (auto _ : state) {
    for (auto& follower : followers) follower->advance(1.0 / 60);
  }
}
BENCHMARK(peopleWalking)->Arg(60);
