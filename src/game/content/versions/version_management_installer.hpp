#pragma once
#include <string>
#include <utility>

#include "engine/forward.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::versions {

struct VersionSettings {
  // Where the remote configuration has the list of releases for each kind of build
  std::string remoteKeyForReleaseServerInfo = "server_info";
  std::string remoteKeyForTestReleaseServerInfo = "server_info_test";
  std::string remoteKeyForDevelopmentServerInfo = "server_info_development";
  // 32 bytes each, in Base64. With another key a device fetches again what it has cached.
  std::string cacheKey = "/1v2Ksce+UccgGPQpReKF4iHDG1PJGnOG6O/cPb7X98=";
  std::string indexKey = "eZ5F/fTbkMocB2xrBbqQ2b+kdQRs29hlllYUgDla3uc=";
};

/// Offers the data loaders, the list of releases and the stage that chooses one, for the project's container.
class VersionManagementInstaller final : public Installer {
 public:
  INJECTED(VersionManagementInstaller, (VersionSettings settings, const Device& device))
      : settings_(std::move(settings)), device_(device) {}
  void Install(Container& container) override;

 private:
  VersionSettings settings_;
  const Device& device_;
};

}  // namespace ladle::versions
