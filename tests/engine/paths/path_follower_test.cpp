/*
 * Sends a simple walker across a 20 by 20 grid and checks where it goes, how long it takes and
 * what is reported. The things feed the grid's test for obstacles, the follower searches the grid
 * and moves the guest, and its two signals write into one string. A thing added later counts only
 * after another scan.
 */
#include "engine/paths/path_follower.hpp"

#include <glm/geometric.hpp>
#include <gtest/gtest.h>

#include "engine/paths/path_grid.hpp"

using namespace ladle;

namespace {

struct Guest final : Walker {
  glm::vec3 at{-8, 0, -5};
  float facing = 0;
  glm::vec3 position() const override { return at; }
  float yaw() const override { return facing; }
  void setPlace(const glm::vec3& position, float yaw) override {
    at = position;
    facing = yaw;
  }
};

struct PathFollowerTest : testing::Test {
  std::vector<Bounds> things;
  PathGrid grid{[this](const Bounds& part) {
                  for (auto& thing : things) {
                    if (thing.overlaps(part)) return true;
                  }
                  return false;
                },
                20, 20};
  Guest guest;
  PathFollower follower{guest};
  std::string told;
  // Declared last and so destroyed first: the listeners write to told and are gone before it.
  Subscriptions listening;

  PathFollowerTest() {
    grid.scan();
    follower.setGrid(&grid);
    listening += follower.reached.add([this] { told += "reached "; });
    listening += follower.cameClose.add([this] { told += "close "; });
  }

  /// Steps until something is told, or for the given time. Nobody may leap or step into a thing.
  float walk(float seconds = 60) {
    constexpr float frame = 1.f / 60;
    float time = 0;
    // Earlier reports are dropped, so told holds just what came in the last frame walked.
    for (told.clear(); told.empty() && time < seconds; time += frame) {
      auto before = guest.at;
      follower.advance(frame);
      before.y = guest.at.y;  // people step down to the floor at once
      EXPECT_LE(glm::distance(before, guest.at), follower.speed() * frame + 1e-3f);
      for (auto& thing : things) EXPECT_FALSE(thing.overlaps(Bounds::around(guest.at, glm::vec3(0.2f))));
    }
    return time;
  }
};

}  // namespace

TEST_F(PathFollowerTest, LandsExactlyOnItsDestinationAndLooksWhereItGoes) {
  follower.setDestination({8.3f, 0, -5.1f});
  // A destination alone gives no distance yet; that takes a search, which search() makes at once.
  EXPECT_EQ(follower.remaining(), std::numeric_limits<float>::infinity());
  follower.search();
  EXPECT_NEAR(follower.remaining(), 16.3f, 0.1);
  // Two seconds at a speed of 3 take 6 off the 16.3 from -8 to 8.3. The other 10.3 then need 10.3
  // / 3 = 3.43 seconds.
  walk(2);
  EXPECT_NEAR(follower.remaining(), 10.3f, 0.1);
  EXPECT_NEAR(guest.facing, 90, 5);
  EXPECT_NEAR(walk(), 3.43f, 0.1);
  EXPECT_EQ(told, "reached ");
  EXPECT_EQ(guest.at, glm::vec3(8.3f, 0, -5.1f));
  EXPECT_EQ(follower.remaining(), 0);

  // Nobody was sent elsewhere, so the report comes again; someone disabled hears nothing.
  EXPECT_NEAR(walk(), 0.5, 0.1);
  EXPECT_EQ(told, "reached ");
  follower.setEnabled(false);
  walk(2);
  EXPECT_EQ(told, "");
  follower.setEnabled(true);
  EXPECT_NEAR(walk(), 0, 0.1);
  EXPECT_EQ(told, "reached ");
}

TEST_F(PathFollowerTest, SitsStillBesideTheGround) {
  things.push_back({{1.05f, 0, -0.95f}, {2.95f, 1, 0.95f}});
  grid.scan();
  // The table begins at 1.05, too near for this to be ground, yet the spot itself is free. The
  // guest must get there exactly and then keep both its place and the heading it is given.
  glm::vec3 chair(0.4f, 0, 0);
  ASSERT_FALSE(grid.isGround(chair));
  follower.setDestination(chair);
  walk();
  ASSERT_EQ(guest.at, chair);
  guest.facing = 90;
  for (int i = 0; i < 100; ++i) {
    follower.advance(1.f / 60);
    ASSERT_EQ(guest.at, chair);
    ASSERT_EQ(guest.facing, 90);
  }
}

TEST_F(PathFollowerTest, TellsOnceThatItIsCloseWhenThatIsEnough) {
  follower.setNeedsToReachDestination(false);
  follower.setDestination({-2, 0, -5});
  walk();
  EXPECT_EQ(told, "close ");
  // Close is told at a distance of 1, but the guest walks on to the exact point. Clearing the flag
  // lets it be told again.
  EXPECT_NEAR(follower.remaining(), 1, 0.06);
  walk(2);
  EXPECT_EQ(told, "");
  EXPECT_EQ(guest.at, glm::vec3(-2, 0, -5));
  follower.clearCloseToDestination();
  walk(2);
  EXPECT_EQ(told, "close ");
  follower.setNeedsToReachDestination(true);
  walk(2);
  EXPECT_EQ(told, "reached ");
}

TEST_F(PathFollowerTest, FindsANewWayWhenTheWorldChanges) {
  follower.setDestination({8, 0, -5});
  walk(1);
  things.push_back({{-1, 0, -9.5f}, {1, 1, 5}});  // a wall goes up across the way
  // The wall blocks the straight way at z = -5 and ends at z = 5, which leaves a way round.
  grid.scan(things[0]);
  walk(2);
  follower.setCanMove(false);
  auto stood = guest.at;
  walk(1);
  EXPECT_EQ(guest.at, stood);
  follower.setCanMove(true);
  guest.at = {-8, 0.5f, 2};  // somebody carries the guest away
  walk(1);
  EXPECT_EQ(guest.at.y, 0);
  follower.teleport({-8, 0, 9});
  follower.setDestination({8, 0, 5});
  walk();
  EXPECT_EQ(told, "reached ");
  EXPECT_EQ(guest.at, glm::vec3(8, 0, 5));
}
