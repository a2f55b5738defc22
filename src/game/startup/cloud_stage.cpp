#include "game/startup/cloud_stage.hpp"

#include "engine/device/preferences.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/saves/user_document.hpp"
#include "kernel/random.hpp"
#include "services/analytics/analytics_service.hpp"
#include "services/cloud/cloud_dependencies.hpp"
#include "services/config/remote_config.hpp"

namespace ladle::inline startup {
namespace {

using namespace std::chrono_literals;

CancelSource Patience(CancelToken token) {
  CancelSource limit{std::move(token)};
  limit.cancelAfter(1.5, TimeKind::Real);
  return limit;
}

}  // namespace

CloudStage::CloudStage(CloudDependencies& dependencies, IRemoteConfig& remoteConfig, IUserDataAccess& userDataAccess,
                       AnalyticsService& analytics, Preferences& preferences, const Clock& clock,
                       zeph::IZephLogger& logger, zeph::IErrorHandler& errorHandler)
    : dependencies_(dependencies),
      remoteConfig_(remoteConfig),
      userDataAccess_(userDataAccess),
      analytics_(analytics),
      preferences_(preferences),
      clock_(clock),
      logger_(logger),
      errorHandler_(errorHandler) {}

/// Who lacks some of them plays with what is on his device: another start would bring him no further.
Task<> CloudStage::InitializeCloud(CancelToken token) {
  auto report = [](int errorCode, std::string message) {
    return zeph::ErrorReport{.crashMessage = std::move(message), .errorCode = errorCode, .worldId = ""};
  };
  try {
    auto status = co_await dependencies_.checkAndFix().endedBy(token).quietly();
    if (status && *status != CloudDependencies::available)
      errorHandler_.FromError(report(101, "Cloud fix dependencies failed. Dependency Status: " + *status));
  } catch (const std::exception&) {
    errorHandler_.FromException(std::current_exception(), report(100, "CheckAndFixDependenciesAsync failed"));
  }
}

// Test groups

void CloudStage::SetUserGroupFlags() {
  if (preferences_.has(UserPropertyKeyName)) return;
  JsonNode flags = JsonNode::list();
  std::string text;
  for (int offset = 0; offset < GroupPercentagesLength; ++offset) {
    int flag = GetRandomGroupValue(50, offset);
    flags.add(flag);
    text += toText(flag);
  }
  logger_.I("New Group Flags is " + text);
  userDataAccess_.UpdateField(UserDataFieldName, std::move(flags)).forget();
  analytics_.setUserProperty(UserPropertyKeyName, text);
  preferences_.set(UserPropertyKeyName, text);
}

/// With draws of its own, so that those of the game stay what their seed makes them.
int CloudStage::GetRandomGroupValue(int defaultPercentage, int offset) const {
  using namespace std::chrono;
  auto ticks = std::uint64_t((clock_.utc() - sys_days(year(1) / January / 1)).count()) * 10;
  Random random(std::uint32_t(ticks ^ (ticks >> 32)) + (1u << offset));
  return random.unit() >= defaultPercentage / 100.0;
}

// Remote configuration

Task<> CloudStage::InitRemoteConfigAsync(CancelToken token, std::shared_ptr<LoadProgress> progress) {
  try {
    co_await remoteConfig_.setSettings({.fetchTimeout = 1500ms, .minimumFetchInterval = 12h});
    progress->SetMessage("Fetching from server");
    if (!co_await Fetch(token)) co_return;
    progress->Log(100);
    progress->SetMessage("Preparing server information");
    if (!co_await Activate(token)) co_return;
    progress->Log(100);
  } catch (const std::exception&) {
    if (token.isCancelled()) co_return;
    errorHandler_.FromException(std::current_exception(), {.crashMessage = "Remote config activation failed",
                                                           .errorCode = 103,
                                                           .userMessage = "An error occured. Please try again.",
                                                           .worldId = ""});
    logger_.W("Remote config activation failed.");
  }
}

Task<bool> CloudStage::Fetch(CancelToken token) {
  logger_.I("Attempting to fetch remote config.");
  CancelSource limit = Patience(std::move(token));
  try {
    if (!co_await remoteConfig_.fetch(24h).endedBy(limit.token()).quietly()) co_return false;
    logger_.I("Remote config fetch successful.");
  } catch (const std::exception& failure) {
    logger_.W(
        "Remote config fetch failed. Will use last fetched data or client defaults. Failure reason: {0}. With "
        "Exception: {1}",
        {remoteConfig_.lastFetchFailure(), failure.what()});
  }
  co_return true;
}

Task<bool> CloudStage::Activate(CancelToken token) {
  logger_.I("Attempting to activate fetched remote config data.");
  CancelSource limit = Patience(std::move(token));
  std::optional<bool> hasChanged = co_await remoteConfig_.activate().endedBy(limit.token()).quietly();
  if (!hasChanged.has_value()) co_return false;
  logger_.I("Remote config activation successful.");
  logger_.I("Using remote config from: " + dateText(remoteConfig_.fetchTime()));
  co_return true;
}

}  // namespace ladle::inline startup
