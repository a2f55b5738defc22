#include <cstdlib>
#include <iostream>
#include <stdexcept>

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
            << " starts as somebody new. At most " << figures.mostLost << " seconds were lost.\n";
  return figures.faults.empty() ? 0 : 1;
}

int onlySave(int cuts, std::uint64_t seed) {
  for (int worlds : {1, 2}) {
    std::string folder = (std::filesystem::temp_directory_path() / "power-cuts-XXXXXX").string();
    if (!mkdtemp(folder.data())) return 1;
    try {
      const SaveCutFigures figures = cutPowerOfSaves({folder, cuts, worlds, seed});
      std::cout << worlds << (worlds == 1 ? " world:  " : " worlds: ") << figures.cuts << " power cuts, "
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
  return 0;
}

}  // namespace
}  // namespace ladle

/// power_cuts FOLDER [CUTS [SEED [MIDST]]] goes on with the game in that folder, which may be a new one.
/// power_cuts --saves [CUTS [SEED]] plays none, and saves all the time.
int main(int count, char** arguments) {
  if (count < 2) {
    std::cerr << "power_cuts FOLDER [CUTS [SEED [Purchase|Reward|Journey|Account|Save]]]\n"
                 "power_cuts --saves [CUTS [SEED]]\n";
    return 1;
  }
  auto argument = [&](int place, int otherwise) {
    return count > place ? ladle::fromText<int>(arguments[place]).value_or(otherwise) : otherwise;
  };
  const std::string folder = arguments[1];
  const int cuts = argument(2, 1000);
  const auto seed = std::uint64_t(argument(3, 1));
  if (folder == "--saves") return ladle::onlySave(cuts, seed);
  const auto midst = count > 4 ? ladle::parseEnum<ladle::Midst>(arguments[4]) : std::nullopt;
  return ladle::playOn(folder, cuts, seed, midst);
}
