#pragma once
#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"

namespace ladle {

/// A game without tutorials and weekly events, whose popups would come between a bench and what it measures.
inline Host::Settings quietGame(std::filesystem::path data, std::vector<std::filesystem::path> content = assetFolders(),
                                Loop::Background background = Loop::Background::Threads) {
  return {.data = std::move(data),
          .content = std::move(content),
          .speakers = {},
          .device = {},
          .background = background,
          .session = {.buildType = BuildType::Development, .disableTutorials = true, .disableCalendar = true}};
}

}  // namespace ladle
