#pragma once
#include <filesystem>

namespace ladle {

/// A typeface that comes as content; Fonts takes its file for a fallback.
struct FontAsset {
  std::filesystem::path file;
};

}  // namespace ladle
