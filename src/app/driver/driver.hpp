#pragma once
#include <deque>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/interface.hpp"
#include "kernel/clock.hpp"
#include "kernel/event.hpp"
#include "kernel/json.hpp"

namespace ladle {

class Host;
class Screen;
class Window;
namespace universe {
class WorldManager;
}

/// Plays the game by commands, one a line, and answers each with one line of JSON: {"ok": true, ...}, or
/// {"ok": false, "error": "..."}. Time passes only when a command says so. The calendar is kept in the data folder, so
/// that the next start goes on where this one ended, however it ended.
class Driver {
 public:
  struct Settings {
    std::filesystem::path data;
    std::vector<std::filesystem::path> content;
    std::filesystem::path cloud{};
    std::uint64_t seed = 1;
    std::optional<Utc> now;
    glm::ivec2 screen{1080, 1920};
  };

  explicit Driver(Settings settings);
  ~Driver();

  std::string answer(const std::string& line);
  /// A command has ended the game.
  bool isOver() const { return isOver_; }

 private:
  using Words = std::deque<std::string>;
  struct Command {
    const char *name, *parameters;
    void (Driver::*run)(Words& words, JsonNode& answer);
  };
  static const Command commands[];

  void run(Words& words, JsonNode& answer);
  void playEconomy(Words& words, JsonNode& answer);
  void see(Words& words, JsonNode& answer);
  void tap(Words& words, JsonNode& answer);
  void hold(Words& words, JsonNode& answer);
  void drag(Words& words, JsonNode& answer);
  void pinch(Words& words, JsonNode& answer);
  void signals(Words& words, JsonNode& answer);
  void fire(Words& words, JsonNode& answer);
  void state(Words& words, JsonNode& answer);
  void console(Words& words, JsonNode& answer);
  void picture(Words& words, JsonNode& answer);
  void show(Words& words, JsonNode& answer);
  void error(Words& words, JsonNode& answer);
  void assets(Words& words, JsonNode& answer);
  /// How good the way to a service is.
  template <class Service>
  void setLine(Words& words, JsonNode& answer);
  void closeScene(Words& words, JsonNode& answer);
  void away(Words& words, JsonNode& answer);
  void crash(Words& words, JsonNode& answer);
  void quit(Words& words, JsonNode& answer);
  void help(Words& words, JsonNode& answer);

  void open(Utc now);
  /// Answers when the game ended.
  Utc close();
  void keepClock();
  universe::WorldManager& world() const;
  void draw(const std::string& file);
  void press(glm::vec2 at, double seconds);
  /// A key as see() tells them, or the next two words as a point of the screen.
  glm::vec2 place(Words& words);
  std::vector<Interface::Touchable> touchables() const;

  Settings settings_;
  std::unique_ptr<Host> host_;
  struct Fired {
    std::string type, fields;
  };
  std::vector<Fired> fired_;
  Subscription observer_;
  bool isOver_ = false;
  // Opened for the first picture; the screen ends with the game that it shows.
  std::unique_ptr<Window> window_;
  std::unique_ptr<Screen> screen_;
};

}  // namespace ladle
