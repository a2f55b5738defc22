#pragma once
#include <optional>

#include "engine/forward.hpp"
#include "foundation/diagnostics/system_tracker.hpp"
#include "foundation/errors/component_exception.hpp"
#include "foundation/files/bytes.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"
#include "services/online/player_id.hpp"

namespace ladle::zeph::inline authentication {

class IZephIDStore;

struct ZephIDException : ComponentException {
  ZephIDException(std::string_view text, int errorCode) : ComponentException("ZephIDManager", text, errorCode) {}
};

/// Keeps the player id the same in memory, on the device and in the user's document of the collection "zeph-ids".
class ZephIDManager final : public Lifetime, public IZephIDManager, public ITrackableSystem {
 public:
  INJECTED(ZephIDManager,
           (IErrorHandler & errorHandler, IZephLogger& logger, IZephIDStore& store, DocumentStore& documents,
            const Device& device, Preferences& preferences, AnalyticsService& analytics, CrashReporter& crashes));

  /// The id of a player who begins while nobody is signed in.
  static std::string IdOf(BytesView uuid);

  const std::string& ZephID() const override { return currentZephID_; }
  bool IsKnownToCloud() const override { return ZephIDValid() && latestZephIDPushedToRemote_ == currentZephID_; }
  Task<bool> IsZephIDExistInLocal() override;
  Task<> SetZephID() override;
  Task<> EraseSavedZephID() override;
  void Forget() override { currentZephID_.clear(); }
  Task<bool> RefreshZephID(CancelToken token, std::string cloudUserId, OverrideLocal overrideLocal,
                           ForceRemoteData forceRemoteData) override;
  Task<> PushLocalZephID(CancelToken token, std::string cloudUserId, std::string zephIdToUse,
                         WhoWaits whoWaits) override;

  UnitSystemData GetSystemData() override;

 private:
  Task<std::string> FindCandidate(std::string cloudUserId, OverrideLocal overrideLocal);
  /// The user's id in the cloud, empty where he has none; nothing when the cloud has not told.
  Task<std::optional<std::string>> GetRemoteZephID(CancelToken token, std::string cloudUserId, ForceRemoteData retry,
                                                   double seconds);
  Task<> PushZephID(CancelToken token, std::string zephId, std::string cloudUserId, double seconds);
  Task<> TakeRemoteZephID(std::string remoteId, std::string cloudUserId);
  CancelSource Within(double seconds, CancelToken token) const;

  IErrorHandler& errorHandler_;
  IZephLogger& logger_;
  IZephIDStore& store_;
  DocumentStore& documents_;
  const Device& device_;
  Preferences& preferences_;
  AnalyticsService& analytics_;
  CrashReporter& crashes_;
  std::string currentZephID_, latestZephIDPushedToRemote_;
};

}  // namespace ladle::zeph::inline authentication
