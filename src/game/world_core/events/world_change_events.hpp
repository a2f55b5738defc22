#pragma once
#include <string>

#include "foundation/assets/asset_provider.hpp"
#include "kernel/describe.hpp"

/// What a world tells while it loads behind the transition overlay, rather than behind the loading screen.
namespace ladle::universe {

/// Ignored: the state stays what it was.
enum class WorldTransitionState { Download, Load, Data, Scene, Loaders, Ignored };
ENUM(WorldTransitionState, Download, Load, Data, Scene, Loaders, Ignored)

/// Comes again when it is known what must be downloaded, and for each further try.
struct WorldChangeStarted {
  zeph::BundleGroupDownloadInformation DownloadInformation{};
  std::string UserInformation{};
  bool FakeSetup = false;  // the overlay only opens
  std::string WorldIdentifier{};
  DESCRIBED(WorldChangeStarted);
};

struct WorldChangeProgressEvent {
  float Progress = 0;
  WorldTransitionState State = WorldTransitionState::Ignored;
  DESCRIBED(WorldChangeProgressEvent);
};

}  // namespace ladle::universe
