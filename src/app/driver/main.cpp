/*
 * Runs the game as a console program: it reads the arguments into settings, builds a Driver from
 * them, and then answers standard input line by line until the driver is over or the input ends.
 * Without a data folder it plays in a temporary one, which it removes after a normal end. A
 * failure that reaches main is described on standard error and gives exit code 1.
 */
#include <cstdlib>
#include <iostream>
#include <map>
#include <string>

#include "app/driver/driver.hpp"
#include "engine/assets/asset_folders.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"

using namespace ladle;

namespace {

constexpr const char* usage =
    "driver [--data DIR] [--cloud DIR] [--assets DIR] [--seed N] [--now \"2026-01-05 10:00:00\"] [--screen 1080x1920]\n"
    "       [--build development|test|customer] [--locale CODE] [--tutorials on|off]\n"
    "       [--platform android|iphone|linux] [--watch-start] [--at-start COMMAND]...\n"
    "       [--calendar on|off] [--zone Europe/Berlin] [--record FILE.wav]\n"
    "Plays the game by commands on standard input; \"help\" lists them.\n";

const std::map<std::string, BuildType> builds{{"development", BuildType::Development},
                                              {"test", BuildType::TestRelease},
                                              {"customer", BuildType::CustomerRelease}};
const std::map<std::string, Platform> platforms{
    {"android", Platform::Android}, {"iphone", Platform::Iphone}, {"linux", Platform::Linux}};

Driver::Settings readArguments(int count, char** arguments) {
  Driver::Settings settings;
  settings.content = {packedFolder() / "carried"};
  settings.cloud = packedFolder() / "cloud";
  settings.tutorials = Tutorials::On;
  // Stays empty unless --calendar is given, so that the default can be chosen once all options are
  // known.
  std::optional<Calendar> calendar;
  for (int i = 1; i < count; ++i) {
    std::string option = arguments[i];
    if (option == "--help") {
      std::cout << usage;
      std::exit(0);
    }
    if (option == "--watch-start") {
      settings.watchesStart = true;
      continue;
    }
    // From here on each option takes the next argument as its value, so the options without one
    // must be handled above.
    if (i + 1 == count) throw std::invalid_argument(option + " needs a value");
    std::string value = arguments[++i];
    if (option == "--data") {
      settings.data = value;
    } else if (option == "--cloud") {
      settings.sharedCloud = value;
    } else if (option == "--record") {
      settings.recording = value;
    } else if (option == "--assets") {
      // Goes to the front, before "carried": "--assets a --assets b" gives b, a, carried.
      settings.content.insert(settings.content.begin(), value);
    } else if (auto seed = fromText<std::uint64_t>(value); option == "--seed" && seed) {
      settings.seed = *seed;
    } else if (auto now = parseDate(value); option == "--now" && now) {
      settings.now = *now;
    } else if (int x, y; option == "--screen" && std::sscanf(value.c_str(), "%dx%d", &x, &y) == 2 && x > 0 && y > 0) {
      settings.screen = {x, y};
    } else if (option == "--build" && builds.contains(value)) {
      settings.build = builds.at(value);
    } else if (option == "--platform" && platforms.contains(value)) {
      settings.platform = platforms.at(value);
    } else if (option == "--at-start") {
      settings.atStart.push_back(value);
    } else if (option == "--locale") {
      settings.locale = value;
    } else if (option == "--zone") {
      settings.zone = value;
    } else if (option == "--calendar" && (value == "on" || value == "off")) {
      calendar = value == "on" ? Calendar::On : Calendar::Off;
    } else if (option == "--tutorials" && (value == "on" || value == "off")) {
      settings.tutorials = value == "on" ? Tutorials::On : Tutorials::Off;
    } else {
      throw std::invalid_argument("cannot take " + option + " " + value);
    }
  }
  // The calendar follows the tutorials unless it was set itself, whatever the order of the
  // options: "--tutorials off" alone turns both off, while "--calendar on --tutorials off" keeps
  // the calendar.
  settings.calendar = calendar.value_or(settings.tutorials == Tutorials::On ? Calendar::On : Calendar::Off);
  return settings;
}

/// Nobody has had it before, so the game in it is a new one.
std::filesystem::path makeFolder() {
  std::string name = (std::filesystem::temp_directory_path() / "copper-ladle-XXXXXX").string();
  // mkdtemp creates the folder and writes its real name over the six X in place, so the name must
  // be a string that can be changed.
  if (!mkdtemp(name.data())) throw std::runtime_error("there is no temporary folder");
  return name;
}

}  // namespace

int main(int count, char** arguments) {
  std::optional<Driver::Settings> settings;
  // Set only for a folder made here, so that one given with --data is never removed.
  std::filesystem::path scratch;
  try {
    settings = readArguments(count, arguments);
    if (settings->data.empty()) settings->data = scratch = makeFolder();
    Driver driver(*settings);
    // endl flushes each answer, so that a program at the other end of a pipe gets it before it
    // sends the next command. isOver() is asked first, so no further line is waited for after the
    // end.
    std::string line;
    while (!driver.isOver() && std::getline(std::cin, line)) std::cout << driver.answer(line) << std::endl;
  } catch (const std::exception&) {
    // Empty settings mean that reading the arguments failed, and only then does the usage help.
    std::cerr << console::describe(std::current_exception()) << "\n" << (settings ? "" : usage);
    return 1;
  }
  // The driver is gone by now, since its scope was the try block, so nothing of it still uses the
  // folder. A failed removal does not change the exit code.
  std::error_code ignored;
  if (!scratch.empty()) std::filesystem::remove_all(scratch, ignored);
}
