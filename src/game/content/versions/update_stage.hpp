#pragma once
#include <string>
#include <string_view>

#include "foundation/errors/component_exception.hpp"
#include "game/content/versions/server_info.hpp"
#include "kernel/task.hpp"

namespace ladle::versions {

enum class UpdateStageFailure {
  None,
  InvalidClientBuild,
  NoValidVersionFound,
  // Why a single release was passed over
  InvalidVersion,
  UniverseManifestFetchFail,
  UniverseDataFetchFail,
  WorldManifestFetchFail,
  WorldDataFetchFail,
};
ENUM(UpdateStageFailure, None, InvalidClientBuild, NoValidVersionFound, InvalidVersion, UniverseManifestFetchFail,
     UniverseDataFetchFail, WorldManifestFetchFail, WorldDataFetchFail)

struct UpdateStageResult {
  bool Success = false;
  bool UsedFallback = false;  // it is not the newest
  VersionInfo FinalVersion;
  UpdateStageFailure FailureReason = UpdateStageFailure::None;
};

/// The stage of the start that settles on one release of the data for the whole session: the newest one that can be
/// had for the world that the player was last in, and none older than the device has used. After it the data loaders
/// answer.
class IDataDownloadManager {
 public:
  virtual ~IDataDownloadManager() = default;
  /// The world may be empty. `region` is the bucket's address, "eu-store/".
  virtual Task<UpdateStageResult> StartUpdateStage(std::string worldIdentifier, CancelToken token,
                                                   std::string region) = 0;
};

struct DataDownloadException : zeph::ComponentException {
  DataDownloadException(std::string_view message, int errorCode)
      : ComponentException("DataDownloadManager", message, errorCode) {}
};

}  // namespace ladle::versions
