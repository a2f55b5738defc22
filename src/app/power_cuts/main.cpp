#include <cstdlib>
#include <iostream>

#include "app/power_cuts/power_cuts.hpp"
#include "kernel/text.hpp"

using namespace ladle;

/// power_cuts FOLDER [CUTS [SEED]]: goes on with the game in that folder, which may be a new one.
int main(int count, char** arguments) {
  if (count < 2) {
    std::cerr << "power_cuts FOLDER [CUTS [SEED]]\n";
    return 1;
  }
  auto argument = [&](int place, int otherwise) {
    return count > place ? fromText<int>(arguments[place]).value_or(otherwise) : otherwise;
  };
  auto tell = [](const std::string& fault) { std::cout << fault << std::endl; };
  const PowerCutFigures figures = cutPower(arguments[1], argument(2, 1000), std::uint64_t(argument(3, 1)), tell);
  std::cout << figures.cuts << " power cuts in " << figures.steps << " steps, " << figures.inPurchases
            << " of them in a purchase, " << figures.inRewards << " at a change of belongings, " << figures.inJourneys
            << " on a journey, " << figures.inAccounts << " in a change of accounts, " << figures.inSaves
            << " in a save. " << figures.purchases << " purchases were paid for. " << figures.strangers
            << " starts as somebody new. At most " << figures.mostLost << " seconds were lost.\n";
  return figures.faults.empty() ? 0 : 1;
}
