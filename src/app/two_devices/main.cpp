/*
 * Reads a folder and up to three numbers, plays that many rounds on the devices, and prints each
 * fault as it comes and the figures at the end. The exit code is 0 only without faults.
 */
#include <iostream>
#include <string>
#include <vector>

#include "app/two_devices/two_devices.hpp"
#include "kernel/text.hpp"

/// two_devices FOLDER [ROUNDS [SEED [DEVICES]]]
int main(int count, char** arguments) {
  using namespace ladle;
  const std::vector<std::string> words(arguments + 1, arguments + count);
  // An absent number gets its default, but one that can't be read stays empty and leads to the
  // usage text below.
  const std::optional<int> rounds = words.size() > 1 ? fromText<int>(words[1]) : 1000;
  const std::optional<int> seed = words.size() > 2 ? fromText<int>(words[2]) : 1;
  const std::optional<int> devices = words.size() > 3 ? fromText<int>(words[3]) : 2;
  if (words.empty() || words.size() > 4 || words[0].starts_with('-') || !rounds || !seed || !devices) {
    std::cerr << "two_devices FOLDER [ROUNDS [SEED [DEVICES]]]\n";
    return 1;
  }
  // Flushed at once, so that a fault is seen even if a long run breaks off.
  auto tell = [](const std::string& fault) { std::cout << fault << std::endl; };
  const TwoDevicesFigures figures = playTwoDevices(words[0], *rounds, std::uint64_t(*seed), tell, *devices);
  std::cout << figures.rounds << " rounds with " << figures.starts << " starts and " << figures.cuts << " power cuts. "
            << figures.purchases << " purchases were paid for. There were " << figures.newDevices << " new devices and "
            << figures.installations << " new installations. All met " << figures.reunions << " times.\n";
  return figures.faults.empty() ? 0 : 1;
}
