// The player's keyboard.
#include <map>

#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "engine/input/keyboard.hpp"

namespace ladle {
namespace {

// Looks the focus up at each call instead of keeping it, and turns a missing target into a
// Failure, so callers can use the reference without a check of their own.
TypingTarget& field(Driver& driver) {
  TypingTarget* target = driver.host().container().get<Keyboard>().target();
  if (!target) throw Command::Failure("no text field has the focus: tap one");
  return *target;
}

void type(Driver& driver, Words& words, JsonNode&) {
  field(driver).typed(words.rest());
}

void compose(Driver& driver, Words& words, JsonNode&) {
  field(driver).composed(words.rest());
}

// Presses the named keys in order. "shift" presses nothing by itself but holds for the one key
// after it: "shift left left" sends Left with Shift::Down, then Left with Shift::Up. The field is
// looked up for each key, so a key that moves the focus sends the next one elsewhere. An unknown
// name stops the command, but the keys before it have been pressed by then.
void key(Driver& driver, Words& words, JsonNode&) {
  static const std::map<std::string, Key> keys{
      {"left", Key::Left},     {"right", Key::Right},  {"up", Key::Up},         {"down", Key::Down},
      {"home", Key::Home},     {"end", Key::End},      {"delete", Key::Delete}, {"backspace", Key::Backspace},
      {"enter", Key::Enter},   {"copy", Key::Copy},    {"cut", Key::Cut},       {"paste", Key::Paste},
      {"escape", Key::Escape}, {"all", Key::SelectAll}};
  Shift shift = Shift::Up;
  for (const std::string& name : words.all()) {
    if (name == "shift")
      shift = Shift::Down;
    else if (keys.contains(name))
      field(driver).keyPressed(keys.at(name), std::exchange(shift, Shift::Up));
    else
      throw Command::Failure("there is no key \"" + name + '"');
  }
}

void clipboard(Driver& driver, Words& words, JsonNode& answer) {
  Device& device = driver.host().container().get<Device>();
  // Set first and read back afterwards, so the answer is what the device now holds, with or
  // without new text.
  if (!words.isEmpty()) device.setClipboard(words.rest());
  answer.set("text", device.clipboard());
}

const Commands commands{
    {"type", "TEXT", type},
    {"compose", "[TEXT]", compose},
    {"key", "NAME...", key},
    {"clipboard", "[TEXT]", clipboard},
};

}  // namespace
}  // namespace ladle
