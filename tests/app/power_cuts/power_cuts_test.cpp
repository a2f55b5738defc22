/*
 * Checks that a power cut takes nothing from the player that he already had. The first test leaves
 * the work to cutPower, the second loses unsynced files by hand and starts again from the rest,
 * and the third feeds the Journal with states to see which ones it objects to.
 */
#include "app/power_cuts/power_cuts.hpp"

#include <gmock/gmock.h>

#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "app/power_cuts/journal.hpp"
#include "app/power_cuts/synced_files.hpp"
#include "engine/assets/asset_folders.hpp"
#include "game/universe/world_manager.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

/// The program of the same name does this for as long as one likes.
TEST(PowerCuts, CostThePlayerNothingThatHeHad) {
  TemporaryFolder folder;
  const PowerCutFigures figures = cutPower(folder.path() / "data", 3, 1);
  EXPECT_THAT(figures.faults, testing::IsEmpty());
  EXPECT_EQ(figures.cuts, 3);
}

TEST(PowerCuts, LeaveTheRestaurantThatWasJustEntered) {
  // Nothing here ends what noteSyncs begins, so the static keeps this alive beyond the test.
  static SyncedFiles synced;
  TemporaryFolder folder;
  const auto data = folder.path() / "data", left = folder.path() / "left";
  noteSyncs(synced, data);
  Driver::Settings settings{.data = data, .content = {packedFolder() / "carried"}, .cloud = packedFolder() / "cloud"};
  {
    Driver game(settings);
    game.answer("console switch-world ItalyWorld");
    game.answer("run 3");
    // The copy is made while the game still runs, so it lacks whatever would be written on
    // leaving.
    std::filesystem::copy(data, left, std::filesystem::copy_options::recursive);
    EXPECT_GT(synced.loseTheRest(data, left), 0);
  }
  settings.data = left;
  // Without the network the world has to come from the files that are left.
  settings.atStart = {"network off"};
  Driver game(settings);
  ASSERT_TRUE(game.host().activeWorld());
  EXPECT_EQ(game.world().WorldIdentifier(), "ItalyWorld");
}

TEST(PowerCuts, FindWhatWasPaidForNothing) {
  auto journal = std::make_unique<Journal>();
  auto startWith = [&](const char* gems, const char* spots) {
    // Clearing this flag and the text of the faults makes the next note count as the first after a
    // start.
    journal->hasCompared = false;
    journal->faults[0] = 0;
    journal->note({"player", "USWorld", gems, spots, {}});
    return std::string(journal->faults);
  };
  startWith("gems 100", "");
  journal->note({"player", "USWorld", "gems 60", "spot", {}});
  // The state before the purchase and the one after it are both fine. Only 60 gems without the
  // spot are a fault, for they were paid for nothing.
  EXPECT_EQ(startWith("gems 60", "spot"), "");
  EXPECT_EQ(startWith("gems 100", ""), "") << "the cut came before the save";
  EXPECT_THAT(startWith("gems 60", ""), testing::HasSubstr("-[gems 100] +[gems 60]"));

  journal->note({"player", "JapanWorld", "gems 60", "", {{"USWorld", "spot, just before he left"}}});
  EXPECT_EQ(startWith("gems 60", "spot, just before he left"), "");
}
