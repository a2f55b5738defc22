#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle {

/// What the game may be in the midst of; the last one is their number.
enum class Midst { Purchase, Reward, Journey, Account, Save, Count };
ENUM(Midst, Purchase, Reward, Journey, Account, Save)

struct PowerCutFigures {
  int cuts = 0;
  int inPurchases = 0;  // a payment was under way, or its goods were
  int inRewards = 0;    // the player had just got or given something
  int inJourneys = 0;   // a world was being loaded
  int inAccounts = 0;   // a change of accounts was under way
  int inSaves = 0;      // something was being written
  long steps = 0;       // that the player took
  int purchases = 0;    // that the store has approved
  int strangers = 0;    // starts as somebody who had not played lately
  int offline = 0;      // starts without a network
  long lostFiles = 0;   // that the disk did not have yet, or not all of them
  double mostLost = 0;  // seconds of play
  std::vector<std::string> faults;
};

/// Plays the real game at random, in processes whose power is cut at random moments, rather in the midst of something:
/// of this, or else of one after the other. What the game has not forced to the disk is lost with each cut. Every other
/// start has no network, and must lead into a restaurant all the same.
/// Each next start must have exactly what the player had at one moment shortly before, with all that was paid for. What
/// is wrong goes to the faults, and at once to `faulty`, with whatever the game has logged as an error. Call it while
/// there is only one thread.
PowerCutFigures cutPower(
    const std::filesystem::path& data, int cuts, std::uint64_t seed, std::optional<Midst> midst = {},
    std::function<void(const std::string&)> faulty = [](auto&) {});

}  // namespace ladle
