#pragma once
#include "engine/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle {

inline namespace data {
class SaveTrouble;
}

/// Gives up a download that has only half arrived as soon as the disk refuses a save.
class RoomForSaves final {
 public:
  INJECTED(RoomForSaves, (SaveTrouble & trouble, BundleSystem& bundles));

 private:
  Subscription listening_;
};

}  // namespace ladle
