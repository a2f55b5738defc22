// What goes on inside the game: signals, saves, the console, failures.
#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "foundation/errors/errors.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

void signals(Driver& driver, Words& words, JsonNode& answer) {
  std::string type = words.isEmpty() ? "" : words.next("TYPE");
  JsonNode signals = JsonNode::list();
  for (auto& one : driver.takeSignals()) {
    // A type fits by its full name or by its last part. "Served" finds "Kitchen.Served", but the
    // dot keeps "Kitchen.DishServed" out. What does not fit is dropped from the answer, although
    // it was taken from the driver too.
    if (!type.empty() && one.type != type && !one.type.ends_with("." + type)) continue;
    JsonNode signal = JsonNode::object();
    signal.set("type", one.type);
    // The fields come as JSON text and are parsed, so that they nest in the answer instead of
    // standing there as one quoted string.
    signal.set("fields", JsonNode::parse(one.fields));
    signals.add(std::move(signal));
  }
  answer.set("signals", std::move(signals));
}

void sounds(Driver& driver, Words&, JsonNode& answer) {
  JsonNode sounds = JsonNode::list();
  for (auto& one : driver.takeSounds()) {
    JsonNode sound = JsonNode::object();
    sound.set("name", one.name);
    sound.set("second", one.second);
    sounds.add(std::move(sound));
  }
  answer.set("sounds", std::move(sounds));
}

/// Tells the world of something that has not happened, to see what follows.
void fire(Driver& driver, Words& words, JsonNode&) {
  // The order of the two declarations matters: the type takes the first word, and the fields get
  // what remains.
  std::string type = words.next("TYPE"), fields = words.rest();
  // A type that no class is known for is fired as it was written.
  if (auto* known = findClass(type)) type = known->fullName;  // the simple name will do
  // The signal needs a JSON document, so missing fields become an empty object.
  driver.container().signals().fire(type, fields.empty() ? "{}" : fields);
}

void state(Driver& driver, Words& words, JsonNode& answer) {
  // Both states hang on the data of the world that is active, so the answer names that world even
  // when the universe is asked for.
  auto& data = driver.world().Data();
  std::string name = words.next("world or universe");
  answer.set("world", driver.world().Identifier().worldIdentifier);
  if (name == "world")
    answer.set("state", JsonNode::parse(toJson(*data.StateData)));
  else if (name == "universe")
    answer.set("state", JsonNode::parse(toJson(*data.UniverseStateData)));
  else
    throw Command::Failure("there is no state \"" + name + "\", but world and universe");
}

void runOnConsole(Driver& driver, Words& words, JsonNode& answer) {
  // Checked before anything is run, so a refused command changes nothing.
  if (driver.host().container().get<const SessionInfo>().IsCustomerRelease())
    throw Command::Failure("a customer's build has no console");
  answer.set("lines", listOf(driver.container().get<world::GameConsole>().Run(words.all())));
  driver.host().loop().frame();  // as in the window: what was spent is saved when the next command comes
}

/// As if a part of the game had reported that it cannot go on.
void error(Driver& driver, Words& words, JsonNode&) {
  double code = words.number("CODE");
  // The code was taken before this, so whatever is left is the message, blanks included.
  std::string message = words.isEmpty() ? "Raised by the driver" : words.rest();
  // The one message serves both the crash report and the player, and forceQuit is set whatever the
  // code.
  driver.host().container().get<zeph::IErrorHandler>().FromError(
      {.crashMessage = message, .errorCode = saturate<int>(code), .forceQuit = true, .userMessage = message});
  // One frame passes, so the error's first effects can show before the next command.
  driver.host().loop().frame();
}

const Commands commands{
    {"signals", "[TYPE]", signals},
    {"sounds", "", sounds},
    {"fire", "TYPE [{\"field\": 1, ...}]", fire},
    {"state", "world | universe", state},
    {"console", "OPERATION ARGUMENT...", runOnConsole},
    {"error", "CODE [MESSAGE...]", error},
};

}  // namespace
}  // namespace ladle
