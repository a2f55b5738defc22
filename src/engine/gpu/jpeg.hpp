#pragma once
#include <span>

#include "engine/gpu/picture.hpp"

namespace ladle {

bool isJpeg(std::span<const std::byte> file);
/// Fit for a stranger's file. Throws std::runtime_error for one that is broken, or wider or higher than `largestSide`.
Picture readJpeg(std::span<const std::byte> file, int largestSide);

}  // namespace ladle
