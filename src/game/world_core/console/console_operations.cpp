/*
 * Brings the console its operations for currencies, experience, timers and the health of the
 * systems. The constant at the end registers them when it is constructed, and GameConsole::Run
 * later calls the one that was typed. An operation takes its words in the order of its parameter
 * string and looks up its services in the container only when it runs. Answers go back through
 * Words::Tell, and errors as exceptions.
 */
#include "foundation/diagnostics/system_tracker.hpp"
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/controllers/level_controller.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/text.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

// Goes through the controller and not to the balance itself, so its checks, its saving and its
// signal apply to typed changes too.
void Add(Container& world, const CurrencyValue& value) {
  world.get<ICurrencyController>().ChangeCurrency(value);
}

/// "Saves: Error, the disk is full", with its parts below it. Of a whole save it only tells the length.
void TellHealth(Words& words, const zeph::UnitSystemData& system, std::size_t depth = 0) {
  // Two spaces for each level, so a part at depth 2 is indented by 4.
  std::string line = std::string(2 * depth, ' ') + system.systemName + ": " + std::string(enumName(system.systemState));
  const std::string& message = system.stateMessage;
  // A message of 99 characters is told in full; one of 100 becomes "100 bytes".
  if (!message.empty()) line += ", " + (message.size() < 100 ? message : toText(message.size()) + " bytes");
  words.Tell(std::move(line));
  for (auto& part : system.subData) TellHealth(words, part, depth + 1);
}

const GameConsole::Operations operations{
    {"health", "", [](Container&, Words& words) { TellHealth(words, zeph::SystemTracker::GetData()); }},
    {"add-currency", "ID AMOUNT",
     [](Container& world, Words& words) {
       std::string identifier = words.Text("ID");
       Add(world, {identifier, words.Amount("AMOUNT")});
     }},
    {"add-experience", "AMOUNT",
     [](Container& world, Words& words) {
       Add(world, {world.get<ILevelController>().GetIdentifierForLevelCurrency(), words.Amount("AMOUNT")});
     }},
    {"add-gold", "AMOUNT", [](Container& world, Words& words) { Add(world, {"SC", words.Amount("AMOUNT")}); }},
    {"add-gem", "AMOUNT", [](Container& world, Words& words) { Add(world, {"HC", words.Amount("AMOUNT")}); }},
    {"timers", "",
     [](Container& world, Words& words) {
       // Read once, so that all timers are measured from the same moment. One whose time has
       // passed shows negative seconds.
       Utc now = world.get<Clock>().steadyUtc();
       for (auto& timer : world.get<IPersistentEventSaver>().GetSavedTimers())
         words.Tell(timer.Identifier + " " + toText((timer.InvocationTime - now) / std::chrono::seconds(1)) + " s");
     }},
    {"start-timer", "KEY SECONDS",  // bun@1 is the product bun
     [](Container& world, Words& words) {
       std::string key = words.Text("KEY"), identifier;
       // Returns the type and fills in the identifier, so it has to run before the registration,
       // which needs both.
       auto type = UnlockableEventKeyGenerator::DecipherEventKey(key, identifier);
       world.get<IPersistentTimelineEventManager>().RegisterPersistentEvent(
           key, std::chrono::seconds(words.Number("SECONDS")), identifier, std::string(enumName(type)));
     }},
    {"shorten-timer", "KEY SECONDS",
     [](Container& world, Words& words) {
       // Read in a statement of its own: as two arguments of one call, KEY and SECONDS could be
       // taken from the line in either order.
       std::string key = words.Text("KEY");
       world.get<IPersistentTimelineEventManipulator>().ReducePersistentEventTime(
           key, std::chrono::seconds(words.Number("SECONDS")));
     }},
};

}  // namespace
}  // namespace ladle::world
