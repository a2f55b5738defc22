/*
 * Loads clips by name and keeps them.
 */
#include "engine/sound/library.hpp"

#include "engine/assets/asset_folders.hpp"
#include "engine/sound/clip.hpp"
#include "kernel/console.hpp"

namespace ladle {

std::shared_ptr<const SoundClip> SoundLibrary::clip(std::string_view name) {
  if (auto known = clips_.find(name); known != clips_.end()) return known->second;
  // The entry is made before loading, so a sound that fails stays as nullptr, and later calls
  // return it without another look or message.
  auto& clip = clips_[std::string(name)];
  std::string wanted = "sounds/" + std::string(name) + ".wav", file = findAsset(folders_, wanted).string();
  try {
    clip = std::make_shared<SoundClip>(file.empty() ? wanted : file);
  } catch (const std::exception& e) {
    console::error(e.what());
  }
  return clip;
}

}  // namespace ladle
