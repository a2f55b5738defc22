#include <cstdlib>
#include <iostream>
#include <stdexcept>
#include <string>
#include <vector>

#include "app/power_cuts/power_cuts.hpp"
#include "app/power_cuts/save_cuts.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

int playOn(const std::string& folder, int cuts, std::uint64_t seed, std::optional<Midst> midst) {
  auto tell = [](const std::string& fault) { std::cout << fault << std::endl; };
  const PowerCutFigures figures = cutPower(folder, cuts, seed, midst, tell);
  std::cout << figures.cuts << " power cuts in " << figures.steps << " steps, " << figures.inPurchases
            << " of them in a purchase, " << figures.inRewards << " at a change of belongings, " << figures.inJourneys
            << " on a journey, " << figures.inAccounts << " in a change of accounts, " << figures.inSaves
            << " in a save. " << figures.purchases << " purchases were paid for. " << figures.strangers
            << " starts as somebody new, " << figures.offline << " without a network. " << figures.lostFiles
            << " files had not come to the disk. At most " << figures.mostLost << " seconds were lost.\n";
  return figures.faults.empty() ? 0 : 1;
}

int onlySave(int cuts, std::uint64_t seed) {
  for (auto [worlds, refusals] : {std::pair(1, 0), {2, 0}, {2, 30}}) {
    std::string folder = (std::filesystem::temp_directory_path() / "power-cuts-XXXXXX").string();
    if (!mkdtemp(folder.data())) return 1;
    try {
      const SaveCutFigures figures = cutPowerOfSaves({folder, cuts, worlds, seed, refusals});
      std::cout << worlds << (worlds == 1 ? " world" : " worlds") << (refusals ? " on a bad disk: " : ": ")
                << figures.cuts << " power cuts, " << figures.duringSaves
                << " of them during a save. Every start loaded whole states, with all that gems were paid for: "
                << figures.oneSaveOld << " times one save old, " << figures.fromBackups << " times from a backup. "
                << figures.saves << " saves on the device, " << figures.cloudSaves << " in the cloud.\n";
    } catch (const std::exception& failure) {
      std::cerr << failure.what() << "\nThe saves are kept in " << folder << "\n";
      return 1;
    }
    std::filesystem::remove_all(folder);
  }
  return 0;
}

/// An hour of the wrong cuts would tell nothing.
[[noreturn]] void refuse(const std::string& word) {
  if (!word.empty()) std::cerr << "What is \"" << word << "\"?\n";
  std::cerr << "power_cuts FOLDER [CUTS [SEED [Purchase|Reward|Journey|Account|Save]]]\n"
               "power_cuts --saves [CUTS [SEED]]\n";
  std::exit(1);
}

int numberFrom(const std::string& word) {
  const std::optional<int> number = fromText<int>(word);
  if (!number || *number < 0) refuse(word);
  return *number;
}

Midst midstFrom(const std::string& word) {
  for (int i = 0; i < int(Midst::Count); ++i)
    if (word == enumName(Midst(i))) return Midst(i);
  refuse(word);
}

}  // namespace
}  // namespace ladle

/// With a FOLDER it goes on with the game there, which may be a new one. With --saves it plays none, and saves all the
/// time.
int main(int count, char** arguments) {
  using namespace ladle;
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.empty()) refuse("");
  const bool onlySaves = words[0] == "--saves";
  if (words[0].starts_with('-') && !onlySaves) refuse(words[0]);
  if (const std::size_t most = onlySaves ? 3 : 4; words.size() > most) refuse(words[most]);

  const int cuts = words.size() > 1 ? numberFrom(words[1]) : 1000;
  const auto seed = std::uint64_t(words.size() > 2 ? numberFrom(words[2]) : 1);
  if (onlySaves) return onlySave(cuts, seed);
  return playOn(words[0], cuts, seed, words.size() > 3 ? std::optional(midstFrom(words[3])) : std::nullopt);
}
