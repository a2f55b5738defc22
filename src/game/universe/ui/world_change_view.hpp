#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/universe/world_change_clouds.hpp"
#include "game/world_core/events/world_change_events.hpp"
#include "kernel/forward.hpp"

namespace ladle::universe {

class CloudBanks;
class WorldTransitionUI;

/// Stands in the universe's scene, so that it outlasts the world from which a change is begun. It has the two banks of
/// clouds, and makes the overlay when it hears of a change.
class WorldChangeView final : public SceneInstaller, public IWorldChangeView {
 public:
  INJECT(WorldChangeView, (Prefabs & prefabs, SignalBus& signals));
  void Install(Container& container) override;

  void SetClouds(float cover) override;
  void CloseOverlay() override;

 private:
  DESCRIBED(WorldChangeView);
  void OnStarted(const WorldChangeStarted& change);

  std::string overlayPrefab_;
  Ref<CloudBanks> clouds_;

  Prefabs* prefabs_ = nullptr;
  Ref<WorldTransitionUI> overlay_;
  Subscriptions listening_;
};

}  // namespace ladle::universe
