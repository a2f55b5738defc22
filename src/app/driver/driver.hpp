#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include <glm/vec2.hpp>

#include "app/driver/ear.hpp"
#include "app/driver/latest.hpp"
#include "engine/device/device.hpp"
#include "engine/forward.hpp"
#include "game/data/session_info.hpp"
#include "kernel/clock.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/json.hpp"

namespace ladle {

class DeviceZone;
class Host;
class LoggedErrors;
namespace universe {
class WorldManager;
}

/// Plays the game by commands, one a line, and answers each with one line of JSON: {"ok": true, ...}, or
/// {"ok": false, "error": "..."}. Time passes only when a command says so. The calendar is kept in the data folder, so
/// that the next start goes on where this one ended, however it ended. The commands lie in "*_commands.cpp".
class Driver {
 public:
  struct Settings {
    std::filesystem::path data{};
    std::vector<std::filesystem::path> content{};
    std::filesystem::path cloud{};
    /// See Host::Settings. With it, the device is called after its data folder.
    std::filesystem::path sharedCloud{};
    std::uint64_t seed = 1;
    std::optional<Utc> now{};
    glm::ivec2 screen{1080, 1920};
    BuildType build = BuildType::Development;
    std::string locale = "en";  // the device's
    /// A tutorial takes the touches that a test means for something else. The driver program switches them on.
    Tutorials tutorials = Tutorials::Off;
    /// So do the popups of rushes, and no test should depend on its weekday.
    Calendar calendar = Calendar::Off;
    std::string zone{};  // the device's, such as "Europe/Berlin"; universal time without one
    Platform platform = Platform::Android;
    /// The first command comes after the first frame, and the start's questions wait for their answers.
    bool watchesStart = false;
    /// Commands that are obeyed whenever the game is opened, before anything has begun.
    std::vector<std::string> atStart{};
    /// A WAV file that gets all that a player would hear.
    std::filesystem::path recording{};
    /// For those who watch the game, also while a command lets time pass. A session that ends is shown once more.
    std::function<void(Driver&)> everyFrame{};
  };

  explicit Driver(Settings settings);
  ~Driver();

  std::string answer(const std::string& line);
  /// A command has ended the game.
  bool isOver() const { return !host_; }

  // For commands. What they get is good until the game is closed.
  Host& host() const;
  /// For the next time that it is opened.
  Settings& settings() { return settings_; }
  /// Throws while the player is in none.
  universe::WorldManager& world() const;
  /// That of the world the player is in, which also has all that the universe and the project have.
  Container& container() const;

  /// Leaves as a player would, and answers when that was.
  Utc close();
  void open(Utc now);
  VirtualClock& clock();
  /// As a player can set his device's.
  void setClock(Utc now);
  /// Writes what a player would see to a PNG file, and answers who drew it.
  const Screen& draw(const std::string& file);

  struct Fired {
    std::string type, fields;
  };
  // Since the last call, also from before the game was closed: the latest of them.
  std::deque<Fired> takeSignals() { return fired_.take(); }
  std::deque<HeardSound> takeSounds() { return heard_.take(); }
  std::vector<std::string> takeErrors();

 private:
  void obey(const std::string& line, JsonNode& answer);
  void waitForTheWorld();
  void keepClock();

  Settings settings_;
  std::unique_ptr<DeviceZone> zone_;
  std::unique_ptr<LoggedErrors> errors_;
  Latest<HeardSound> heard_;
  std::unique_ptr<Recording> recording_;
  std::unique_ptr<Host> host_;
  bool isReloaded_ = false;  // since the world was last waited for
  Host* opening_ = nullptr;  // while it is being made
  Latest<Fired> fired_;
  Subscription observer_, reloads_, summerTime_, frames_;
  // Opened for the first picture; the screen ends with the game that it shows.
  std::unique_ptr<Window> window_;
  std::unique_ptr<Screen> screen_;
};

}  // namespace ladle
