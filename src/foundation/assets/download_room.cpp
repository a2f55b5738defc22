/*
 * Compares what a bundle group still has to fetch with the free space on the device.
 */
#include "foundation/assets/download_room.hpp"

#include "engine/device/device.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/files/disk_space.hpp"

namespace ladle::zeph::inline asset_provider {

bool LacksRoomFor(const std::string& bundleGroup, IAssetProvider& assets, const Device& device) {
  const auto group = assets.GetDownloadInformationOfBundleGroup(bundleGroup);
  // With 300 bytes in total and 100 fetched, 200 are missing and room for 400 is asked for.
  const std::int64_t missing = group.totalBytes - group.downloadedBytes;
  return (missing > 0 && !device.hasRoomFor(2 * missing)) || IsDiskFull(device.dataFolder());
}

}  // namespace ladle::zeph::inline asset_provider
