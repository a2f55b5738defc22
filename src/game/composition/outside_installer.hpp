#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/container.hpp"
#include "services/cloud/cloud_storage.hpp"

namespace ladle {

/// The content "outside.json": where the game finds what lies outside of the device. What has no address is played by a
/// stand-in on the device itself.
struct OutsideSettings {
  std::string geolocation;  // "http://...", without a slash at the end
  std::string storePage;
  std::string supportMail;
  std::vector<std::string> pictureHosts;  // of the web, where players' pictures may lie; the cloud always may have them
  std::string pushAppId;
  zeph::RegionBuckets buckets;
  CloudStorage::Line cloud;  // what the line to the stand-in is like
  DESCRIBED(OutsideSettings);
};

/// Offers what the game asks of the world outside.
class OutsideInstaller final : public Installer {
 public:
  /// `bundles`: the folder with the cloud's bundles; empty where the content lies loose.
  /// `accounts`: that with the accounts and their documents; empty for the data folder's own.
  INJECTED(OutsideInstaller, (Content & content, Device& device, std::string bundles, std::string accounts));
  void Install(Container& container) override;

 private:
  Content& content_;
  Device& device_;
  std::string bundles_, accounts_;
};

}  // namespace ladle
