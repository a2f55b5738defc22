#pragma once
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "foundation/region/bucket_region_provider.hpp"

namespace ladle::zeph::inline util {

/// What is reported when the provider's own attempt has failed, and when it still has only the device's manifest.
inline constexpr const char* AssetProviderFailedText = "Initialization of asset provider failed";
inline constexpr const char* NoRemoteManifestText = "Getting Remote Manifest Failed While Changing World";

/// Lets a provider that knows only the device's bundles ask the closest bucket for the cloud's. If somebody else is at
/// it already, that is waited for. False when its own attempt has failed; whether the cloud has answered is told by
/// IsUsingLocalManifest() afterwards. It ends with its owner.
Task<bool> FetchRemoteManifest(const Lifetime& owner, IAssetProvider& assets, BucketRegionProvider& region,
                               IZephLogger& logger, DownloadCallback onDownloaded, CancelToken token);

}  // namespace ladle::zeph::inline util
