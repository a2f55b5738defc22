#include "foundation/region/remote_manifest.hpp"

#include "foundation/logging/logger.hpp"

namespace ladle::zeph::inline util {

Task<bool> FetchRemoteManifest(const Lifetime&, IAssetProvider& assets, BucketRegionProvider& region,
                               IZephLogger& logger, DownloadCallback onDownloaded, CancelToken token) {
  // The region is chosen for the whole run, so whoever gives up does not stop the question.
  const std::string bucket = co_await region.GetAsync().endedBy(token);
  token.throwIfCancelled();
  logger.I("Provided Region URL is: " + bucket);
  auto tracker = assets.Initialize("", std::move(onDownloaded), false, BucketRegionProvider::BundleFolder(bucket));
  if (!tracker) {
    co_await assets.WaitForInitializationComplete(token);
    co_return true;
  }
  co_await tracker->GetAwaiter(token);
  co_return tracker->Success();
}

}  // namespace ladle::zeph::inline util
