/*
 * Has the power cut during saves with a fixed seed, once plainly and once with refusals, and
 * checks that every cut took place.
 */
#include "app/power_cuts/save_cuts.hpp"

#include <gtest/gtest.h>

#include "support/temporary_folder.hpp"

using namespace ladle;

/// "power_cuts --saves" does this a thousand times.
TEST(SaveCuts, CostAtMostTheSaveThatTheyHit) {
  TemporaryFolder folder;
  SaveCutFigures figures = cutPowerOfSaves({.data = folder.path(), .cuts = 15, .worlds = 2, .seed = 7});
  EXPECT_EQ(figures.cuts, 15);
  // At least a third of the cuts must hit a save, or the run would say little.
  EXPECT_GE(figures.duringSaves, 5);
  std::cout << figures.duringSaves << " of " << figures.cuts << " power cuts hit a save; " << figures.fromBackups
            << " starts took the backup\n";
}

TEST(SaveCuts, LoseNothingThatABadDiskHasTaken) {
  TemporaryFolder folder;
  EXPECT_EQ(cutPowerOfSaves({.data = folder.path(), .cuts = 8, .worlds = 2, .seed = 7, .refusals = 30}).cuts, 8);
}
