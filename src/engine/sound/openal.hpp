#pragma once
#include <memory>

namespace ladle {

class Speakers;

// The one place that knows how the device's library works. All calls may take a while.

/// Its state is Gone when there is no device.
std::unique_ptr<Speakers> openAlDevice();
std::unique_ptr<Speakers> openAlMemory();

}  // namespace ladle
