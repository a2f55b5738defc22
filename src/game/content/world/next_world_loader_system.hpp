#pragma once
#include <string>

#include "engine/forward.hpp"
#include "game/data/forward.hpp"
#include "game/missions/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline systems {

class WorldDownloadSteps;

/// Fetches the world after this one in the background, once only a few missions are left before it opens. The player
/// has not asked for it, so it comes over Wi-Fi only and never costs him mobile data.
class NextWorldLoaderSystem final : public Lifetime, public IInitializable, public IDisposable {
 public:
  INJECTED(NextWorldLoaderSystem, (Lazy<WorldDownloadSteps> steps, const universe::IWorldManager& world,
                                   const MissionSystemAccessor& missions, const Device& device, SignalBus& signals));

  void Initialize() override;
  void Dispose() override;

 private:
  bool IsNearTheEnd() const;
  bool IsOnWifi() const;
  Task<> DownloadNextWorld();
  Task<> Fetch(std::string next, CancelToken token);

  Lazy<WorldDownloadSteps> steps_;
  const universe::IWorldManager& world_;
  const MissionSystemAccessor& missions_;
  const Device& device_;
  SignalBus& signals_;
  Subscription listening_;
  CancelSource disposal_;
};

}  // namespace ladle::world::inline systems
