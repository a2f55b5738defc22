#include <string>

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/presentation/effects/cloud_banks.hpp"
#include "game/universe/ui/world_transition_ui.hpp"
#include "game/universe/world_change_clouds.hpp"
#include "game/world_core/events/world_change_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::universe {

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

FIELDS(WorldChangeView, overlayPrefab_, clouds_)

void WorldChangeView::Inject(Prefabs& prefabs, SignalBus& signals) {
  prefabs_ = &prefabs;
  listening_ += signals.on<WorldChangeStarted>([this](const WorldChangeStarted& change) { OnStarted(change); });
  listening_ += signals.on<WorldChangeProgressEvent>([this](const WorldChangeProgressEvent& event) {
    if (overlay_) overlay_->Follow(event.Progress, event.State);
  });
}

void WorldChangeView::Install(Container& container) {
  container.bindInstance<IWorldChangeView>(*this);
}

void WorldChangeView::OnStarted(const WorldChangeStarted& change) {
  if (!overlay_) overlay_ = prefabs_->make(overlayPrefab_, scene()).get<WorldTransitionUI>();
  overlay_->SetDestination(change.WorldIdentifier);
  if (change.FakeSetup) return;
  overlay_->SetUp(change.DownloadInformation);
  if (!change.UserInformation.empty()) overlay_->SetInformation(change.UserInformation);
}

void WorldChangeView::CloseOverlay() {
  if (auto overlay = std::exchange(overlay_, nullptr)) overlay->CloseUI().forget();
}

void WorldChangeView::SetClouds(float cover) {
  clouds_->SetCover(cover);
}

}  // namespace ladle::universe
