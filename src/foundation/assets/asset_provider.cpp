/*
 * Decides whether a download has moved on enough between two samples, and builds the messages of
 * the asset layer's exceptions.
 */
#include "foundation/assets/asset_provider.hpp"

#include "engine/bundles/bundle_system.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline asset_provider {

CLASS_SPACE("ZephPlugins.ZephAssetProvider")

bool BundleGroupDownloadInformation::IsWellAheadOf(const BundleGroupDownloadInformation& before) const {
  // Compares the bytes gained since the earlier sample with a least amount derived from what was
  // still to come then. With 40 of 100 bytes before and 55 now, the gain of 15 is held against
  // leastOf(60); an equal gain is enough.
  return downloadedBytes - before.downloadedBytes >= BundleSystem::leastOf(before.totalBytes - before.downloadedBytes);
}

UnsupportedAssetProviderMethodException::UnsupportedAssetProviderMethodException(std::string_view methodName,
                                                                                 std::string_view callerName)
    : std::logic_error("The method '" + std::string(methodName) + "' is not supported for the asset provider system '" +
                       std::string(callerName) + "'") {}

// Puts the name of the asset's class in angle brackets after the method and leaves the rest of the
// sentence to the constructor above, so both kinds of refusal read alike.
UnsupportedAssetProviderMethodException::UnsupportedAssetProviderMethodException(std::string_view methodName,
                                                                                 const AssetKind& kind,
                                                                                 std::string_view callerName)
    : UnsupportedAssetProviderMethodException(
          std::string(methodName) + "<" + std::string(classOf(*kind.type).name) + ">", callerName) {}

AssetProviderException::AssetProviderException(std::string_view errorMessage, std::int32_t errorCode)
    : ComponentException("AssetProivder", errorMessage, errorCode) {}

}  // namespace ladle::zeph::inline asset_provider
