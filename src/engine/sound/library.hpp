#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace ladle {

class SoundClip;

/// The game's sounds by name: "tap" is sounds/tap.wav in the first asset folder that has it. Each is loaded once and
/// stays.
class SoundLibrary {
 public:
  explicit SoundLibrary(std::vector<std::filesystem::path> assetFolders) : folders_(std::move(assetFolders)) {}

  /// nullptr where there is no such sound; the console tells of it once. Playing nullptr is silent.
  std::shared_ptr<const SoundClip> clip(std::string_view name);

 private:
  std::vector<std::filesystem::path> folders_;
  std::map<std::string, std::shared_ptr<const SoundClip>, std::less<>> clips_;
};

}  // namespace ladle
