#pragma once
#include <atomic>

namespace ladle {

struct SaveCuts;

/// What a game tells while it lives, in memory that outlives it. Saves are numbered.
struct Diary {
  std::atomic<long> begun = 0, done = 0;            // on the device
  std::atomic<long> cloudBegun = 0, cloudDone = 0;  // in the cloud
  std::atomic<bool> isSaving = false;               // it has loaded, all was there, and it has begun to save
  std::atomic<long> loaded = 0;                     // the save that it has loaded
  std::atomic<bool> usedBackup = false;
  char fault[500] = "";
};

/// Loads, and then saves until it is killed. Returns only when something is wrong.
void saveForEver(const SaveCuts& cuts, Diary& diary);

}  // namespace ladle
