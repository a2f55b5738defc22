/*
 * Takes the executable's real path as the root for content and looks for folders and files below
 * it, asking the disk at each call.
 */
#include "engine/assets/asset_folders.hpp"

namespace ladle {

namespace {

std::filesystem::path home() {
  // With links resolved, a program at /game/bin/run has its home in /game.
  return std::filesystem::canonical("/proc/self/exe").parent_path().parent_path();
}

}  // namespace

std::vector<std::filesystem::path> assetFolders() {
  std::vector<std::filesystem::path> folders;
  for (auto name : {"authored", "assets"}) {
    if (auto folder = home() / name; std::filesystem::is_directory(folder)) folders.push_back(folder);
  }
  return folders;
}

std::filesystem::path packedFolder() {
  return home() / "packed";
}

std::filesystem::path findAsset(const std::vector<std::filesystem::path>& folders, std::string_view name) {
  for (auto& folder : folders) {
    if (auto file = folder / name; std::filesystem::is_regular_file(file)) return file;
  }
  return {};
}

}  // namespace ladle
