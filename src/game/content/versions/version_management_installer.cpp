/*
 * Binds what the project needs to choose a release and to load its data. The fetcher for the list
 * of releases depends on the kind of build, so it is made by a function that gets the session and
 * the schemas from the container. The data folder and the two keys are passed on from the device
 * and the settings.
 */
#include "game/content/versions/version_management_installer.hpp"

#include "engine/device/device.hpp"
#include "foundation/manifests/manifest_installer.hpp"
#include "foundation/manifests/manifested_versioning_manager.hpp"
#include "game/content/schemas/data_loader_manager.hpp"
#include "game/content/schemas/manifest_error_reporter.hpp"
#include "game/content/schemas/schemas.hpp"
#include "game/content/versions/data_download_manager.hpp"
#include "game/content/versions/server_info_fetchers.hpp"
#include "game/data/session_info.hpp"

namespace ladle::versions {

static Owned<IServerInfoFetcher> makeFetcher(Container& project, const VersionSettings& settings) {
  auto source = [&](const std::string& key) {
    return ServerInfoSource{key, project.get<Schemas>().Build().ServerInfoText()};
  };
  const auto& session = project.get<const SessionInfo>();
  // Asked before the test release, so a build that is both takes the development list.
  if (session.IsDevelopmentBuild())
    return project.make<DevelopServerInfoFetcher>(source(settings.remoteKeyForDevelopmentServerInfo));
  return project.make<ReleaseServerInfoFetcher>(source(
      session.IsTestRelease() ? settings.remoteKeyForTestReleaseServerInfo : settings.remoteKeyForReleaseServerInfo));
}

void VersionManagementInstaller::Install(Container& container) {
  container.install<zeph::ZephManifestedVersioningInstaller>(device_.dataFolder(), settings_.indexKey);
  container.bind<Schemas>().given(settings_.cacheKey);
  container.bind<ManifestErrorReporter>();
  container.bind<DataLoaderManager>().as<IDataLoaderManager, DataLoaderManager>();
  // The settings are captured by value, so the function does not need this installer to be alive
  // when it is called.
  container.bind<IServerInfoFetcher>().from(
      [settings = settings_](Container& project) { return makeFetcher(project, settings); });
  container.bind<DataDownloadManager>().as<IDataDownloadManager, DataDownloadManager>();
}

}  // namespace ladle::versions
