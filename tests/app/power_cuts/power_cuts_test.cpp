#include "app/power_cuts/power_cuts.hpp"

#include <gmock/gmock.h>

#include "app/power_cuts/journal.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

/// The program of the same name does this for as long as one likes.
TEST(PowerCuts, CostThePlayerNothingThatHeHad) {
  TemporaryFolder folder;
  const PowerCutFigures figures = cutPower(folder.path() / "data", 3, 1);
  EXPECT_THAT(figures.faults, testing::IsEmpty());
  EXPECT_EQ(figures.cuts, 3);
}

TEST(PowerCuts, FindWhatWasPaidForNothing) {
  auto journal = std::make_unique<Journal>();
  auto startWith = [&](const char* gems, const char* spots) {
    journal->hasCompared = false;
    journal->faults[0] = 0;
    journal->note({"player", "USWorld", gems, spots, {}});
    return std::string(journal->faults);
  };
  startWith("gems 100", "");
  journal->note({"player", "USWorld", "gems 60", "spot", {}});
  EXPECT_EQ(startWith("gems 60", "spot"), "");
  EXPECT_EQ(startWith("gems 100", ""), "") << "the cut came before the save";
  EXPECT_THAT(startWith("gems 60", ""), testing::HasSubstr("-[gems 100] +[gems 60]"));

  journal->note({"player", "JapanWorld", "gems 60", "", {{"USWorld", "spot, just before he left"}}});
  EXPECT_EQ(startWith("gems 60", "spot, just before he left"), "");
}
