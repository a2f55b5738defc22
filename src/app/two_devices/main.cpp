#include <iostream>
#include <string>
#include <vector>

#include "app/two_devices/two_devices.hpp"
#include "kernel/text.hpp"

/// two_devices FOLDER [ROUNDS [SEED]]
int main(int count, char** arguments) {
  using namespace ladle;
  const std::vector<std::string> words(arguments + 1, arguments + count);
  const std::optional<int> rounds = words.size() > 1 ? fromText<int>(words[1]) : 1000;
  const std::optional<int> seed = words.size() > 2 ? fromText<int>(words[2]) : 1;
  if (words.empty() || words.size() > 3 || words[0].starts_with('-') || !rounds || !seed) {
    std::cerr << "two_devices FOLDER [ROUNDS [SEED]]\n";
    return 1;
  }
  const TwoDevicesFigures figures = playTwoDevices(words[0], *rounds, std::uint64_t(*seed),
                                                   [](const std::string& fault) { std::cout << fault << std::endl; });
  std::cout << figures.rounds << " rounds with " << figures.starts << " starts and " << figures.cuts << " power cuts. "
            << figures.purchases << " purchases were paid for. The devices met " << figures.reunions << " times.\n";
  return figures.faults.empty() ? 0 : 1;
}
