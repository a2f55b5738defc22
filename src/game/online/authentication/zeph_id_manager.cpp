#include "game/online/authentication/zeph_id_manager.hpp"

#include "engine/device/device.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/files/crypto.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/saves/former_players.hpp"
#include "game/online/authentication/zeph_id_store.hpp"
#include "kernel/waits.hpp"
#include "services/analytics/analytics_service.hpp"
#include "services/crashes/crash_reports.hpp"
#include "services/documents/collections.hpp"
#include "services/documents/document_store.hpp"

namespace ladle::zeph::inline authentication {
namespace {

constexpr const char* field = "zeph-id";
constexpr int saveAttempts = 5;
constexpr double patience = 1, patienceOfPlayer = 5, patienceForAnAccount = 20, patienceOffline = 0.1;

Bytes NewUuid() {
  Bytes uuid = Crypto::RandomBytes(16);
  uuid[6] = (uuid[6] & 0x0f) | 0x40;  // version 4
  uuid[8] = (uuid[8] & 0x3f) | 0x80;
  return uuid;
}

}  // namespace

ZephIDManager::ZephIDManager(IErrorHandler& errorHandler, IZephLogger& logger, IZephIDStore& store,
                             DocumentStore& documents, const Device& device, Preferences& preferences,
                             AnalyticsService& analytics, CrashReporter& crashes)
    : errorHandler_(errorHandler),
      logger_(logger),
      store_(store),
      documents_(documents),
      device_(device),
      preferences_(preferences),
      analytics_(analytics),
      crashes_(crashes) {
  SystemTracker::TrackSystem(*this);
}

std::string ZephIDManager::IdOf(BytesView uuid) {
  return replaceAll(Crypto::ToBase64(uuid), "/", "(");
}

// On the device

Task<bool> ZephIDManager::IsZephIDExistInLocal() {
  co_return (co_await store_.LoadZephID()).has_value();
}

Task<> ZephIDManager::SetZephID() {
  currentZephID_ = (co_await store_.LoadZephID()).value_or("");
}

Task<> ZephIDManager::EraseSavedZephID() {
  logger_.I("Erasing saved ZephID");
  co_await store_.EraseZephID();
  currentZephID_.clear();
}

// Settling it

Task<bool> ZephIDManager::RefreshZephID(CancelToken token, std::string cloudUserId, OverrideLocal overrideLocal,
                                        ForceRemoteData forceRemoteData) {
  if (token.isCancelled()) co_return false;
  logger_.I("Refreshing ZephID");
  std::string candidate = co_await FindCandidate(cloudUserId, overrideLocal);
  if (!cloudUserId.empty() && !token.isCancelled()) {
    // Who has come to another account needs its own id: with one made up here, all that he plays until the next start
    // would be out of reach after it.
    const double limit = overrideLocal == OverrideLocal::No ? patienceForAnAccount : patience;
    std::optional<std::string> remote = co_await GetRemoteZephID(token, cloudUserId, forceRemoteData, limit);
    if (remote && remote->empty()) {
      co_await PushZephID(token, candidate, cloudUserId, patience);
    } else if (remote) {
      logger_.I("Found remote ZephID: " + *remote);
      candidate = *remote;
    }
  }
  if (token.isCancelled()) co_return false;  // a candidate that the cloud was not asked about must not stay
  co_await store_.SaveZephID(candidate);
  analytics_.setUserId(candidate);
  crashes_.setKey("UserId", candidate);
  currentZephID_ = std::move(candidate);
  co_return true;
}

Task<std::string> ZephIDManager::FindCandidate(std::string cloudUserId, OverrideLocal overrideLocal) {
  const bool isOverridden = overrideLocal == OverrideLocal::Yes;
  std::string candidate = cloudUserId;
  if (!isOverridden) candidate = (co_await store_.LoadZephID()).value_or("");
  if (!candidate.empty()) {
    logger_.I((isOverridden ? "Overriding ZephID with CloudID: " : "Found ZephID: ") + candidate);
    co_return candidate;
  }
  candidate = cloudUserId.empty() ? IdOf(NewUuid()) : cloudUserId;
  logger_.I("Generated ZephID: " + candidate);
  co_return candidate;
}

Task<> ZephIDManager::PushLocalZephID(CancelToken token, std::string cloudUserId, std::string zephIdToUse,
                                      WhoWaits whoWaits) {
  currentZephID_ = zephIdToUse;
  if (cloudUserId.empty()) co_return;
  const double limit = whoWaits == WhoWaits::Player ? patienceOfPlayer : patience;
  std::optional<std::string> remote = co_await GetRemoteZephID(token, cloudUserId, ForceRemoteData::No, limit);
  if (!remote) co_return;
  if (remote->empty() && zephIdToUse.empty()) co_return;
  if (remote->empty()) co_return co_await PushZephID(token, zephIdToUse, cloudUserId, limit);
  logger_.I("Getting Remote ZephID field.");
  if (*remote != zephIdToUse) co_await TakeRemoteZephID(*remote, cloudUserId);
}

/// A device that cannot keep it plays with it all the same, and is told again at its next start.
Task<> ZephIDManager::TakeRemoteZephID(std::string remoteId, std::string cloudUserId) {
  if (ZephIDValid()) FormerPlayers::Rename(preferences_, currentZephID_, cloudUserId);
  for (int attempt = 0; attempt < saveAttempts; ++attempt) {
    if (co_await store_.SaveZephID(remoteId)) {
      store_.Disown(currentZephID_);
      break;
    }
    logger_.W("Can't Save ZephID Trying Again");
    co_await seconds(0.2, TimeKind::Real);
  }
  currentZephID_ = std::move(remoteId);
}

// In the cloud

CancelSource ZephIDManager::Within(double seconds, CancelToken token) const {
  CancelSource limit{std::move(token)};
  limit.cancelAfter(device_.isOnline() ? seconds : patienceOffline, TimeKind::Real);
  return limit;
}

Task<std::optional<std::string>> ZephIDManager::GetRemoteZephID(CancelToken token, std::string cloudUserId,
                                                                ForceRemoteData retry, double seconds) {
  logger_.I("Checking for remote ZephID");
  while (true) {
    logger_.I("Getting ZephID from Remote");
    std::optional<DocumentSnapshot> snapshot;
    const char* complaint = "Getting zephid failed with timeout. Will try again.";
    try {
      CancelSource limit = Within(seconds, token);
      snapshot = co_await documents_.get(collections::playerIds, cloudUserId).endedBy(limit.token()).quietly();
      logger_.I("ZephID Get. Timeout: {0}. Snapshot: {1}", {!snapshot, snapshot ? toText(snapshot->exists) : ""});
    } catch (const std::exception&) {
      logger_.W("Getting ZephID Exception Catch");
      complaint = "Getting zephid failed. Will try again.";
    }
    if (token.isCancelled()) co_return std::nullopt;
    if (snapshot) co_return latestZephIDPushedToRemote_ = snapshot->fields[field].text();
    if (retry == ForceRemoteData::No) co_return std::nullopt;
    logger_.W(complaint);
    co_await errorHandler_.AlertNoConnection().endedBy(token).quietly();
  }
}

Task<> ZephIDManager::PushZephID(CancelToken token, std::string zephId, std::string cloudUserId, double seconds) {
  logger_.I("Remote ZephID not found");
  logger_.I("Pushing the ZephID <b>" + zephId + "</b> to cloud user <b>" + cloudUserId + "</b>");
  JsonNode document = JsonNode::object();
  document.set(field, zephId);
  try {
    CancelSource limit = Within(seconds, token);
    if (co_await documents_.set(collections::playerIds, cloudUserId, std::move(document))
            .endedBy(limit.token())
            .quietly()) {
      logger_.I("Pushed ZephID <b>" + zephId + "</b> to remote for cloud user <b>" + cloudUserId + "</b>");
      latestZephIDPushedToRemote_ = std::move(zephId);
      co_return;
    }
    if (token.isCancelled()) co_return;
    logger_.I("Pushing ZephID timed out.");
  } catch (const std::exception& failure) {
    logger_.I("Pushing ZephID failed: {0}", {failure.what()});
  }
  constexpr const char* text = "Timed out when pushing ZephID to remote";
  errorHandler_.FromException(std::make_exception_ptr(ZephIDException(text, 0)), {.crashMessage = text, .worldId = ""});
}

UnitSystemData ZephIDManager::GetSystemData() {
  auto stateOf = [](bool isWell) { return isWell ? State::Functional : State::Error; };
  return UnitSystemData::Functional(
      "ZephIDManager",
      {{stateOf(ZephIDValid()), "ZephID Generated", currentZephID_, {}},
       {stateOf(IsKnownToCloud()), "ZephID Pushed To remote", "Latest on remote: " + latestZephIDPushedToRemote_, {}}});
}

}  // namespace ladle::zeph::inline authentication
