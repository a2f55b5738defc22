#pragma once
#include <cstdint>
#include <filesystem>
#include <string>

namespace ladle {

struct SaveCuts {
  std::filesystem::path data;  // an empty folder
  int cuts = 500;
  int worlds = 1;
  std::uint64_t seed = 1;
  /// The disk refuses one in so many calls while the game saves; 0 for none. Such a game does without a cloud.
  int refusals = 0;
};

struct SaveCutFigures {
  int cuts = 0;
  int duringSaves = 0;  // so many of them hit a save
  int fromBackups = 0;  // so many starts found a save only as its backup
  int oneSaveOld = 0;   // and so many did not have the save that was hit, but the one before
  long saves = 0, cloudSaves = 0;
};

/// Buys with gems and saves all the time, on the device and in a cloud, in processes whose power is cut at random
/// moments. Each next start must load whole states with nothing older than what was told to be saved, and one thing for
/// each gem that is gone. Throws std::runtime_error when one does not. Call it while there is only one thread.
SaveCutFigures cutPowerOfSaves(const SaveCuts& settings);

}  // namespace ladle
