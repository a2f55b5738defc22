/*
 * Runs the torture twice, with one world and then with two, each in a new temporary folder, and
 * prints the figures. A run that throws ends the program with 1 and leaves its folder to be looked
 * at; after a good one it is deleted.
 */
#include <cstdlib>
#include <iostream>
#include <stdexcept>

#include "app/torture/torture.hpp"
#include "kernel/text.hpp"

using namespace ladle;

/// torture [KILLS [SEED]]: kills the game while it saves, and tells what the next starts loaded.
int main(int count, char** arguments) {
  // An argument that is absent or not a number gives the default.
  auto argument = [&](int place, int otherwise) {
    return count > place ? fromText<int>(arguments[place]).value_or(otherwise) : otherwise;
  };
  for (int worlds : {1, 2}) {
    std::string folder = (std::filesystem::temp_directory_path() / "torture-XXXXXX").string();
    // Writes the real name over the six X's, so the string must be one that can be changed.
    if (!mkdtemp(folder.data())) return 1;
    try {
      auto figures = torture({folder, argument(1, 500), worlds, std::uint64_t(argument(2, 1))});
      std::cout << worlds << (worlds == 1 ? " world:  " : " worlds: ") << figures.kills << " kills, "
                << figures.duringSaves
                << " of them during a save. Every start loaded whole states, with all that gems were paid for: "
                << figures.oneSaveOld << " times one save old, " << figures.fromBackups << " times from a backup. "
                << figures.saves << " saves on the device, " << figures.cloudSaves << " in the cloud.\n";
    } catch (const std::exception& failure) {
      std::cerr << failure.what() << "\nThe saves are kept in " << folder << "\n";
      return 1;
    }
    std::filesystem::remove_all(folder);
  }
}
