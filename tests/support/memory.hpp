#pragma once
#include <cstddef>

#include "foundation/logging/logger.hpp"

namespace ladle {

std::size_t bytesInUse();

/// The log keeps as many lines as ever waited for its thread, and the faster a game runs, the more do. After this there
/// are enough.
void fillTheLogsPool(zeph::IZephLogger& logger);

/// What may come and go while nothing leaks: the paths of the people who are on their way.
/// Over fifty rounds, half a kilobyte lost in each is more.
constexpr std::size_t memoryNoise = 24'000;

}  // namespace ladle
