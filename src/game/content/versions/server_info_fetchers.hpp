#pragma once
#include <optional>
#include <string>

#include "foundation/forward.hpp"
#include "game/content/versions/server_info_fetcher.hpp"
#include "game/data/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::versions {

/// Where a fetcher finds its list.
struct ServerInfoSource {
  std::string remoteKey;
  std::optional<std::string> defaultText;  // the program's own
};

/// What the fetchers of players and of developers have in common.
class ServerInfoFetcher : public Lifetime, public IServerInfoFetcher {
 public:
  bool DefaultsWereSet() const override { return defaultsWereSet_; }
  const ServerInfo& Retrieve() const override;
  Task<bool> SetDefaultsAsync() override;
  VersionInfo GetInfoOfVersion(const std::string& versionId) const override;
  std::vector<VersionInfo> GetActiveVersions() const override;
  bool VersionIsValid(const std::string& versionId) const override;
  void ForceDefaultData() override;

 protected:
  struct Wording;
  ServerInfoFetcher(ServerInfoSource source, const Wording& wording, IRemoteConfig& config, zeph::IZephLogger& logger,
                    zeph::IErrorHandler& errors);
  void ReadRemoteConfig();
  virtual void Hold(ServerInfo list) { list_ = std::move(list); }

  const ServerInfoSource source_;
  zeph::IZephLogger& logger_;
  zeph::IErrorHandler& errors_;
  std::optional<ServerInfo> list_;

 private:
  /// Throws JsonError for a text that is no list.
  void Store(const std::string& text);

  const Wording& wording_;
  IRemoteConfig& config_;
  bool defaultsWereSet_ = false;
};

/// Keeps to the releases that are made for this version of the program, and to the list that the session has read
/// first.
class ReleaseServerInfoFetcher final : public ServerInfoFetcher {
 public:
  INJECTED(ReleaseServerInfoFetcher, (ServerInfoSource source, IRemoteConfig& config, zeph::IZephLogger& logger,
                                      zeph::IErrorHandler& errors, SignalBus& bus));

  void Fetch() override;
  VersionInfo GetInfoForBuild(const std::string& clientBuild) override;
  std::vector<VersionInfo> GetSortedInfosForBuild(const std::string& clientBuild) override;
  bool VersionExistsForBuild(const std::string& clientBuild) const override;

 private:
  void Hold(ServerInfo list) override;

  Subscription reloads_;
};

/// Offers the release that the developer has picked, whatever it is made for.
class DevelopServerInfoFetcher final : public ServerInfoFetcher {
 public:
  INJECTED(DevelopServerInfoFetcher, (ServerInfoSource source, IRemoteConfig& config, zeph::IZephLogger& logger,
                                      zeph::IErrorHandler& errors, const SessionInfo& session));

  void Fetch() override { ReadRemoteConfig(); }
  VersionInfo GetInfoForBuild(const std::string& clientBuild) override;
  std::vector<VersionInfo> GetSortedInfosForBuild(const std::string& clientBuild) override;
  bool VersionExistsForBuild(const std::string&) const override { return true; }

 private:
  /// From the list in use, or else from the program's own, which is in use then.
  std::optional<VersionInfo> FindPicked();

  const SessionInfo& session_;
};

}  // namespace ladle::versions
