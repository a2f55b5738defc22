#include <iostream>

#include "app/checker/checker.hpp"
#include "engine/assets/asset_folders.hpp"
#include "kernel/console.hpp"

/// checker [DIR]: checks the game's content, or other content in front of it.
int main(int count, char** arguments) {
  ladle::console::setEcho(ladle::console::Echo::Off);  // what it logs is among the faults, unless it is none
  auto folders = ladle::assetFolders();
  if (count > 1) folders.insert(folders.begin(), arguments[1]);
  auto faults = ladle::checkContent(folders);
  for (auto& fault : faults) std::cout << fault << "\n";
  if (faults.empty()) std::cout << "The content is sound.\n";
  return faults.empty() ? 0 : 1;
}
