/*
 * Lets the game torment itself for 300 steps, expects no fault, and then reads back the trail that
 * was written to a file.
 */
#include <fstream>

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using testing::AnyOf;
using testing::Contains;
using testing::StartsWith;

TEST(Wandering, FindsNoFault) {
  TemporaryFolder folder;
  RunningGame game({.cloud = packedFolder() / "cloud"});
  const std::string file = (folder.path() / "trail").string();
  EXPECT_EQ(toJson(game.Do("torment 300 8 " + file)["faults"]), "[]");
  game.Do("quit");  // in the middle of whatever it was

  std::vector<std::string> trail;
  std::ifstream lines(file);
  for (std::string line; std::getline(lines, line);) trail.push_back(line);
  EXPECT_EQ(trail.size(), 300u);
  // A run that hardly did anything would be free of faults too, so the trail must hold taps and at
  // least one interruption.
  EXPECT_THAT(trail, Contains(StartsWith("tap")));
  EXPECT_THAT(trail,
              Contains(AnyOf(StartsWith("away"), StartsWith("put-away"), StartsWith("sleep"), StartsWith("error"))));
}
