/*
 * Checks which nodes of a grid are ground and what ways are found across it. Floor holds the
 * things and a 12 by 9 grid that asks about them when scanned. Ways are measured by walk(), which
 * also notices collisions, and in random rooms compared with stepping(), a plain search over the
 * same nodes that sets the upper limit.
 */
#include "engine/paths/path_grid.hpp"

#include <cmath>
#include <random>
#include <stdexcept>

#include <glm/geometric.hpp>
#include <gtest/gtest.h>

using namespace ladle;

namespace {

struct Floor {
  std::vector<Bounds> things;
  PathGrid grid{[this](const Bounds& part) {
                  for (auto& thing : things) {
                    if (thing.overlaps(part)) return true;
                  }
                  return false;
                },
                12, 9};

  void put(float x, float z, float halfX, float halfZ, float height = 1) {
    things.push_back({{x - halfX, 0, z - halfZ}, {x + halfX, height, z + halfZ}});
  }
  std::string map() const {
    auto text = grid.text();
    // Cuts off the first line but keeps its newline, which matches the one that opens the raw
    // strings below.
    return text.substr(text.find('\n'));
  }
};

/// Walks it in small steps: the length, or -1 when a person's middle would come too close to something.
float walk(const Floor& floor, glm::vec3 at, const std::vector<glm::vec3>& path) {
  float length = 0;
  for (auto& point : path) {
    auto leg = point - at;
    for (float t = 0; t <= 1; t += 0.01f) {
      for (auto& thing : floor.things) {
        if (thing.overlaps(Bounds::around(at + leg * t, glm::vec3(0.2f)))) return -1;
      }
    }
    length += glm::length(leg);
    at = point;
  }
  return length;
}

/// The length of the way that a person who only steps from node to node would need.
float stepping(const PathGrid& grid, int width, int depth, int from, int to) {
  auto at = [&](int node) {
    // Nodes are counted row by row: with 12 by 9, node 14 is column 2 of row 1 and lies at x = 2 -
    // 5.5 = -3.5, z = 1 - 4 = -3 from the centre.
    return grid.centre() + glm::vec3(node % width - (width - 1) / 2.f, 0, node / width - (depth - 1) / 2.f);
  };
  std::vector<float> lengths(width * depth, INFINITY);
  std::vector<int> open{from};
  lengths[from] = 0;
  // The list grows while it is read, hence the index. A node is added again when a shorter way to
  // it turns up, so lengths are final only once the list runs out.
  for (std::size_t next = 0; next < open.size(); ++next) {
    int node = open[next];
    for (int x = -1; x <= 1; ++x) {
      for (int z = -1; z <= 1; ++z) {
        auto step = [&](int x, int z) { return at(node) + glm::vec3(x, 0, z); };
        // A diagonal step needs both nodes beside it free, so that nobody cuts a corner. Places
        // off the grid must be no ground, or the index below would run on into the next row.
        if (!grid.isGround(step(x, z)) || !grid.isGround(step(x, 0)) || !grid.isGround(step(0, z))) continue;
        float length = lengths[node] + std::hypot(x, z);
        int there = node + z * width + x;
        // The margin keeps rounding from adding nodes over and over. The step to the node itself
        // ends here too, as it gains nothing.
        if (length >= lengths[there] - 1e-4f) continue;
        lengths[there] = length;
        open.push_back(there);
      }
    }
  }
  return lengths[to];
}

}  // namespace

TEST(PathGrid, KeepsOneNodeFreeRoundEverything) {
  Floor floor;
  EXPECT_FALSE(floor.grid.isGround({0, 0, 0}));
  floor.put(-3.5f, 2, 0.9f, 0.9f);  // a table on a node
  floor.put(3, -2.5f, 0.1f, 0.1f);  // a lamp post between four
  floor.put(0, 0, 1, 1, 0.05f);     // a carpet
  floor.put(5.5f, 4, 0.2f, 0.2f);   // a plant in the corner
  int scans = 0;
  auto listening = floor.grid.scanned.add([&] { ++scans; });
  floor.grid.scan();
  // The highest z is on top. The table from -4.4 to -2.6 takes the nodes at -4.5, -3.5 and -2.5,
  // while the carpet, only 0.05 high, takes none.
  EXPECT_EQ(floor.map(), R"(
..........##
.###......##
.###........
.###........
............
............
........##..
........##..
............
)");
  // Only what lies inside the bounds is looked at again.
  floor.things.erase(floor.things.begin(), floor.things.begin() + 2);
  // The lamp post is gone as well, but it stood outside these bounds, so its four nodes stay
  // blocked.
  floor.grid.scan(Bounds::around({-3.5f, 1, 2}, {0.9f, 1, 0.9f}));
  EXPECT_EQ(floor.map(), R"(
..........##
..........##
............
............
............
............
........##..
........##..
............
)");
  // A scan that touches no node tells nobody.
  floor.grid.scan(Bounds::around({99, 0, 99}, glm::vec3(1)));
  EXPECT_EQ(scans, 2);
}

