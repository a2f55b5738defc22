#include "app/torture/torture.hpp"

#include <gtest/gtest.h>

#include "support/temporary_folder.hpp"

using namespace ladle;

/// The program of the same name does this a thousand times.
TEST(Torture, KillsCostAtMostTheSaveThatTheyHit) {
  TemporaryFolder folder;
  TortureFigures figures = torture({.data = folder.path(), .kills = 15, .worlds = 2, .seed = 7});
  EXPECT_EQ(figures.kills, 15);
  EXPECT_GE(figures.duringSaves, 5);
  std::cout << figures.duringSaves << " of " << figures.kills << " kills hit a save; " << figures.fromBackups
            << " starts took the backup\n";
}
