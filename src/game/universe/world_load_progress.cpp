#include "game/universe/world_load_progress.hpp"

#include "kernel/signals.hpp"

namespace ladle::universe {

WorldLoadProgress::WorldLoadProgress(std::string world, SignalBus& signals, ILoadingUISystem* loadingScreen)
    : world_(std::move(world)), signals_(signals), loadingScreen_(loadingScreen) {
  if (loadingScreen_) loadingScreen_->StartLoading(*this);
  Announce({});
}

void WorldLoadProgress::InjectProgressAndClaim(std::shared_ptr<LoadProgress> loadProgress) {
  account_ = std::move(loadProgress);
  account_->Claim(60);
}

void WorldLoadProgress::Complete() {
  if (loadingScreen_) loadingScreen_->CompleteLoading(ILoadingUISystem::KeepUIOpen::No);
}

void WorldLoadProgress::Announce(zeph::BundleGroupDownloadInformation download, std::string userInformation) {
  if (IsSplash()) return;
  signals_.fire(WorldChangeStarted{
      .DownloadInformation = download, .UserInformation = std::move(userInformation), .WorldIdentifier = world_});
}

void WorldLoadProgress::Show(float progress, WorldTransitionState state) {
  if (!IsSplash()) signals_.fire(WorldChangeProgressEvent{progress, state});
}

}  // namespace ladle::universe