TEST(PathGrid, IsMovedToAnotherPlace) {
  Floor floor;
  floor.put(0, 0, 2, 1);
  floor.grid.setCentre({0.1f, 0, 0});
  floor.grid.scan();
  floor.grid.setCentre({200, 3, 0});
  // No scan follows the move, so the pattern travels with the centre: the box still blocks the
  // middle, now at 200.
  EXPECT_FALSE(floor.grid.isGround({200, 3, 0}));
  EXPECT_TRUE(floor.grid.isGround({204.5f, 3, 0}));
  EXPECT_EQ(floor.grid.nearestGround({200, 3, 9}).y, 3);
}

TEST(PathGrid, FindsShortWaysThatEndWhereAsked) {
  Floor floor;
  floor.put(0, 2, 0.1f, 3);          // a wall with a way round its near end
  floor.put(4, 2, 0.9f, 0.9f);       // a table
  floor.put(-5.5f, -2, 0.4f, 2.4f);  // a counter, with a nook behind that nobody can reach
  floor.grid.scan();
  struct {
    const char* what;
    glm::vec3 from, to, end;
    float shortest;  // as the crow flies round the corners of what is no ground
  } const cases[] = {
      {"straight", {-4, 0, 3}, {-2, 0, -3}, {-2, 0, -3}, 6.32f},
      {"round the wall", {-2, 0, 3}, {2, 0, 0}, {2, 0, 0}, 12.1f},
      {"to a chair at the table", {5.5f, 0, 4}, {4, 0, 3.2f}, {4, 0, 3.2f}, 1.7f},
      {"into the table", {5.5f, 0, 4}, {4, 0, 2.2f}, {4, 0, 3.5f}, 1.58f},
      {"nowhere", {3, 0, -3}, {3, 0, -3}, {3, 0, -3}, 0},
      {"off the map", {-2, 0, -2}, {-2, 0, -20}, {-2, 0, -4.5f}, 2.5f},
  };
  std::vector<glm::vec3> path;
  for (auto& [what, from, to, end, shortest] : cases) {
    SCOPED_TRACE(what);
    ASSERT_TRUE(floor.grid.findPath(from, to, path));
    // The chair is on no ground but reached exactly. A point inside the table gives way to the
    // edge of the ground at z = 3.5, one off the map to the grid's edge at -4.5.
    EXPECT_LT(glm::distance(path.back(), end), to == end ? 1e-9 : 0.1) << path.back().x << ' ' << path.back().z;
    EXPECT_NEAR(walk(floor, from, path), shortest, 0.5);
  }
}

TEST(PathGrid, NeverNeedsMoreThanSteppingFromNodeToNode) {
  std::mt19937 random(7);
  auto upTo = [&](int count) { return int(random() % count); };
  std::vector<glm::vec3> path;
  int ways = 0;
  for (int room = 0; room < 40; ++room) {
    Floor floor;
    for (int i = 0; i < 1 + room % 8; ++i) {
      floor.put(upTo(120) / 10.f - 6, upTo(90) / 10.f - 4.5f, 0.1f + upTo(3) * 0.8f, 0.1f + upTo(3) * 0.8f);
    }
    floor.grid.scan();
    for (int i = 0; i < 30; ++i) {
      int from = upTo(12 * 9), to = upTo(12 * 9);
      auto at = [](int node) { return glm::vec3(node % 12 - 5.5f, 0, node / 12 - 4); };
      // Pairs with a blocked end or no way between them are skipped; the count at the end makes
      // sure that enough of the 40 * 30 remain.
      if (!floor.grid.isGround(at(from)) || !floor.grid.isGround(at(to))) continue;
      float most = stepping(floor.grid, 12, 9, from, to);
      if (most == INFINITY) continue;
      ++ways;
      ASSERT_TRUE(floor.grid.findPath(at(from), at(to), path));
      float length = walk(floor, at(from), path);
      ASSERT_GE(length, 0) << floor.grid.text() << from << " to " << to;
      ASSERT_LE(length, most + 0.3) << floor.grid.text() << from << " to " << to;
    }
  }
  EXPECT_GT(ways, 300);
}
