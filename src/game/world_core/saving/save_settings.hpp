#pragma once
#include "kernel/describe.hpp"

namespace ladle::world::inline systems {

/// When a world saves itself, in seconds.
struct SaveSettings {
  int maximumTimeWithoutSaveForSmallChange = 30, waitTimeBeforeBigChange = 5;
  int maximumTimeWithoutSaveToServer = 600;       // for worlds that have been open for longer,
  bool saveToServerWhenTMI = true;                // every save that others ask for reaches the cloud
  bool saveToServerWhenApplicationPause = false;  // and otherwise the first one of each day
  DESCRIBED(SaveSettings);
};

}  // namespace ladle::world::inline systems
