#pragma once
#include <memory>
#include <string>

#include "game/world_core/events/world_change_events.hpp"
#include "game/world_core/interfaces/loader.hpp"
#include "kernel/forward.hpp"

namespace ladle::universe {

/// Tells the player how far one world's load has come. The world in which he begins loads behind the loading screen,
/// which counts units; any other behind the transition overlay, which hears signals. Both are told, and only
/// the one that is there listens.
class WorldLoadProgress final : private ILoader {
 public:
  /// Without a loading screen it is the overlay.
  WorldLoadProgress(std::string world, SignalBus& signals, ILoadingUISystem* loadingScreen);
  bool IsSplash() const { return loadingScreen_; }

  // To the loading screen
  void Log(int units) { account_->Log(units); }
  void SetMessage(std::string message) { account_->SetMessage(std::move(message)); }
  void NextStatus() { account_->IncrementUIIndex(); }
  void Complete();

  // To the overlay
  void Announce(zeph::BundleGroupDownloadInformation download, std::string userInformation = {});
  void Show(float progress, WorldTransitionState state = WorldTransitionState::Ignored);

 private:
  void InjectProgressAndClaim(std::shared_ptr<LoadProgress> loadProgress) override;

  std::string world_;
  SignalBus& signals_;
  ILoadingUISystem* loadingScreen_;
  std::shared_ptr<LoadProgress> account_ = std::make_shared<LoadProgress>();
};

}  // namespace ladle::universe
