#pragma once
#include <memory>
#include <string>
#include <vector>

#include "app/driver/driver.hpp"
#include "foundation/numbers/big_num.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/json.hpp"
#include "support/printed_amounts.hpp"
#include "support/temporary_folder.hpp"

namespace ladle {

/// The whole game with a new player, played by the driver's commands:
///
///   RunningGame game;
///   game.Do("tap Menu");
///   game.Do("run 1");
///   EXPECT_TRUE(game.Sees("Close"));
///
/// It has no tutorials, and all that they open is open, unless its settings say `.tutorials = Tutorials::On`.
/// When it ends, it lets a second pass, and fails the test for every fault that the test has not taken.
class RunningGame {
 public:
  /// Content that the settings name lies over the game's own, which is read from assets/ unless they name a cloud.
  explicit RunningGame(Driver::Settings settings = {});
  ~RunningGame();

  /// The answer; one that is not "ok" fails the test.
  JsonNode Do(const std::string& command);
  /// Why the command was refused; one that was not fails the test.
  std::string Refused(const std::string& command);
  /// Taps, and lets a second pass for what follows.
  void Tap(const std::string& key);
  /// Leaves, and comes back to what was saved. What Get() has answered is gone then.
  void Restart(double secondsAway = 0);

  /// Whether a player could touch something with this key, or whose key ends so.
  bool Sees(const std::string& key);
  /// Whether such an object is switched on and not faded out, be it to touch or not, covered or not.
  bool Shows(const std::string& key);
  /// All that can be read on it.
  std::string Text(const std::string& key);
  /// Of the world or the universe, whichever keeps it: "SC", "HC".
  zeph::BigNum Balance(const std::string& currency);
  /// The fields of each signal of this type since signals were last asked for.
  std::vector<JsonNode> Signals(const std::string& type);
  /// For a test that expects some. They no longer count at the end, unless they are logged again.
  std::vector<std::string> TakeFaults();

  /// From the container of the world that the player is in, or one above it.
  template <class T>
  T& Get() {
    return driver_->container().get<T>();
  }
  Driver& driver() { return *driver_; }

 private:
  TemporaryFolder data_;
  std::unique_ptr<Driver> driver_;
  std::vector<std::string> taken_;
};

}  // namespace ladle
