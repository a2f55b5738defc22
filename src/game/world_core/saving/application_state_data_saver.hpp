#pragma once
#include "kernel/event.hpp"
#include "kernel/injected.hpp"

namespace ladle {
namespace zeph {
inline namespace application {
class IApplicationEventListener;
}
inline namespace logging {
class IZephLogger;
}
}  // namespace zeph
}  // namespace ladle

namespace ladle::world::inline systems {

class IDataSaveSystem;

/// Saves when the player puts the game away, also for good.
class ApplicationStateDataSaver final {
 public:
  INJECTED(ApplicationStateDataSaver, (IDataSaveSystem & dataSaveSystem, zeph::IZephLogger& logger,
                                       zeph::IApplicationEventListener& applicationEventListener));

 private:
  Subscription pausing_;
};

}  // namespace ladle::world::inline systems
