#pragma once
#include <memory>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/loader.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::inline startup {

/// The steps of the start that talk to the cloud's services themselves. What fails in them is reported, and the start
/// goes on.
class CloudStage final : public Lifetime {
 public:
  static constexpr const char *UserDataFieldName = "groupFlags", *UserPropertyKeyName = "zephGroupFlags";
  static constexpr int GroupPercentagesLength = 6;

  INJECTED(CloudStage, (CloudDependencies & dependencies, IRemoteConfig& remoteConfig, IUserDataAccess& userDataAccess,
                        AnalyticsService& analytics, Preferences& preferences, const Clock& clock,
                        zeph::IZephLogger& logger, zeph::IErrorHandler& errorHandler));

  Task<> InitializeCloud(CancelToken token);
  /// Draws the groups that a new player belongs to in tests, unless this device has done so before.
  void SetUserGroupFlags();
  /// Fetching and activating get a second and a half each; without them, the values of the last run stay.
  Task<> InitRemoteConfigAsync(CancelToken token, std::shared_ptr<LoadProgress> progress);

 private:
  int GetRandomGroupValue(int defaultPercentage, int offset) const;
  /// False when there was no answer in time; a failure is an answer.
  Task<bool> Fetch(CancelToken token);
  Task<bool> Activate(CancelToken token);

  CloudDependencies& dependencies_;
  IRemoteConfig& remoteConfig_;
  IUserDataAccess& userDataAccess_;
  AnalyticsService& analytics_;
  Preferences& preferences_;
  const Clock& clock_;
  zeph::IZephLogger& logger_;
  zeph::IErrorHandler& errorHandler_;
};

}  // namespace ladle::inline startup
