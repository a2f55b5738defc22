// Newer releases of the game's data.
#include <algorithm>

#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/content/versions/server_info.hpp"
#include "game/content/versions/version.hpp"
#include "game/content/versions/version_management_installer.hpp"
#include "services/config/local_remote_config.hpp"
#include "services/publishing/data_release.hpp"

namespace ladle {
namespace {

using namespace versions;

// Reads the release's JSON entry into the type that the game's list holds. Problems in the reading
// are dropped, not reported.
VersionInfo entryOf(const DataRelease& release) {
  VersionInfo entry;
  static_cast<void>(fromJson(entry, release.entry()));
  return entry;
}

/// "1.000002" where the newest is 1.000001.
std::string numberAfter(const ServerInfo& list) {
  Version newest;
  // A number that cannot be parsed counts as a default Version and so never becomes the newest.
  for (auto& one : list.versions) newest = std::max(newest, Version::Parse(one.versionNumber).value_or(Version()));
  ++newest.GeneralVersion.second;
  const std::string text = newest.ToString();
  // Cuts the text before its first "d"; without one, find gives npos and the whole text stays.
  return text.substr(0, text.find('d'));
}

/// Lays the game's own data, with the files of the folder's "data" over it, into the cloud as its newest release.
void publish(Driver& driver, Words& words, JsonNode& answer) {
  Content changes({words.next("FOLDER")});
  // Checked before anything is written or published, so a refused folder leaves the cloud as it
  // was.
  if (!DataRelease::hasPlainFiles(changes)) throw Command::Failure("the folder has no \"data/<block>/<unit>.json\"");
  Container& project = driver.host().container();
  auto& config = project.get<LocalRemoteConfig>();
  const VersionSettings keys;

  DataRelease release(driver.host().content());
  // The list starts with the entry of the data that the host runs with, and the published list is
  // then read over it. numberAfter needs both steps done.
  ServerInfo list{{entryOf(release)}};
  static_cast<void>(fromJson(list, config.published()[keys.remoteKeyForReleaseServerInfo]));
  release.layOver(changes);
  release.setNumber(numberAfter(list));
  const std::filesystem::path cloud = project.get<Device>().dataFolder() + "/cloud";
  // The files are written before the list is published, so the list does not name a release whose
  // files are still to come.
  release.write(DataLayout::Place::Cloud, cloud / project.get<zeph::BucketRegionProvider>().DefaultAddress());

  // The entry is taken again here because setNumber has changed the release since the first one
  // was made.
  list.versions.push_back(entryOf(release));
  for (auto& key : {keys.remoteKeyForReleaseServerInfo, keys.remoteKeyForTestReleaseServerInfo,
                    keys.remoteKeyForDevelopmentServerInfo})
    config.publish(key, JsonNode::parse(toJson(list)));
  answer.set("version", list.versions.back().versionNumber);
}

void version(Driver& driver, Words&, JsonNode& answer) {
  // Comes from the preferences on the device, not from the list that `publish` extends.
  answer.set("version", driver.host().container().get<Preferences>().text("latestVersion"));
}

const Commands commands{
    {"publish", "FOLDER", publish},
    {"version", "", version},
};

}  // namespace
}  // namespace ladle
