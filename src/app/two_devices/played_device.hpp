#pragma once
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "app/power_cuts/victim.hpp"
#include "kernel/json.hpp"

namespace ladle {

/// A device whose game runs in a process of its own, and obeys the driver's commands and those of "commands.cpp". Its
/// time passes only while it obeys, but the power can be cut at any moment.
class PlayedDevice {
 public:
  /// Its data folder gives the device its name; both may be new.
  PlayedDevice(std::filesystem::path data, std::filesystem::path cloud)
      : data_(std::move(data)), cloud_(std::move(cloud)) {}

  const std::filesystem::path& data() const { return data_; }
  bool isOn() const { return game_.has_value(); }
  /// Obeys these before anything has begun.
  void start(const std::vector<std::string>& atStart, std::uint64_t seed);
  /// Its answer. Throws when the game has crashed, or hangs.
  JsonNode ask(const std::string& command);
  /// Cuts the power so many seconds after the command was given.
  void askAndCut(const std::string& command, double seconds);
  void cut() { game_.reset(); }

  /// The player has a new device in its place.
  void replaceBy(std::filesystem::path data);
  /// He deletes the game and installs it again. The device keeps its clock, and the store its books.
  void installAnew();

  /// All that its store has ever approved, and those of the devices before it.
  const std::set<std::string>& purchases();

 private:
  struct Line {
    std::atomic<int> asked = 0, answered = 0;
    char command[500] = "", answer[1 << 18] = "";
    char receipts[1 << 16] = "";  // in this life, one a line
  };
  static void live(Line& line, const std::filesystem::path& data, const std::filesystem::path& cloud,
                   const std::vector<std::string>& atStart, std::uint64_t seed);
  void give(const std::string& command);
  JsonNode hear();

  std::filesystem::path data_, cloud_;
  Shared<Line> line_;
  std::optional<Victim> game_;
  std::set<std::string> purchases_;
};

}  // namespace ladle
