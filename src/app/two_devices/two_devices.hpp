#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace ladle {

struct TwoDevicesFigures {
  int rounds = 0, starts = 0, cuts = 0, reunions = 0, newDevices = 0, installations = 0;
  int purchases = 0;  // that the store has approved
  std::vector<std::string> faults;
};

/// Plays the real game at random on two devices of one account, or more. Each may be offline, stand open, lose its
/// power, be in another account for a while, lose the game and get it again, or be replaced by a new one as the others
/// go on, and their cloud may be slow or silent. The store may approve while accounts change, and also sells to who has
/// none yet. At any time the gems that a device has, and those that it has spent, must go together; and whenever all
/// have met, what was ever paid for must be there once, and the progress of the one that got further. What is wrong
/// goes to the faults, and at once to `faulty`, and ends it. Call it while there is only one thread.
TwoDevicesFigures playTwoDevices(
    const std::filesystem::path& folder, int rounds, std::uint64_t seed,
    std::function<void(const std::string&)> faulty = [](auto&) {}, int devices = 2);

}  // namespace ladle
