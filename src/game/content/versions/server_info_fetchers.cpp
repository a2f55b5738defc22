#include "game/content/versions/server_info_fetchers.hpp"

#include <algorithm>

#include "foundation/errors/errors.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/content/versions/version.hpp"
#include "game/data/session_info.hpp"
#include "kernel/json.hpp"
#include "kernel/signals.hpp"
#include "services/config/remote_config.hpp"

namespace ladle::versions {

using zeph::ErrorReport;

struct ServerInfoFetcher::Wording {
  const char *fromRemote, *fromDefaults, *noDefault;
  ErrorReport missing, faulted;

  static const Wording release, development;
};

const ServerInfoFetcher::Wording ServerInfoFetcher::Wording::release{
    "Using server info from remote config.",
    "Using server info from defaults.",
    "Default server info missing",
    {"ServerInfo couldn't be found", 106, true,
     "Unstable internet connection. Please try again with a stable internet connection", "null", true},
    {"ServerInfo json is faulted. Couldn't cast to object", 107, true, "An error occurred. Please try again later.",
     "null", true}};

const ServerInfoFetcher::Wording ServerInfoFetcher::Wording::development{
    "Using def server info from remote config.",
    "Using dev server info from defaults.",
    "Default dev server info missing",
    {"Dev ServerInfo couldn't be found", 106, true, "Couldn't access version info. Please try again.", ""},
    {"Dev ServerInfo json is faulted. Couldn't cast to object", 107, true,
     "Couldn't access version info. Please try again.", ""}};

ServerInfoFetcher::ServerInfoFetcher(ServerInfoSource source, const Wording& wording, IRemoteConfig& config,
                                     zeph::IZephLogger& logger, zeph::IErrorHandler& errors)
    : source_(std::move(source)), logger_(logger), errors_(errors), wording_(wording), config_(config) {}

Task<bool> ServerInfoFetcher::SetDefaultsAsync() {
  if (!source_.defaultText) {
    errors_.FromError({.crashMessage = wording_.noDefault, .errorCode = 105, .worldId = ""});
    co_return false;
  }
  if (defaultsWereSet_) co_return true;
  try {
    IRemoteConfig::Values defaults{{source_.remoteKey, *source_.defaultText}};
    co_await config_.setDefaults(std::move(defaults));
    defaultsWereSet_ = true;
  } catch (const std::exception&) {
    errors_.FromException(std::current_exception(),
                          {.crashMessage = "Setting remote config defaults failed.", .errorCode = 110, .worldId = ""});
  }
  co_return defaultsWereSet_;
}

void ServerInfoFetcher::ReadRemoteConfig() {
  const ConfigValue value = config_.value(source_.remoteKey);
  if (!value.exists()) return errors_.FromError(wording_.missing);
  logger_.I(value.source == ConfigValue::Source::Remote ? wording_.fromRemote : wording_.fromDefaults);
  try {
    Store(value.text);
  } catch (const JsonError&) {  // whoever wrote it hears of it; the text would keep everybody out until the next one
    errors_.FromException(std::current_exception(),
                          {.crashMessage = wording_.faulted.crashMessage, .errorCode = 107, .worldId = ""});
    ForceDefaultData();
  }
}

void ServerInfoFetcher::ForceDefaultData() {
  try {
    Store(source_.defaultText.value_or(""));
  } catch (const JsonError&) {
    errors_.FromException(std::current_exception(), wording_.faulted);
  }
}

void ServerInfoFetcher::Store(const std::string& text) {
  ServerInfo list;
  for (auto& problem : fromJson(list, JsonNode::parse(text, source_.remoteKey))) logger_.W(problem);
  Hold(std::move(list));
}

const ServerInfo& ServerInfoFetcher::Retrieve() const {
  if (!list_) throw NoServerInfo();
  return *list_;
}

std::vector<VersionInfo> ServerInfoFetcher::GetActiveVersions() const {
  return list_ ? list_->versions : std::vector<VersionInfo>();
}

bool ServerInfoFetcher::VersionIsValid(const std::string& versionId) const {
  return std::ranges::count(Retrieve().versions, versionId, &VersionInfo::versionNumber) > 0;
}

VersionInfo ServerInfoFetcher::GetInfoOfVersion(const std::string& versionId) const {
  if (!VersionIsValid(versionId)) throw std::out_of_range("There is no version " + versionId);
  return *std::ranges::find(list_->versions, versionId, &VersionInfo::versionNumber);
}

// Players

ReleaseServerInfoFetcher::ReleaseServerInfoFetcher(ServerInfoSource source, IRemoteConfig& config,
                                                   zeph::IZephLogger& logger, zeph::IErrorHandler& errors,
                                                   SignalBus& bus)
    : ServerInfoFetcher(std::move(source), Wording::release, config, logger, errors),
      reloads_(bus.on<zeph::SessionReloadStarted>([this](auto&) { list_.reset(); })) {}

void ReleaseServerInfoFetcher::Fetch() {
  if (list_) return;
  logger_.I("Fetching from remote server info: <b>" + source_.remoteKey + "</b>");
  ReadRemoteConfig();
}

void ReleaseServerInfoFetcher::Hold(ServerInfo list) {
  std::erase_if(list.versions, [](auto& one) { return !Version::IsValid(one.versionNumber); });
  ServerInfoFetcher::Hold(std::move(list));
}

bool ReleaseServerInfoFetcher::VersionExistsForBuild(const std::string& clientBuild) const {
  return std::ranges::count(Retrieve().versions, clientBuild, &VersionInfo::GetClientBuild) > 0;
}

std::vector<VersionInfo> ReleaseServerInfoFetcher::GetSortedInfosForBuild(const std::string& clientBuild) {
  std::vector<VersionInfo> fitting = Retrieve().versions;
  std::erase_if(fitting, [&](auto& one) { return one.GetClientBuild() != clientBuild; });
  std::ranges::stable_sort(fitting, std::greater(), [](auto& one) { return *Version::Parse(one.versionNumber); });
  return fitting;
}

VersionInfo ReleaseServerInfoFetcher::GetInfoForBuild(const std::string& clientBuild) {
  if (VersionExistsForBuild(clientBuild)) return GetSortedInfosForBuild(clientBuild).front();
  errors_.FromError({"Requested version info for an invalid build. Check if valid first.", 108, true,
                     "An error occured. Please try again later.", "null", true});
  return {};
}

// Developers

DevelopServerInfoFetcher::DevelopServerInfoFetcher(ServerInfoSource source, IRemoteConfig& config,
                                                   zeph::IZephLogger& logger, zeph::IErrorHandler& errors,
                                                   const SessionInfo& session)
    : ServerInfoFetcher(std::move(source), Wording::development, config, logger, errors), session_(session) {
  list_.emplace();
}

std::optional<VersionInfo> DevelopServerInfoFetcher::FindPicked() {
  const std::string& picked = session_.ForcedVersionIfDevelopment;
  if (!VersionIsValid(picked)) ForceDefaultData();
  return VersionIsValid(picked) ? std::optional(GetInfoOfVersion(picked)) : std::nullopt;
}

std::vector<VersionInfo> DevelopServerInfoFetcher::GetSortedInfosForBuild(const std::string&) {
  if (auto picked = FindPicked()) return {*picked};
  std::vector<VersionInfo> all = GetActiveVersions();
  std::ranges::sort(all, std::greater(), &VersionInfo::versionNumber);
  return all;
}

VersionInfo DevelopServerInfoFetcher::GetInfoForBuild(const std::string&) {
  if (auto picked = FindPicked()) return *picked;
  errors_.FromError({"Invalid version code for development mode. Please check.", 109, true,
                     "Your client is in development mode, contact support if you're not a developer.", ""});
  return {};
}

}  // namespace ladle::versions
