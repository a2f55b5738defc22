/*
 * Runs all rules over the content in the given folders and returns the faults, sorted and each one
 * once, while a host with a virtual clock works in a folder of its own.
 */
#include "app/checker/checker.hpp"

#include <algorithm>

#include <unistd.h>

#include "app/checker/rules.hpp"
#include "app/host/host.hpp"
#include "kernel/clock.hpp"

namespace ladle {
namespace {

/// What the game writes while it is checked, which nobody wants to keep.
struct Scratch {
  // The process id keeps two checkers that run at once out of each other's files.
  std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("copper-ladle-check-" + std::to_string(getpid()));
  Scratch() { std::filesystem::create_directories(folder); }
  ~Scratch() {
    // Takes the error instead of throwing it, since this is a destructor.
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }
};

}  // namespace

std::vector<std::string> checkContent(const std::vector<std::filesystem::path>& folders) {
  Content content(folders);
  Rules rules(content);
  Scratch scratch;
  // Made after the rules, which already listen to the console and so catch what it logs, and after
  // the folder, which therefore outlives it.
  Host host(std::make_unique<VirtualClock>(), {scratch.folder, folders, 1, {}, {}});
  for (auto& icon : host.icons().names()) host.icons().find(icon);
  rules.checkAll();

  std::vector<std::string> faults = rules.faults();
  std::sort(faults.begin(), faults.end());
  // Removes only equal neighbours, hence the sorting before.
  faults.erase(std::unique(faults.begin(), faults.end()), faults.end());
  return faults;
}

}  // namespace ladle
