#include "game/universe/ui/world_change_view.hpp"

#include "engine/prefab/prefabs.hpp"
#include "engine/scene/object.hpp"
#include "game/presentation/effects/cloud_banks.hpp"
#include "game/universe/ui/world_transition_ui.hpp"
#include "kernel/signals.hpp"

namespace ladle::universe {

FIELDS(WorldChangeView, overlayPrefab_, clouds_)

void WorldChangeView::Inject(Prefabs& prefabs, SignalBus& signals) {
  prefabs_ = &prefabs;
  listening_ += signals.on<WorldChangeStarted>([this](const WorldChangeStarted& change) { OnStarted(change); });
  listening_ += signals.on<WorldChangeProgressEvent>([this](const WorldChangeProgressEvent& event) {
    if (!overlay_) return;
    overlay_->SetProgress(event.Progress);
    overlay_->ChangeState(event.State);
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
