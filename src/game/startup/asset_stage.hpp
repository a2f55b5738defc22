#pragma once
#include <memory>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/loader.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::inline startup {

struct StartFailure;

/// The last steps of the start, which bring what lies in bundles. Each throws a StartFailure when it cannot.
class AssetStage final : public Lifetime {
 public:
  static constexpr const char* UniverseBundleGroup = "UniversalGroup";

  INJECTED(AssetStage, (zeph::IAssetProvider & assets, const SessionInfo& sessionInfo, const Device& device,
                        Stage& stage, zeph::IZephLogger& logger, zeph::IErrorHandler& errorHandler));

  /// Finds out which bundles belong to this build and the content's version.
  Task<> InitializeAssetProvider(CancelToken token, std::string bundleKey, std::string bucket,
                                 std::shared_ptr<LoadProgress> progress);
  /// The dialog that speaks the player's language.
  Task<> LoadCrashUI(CancelToken token);
  /// What all worlds share.
  Task<> LoadUniverseBundles(CancelToken token);

 private:
  StartFailure BundlesFailed(int code, std::string complaint, std::string advice) const;

  zeph::IAssetProvider& assets_;
  const SessionInfo& sessionInfo_;
  const Device& device_;
  Stage& stage_;
  zeph::IZephLogger& logger_;
  zeph::IErrorHandler& errorHandler_;
};

}  // namespace ladle::inline startup
