#include "engine/assets/asset_folders.hpp"

namespace ladle {

std::vector<std::filesystem::path> assetFolders() {
  auto home = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path();
  std::vector<std::filesystem::path> folders;
  for (auto name : {"authored", "assets"}) {
    if (std::filesystem::is_directory(home / name)) folders.push_back(home / name);
  }
  return folders;
}

std::filesystem::path findAsset(const std::vector<std::filesystem::path>& folders, std::string_view name) {
  for (auto& folder : folders) {
    if (auto file = folder / name; std::filesystem::is_regular_file(file)) return file;
  }
  return {};
}

}  // namespace ladle
