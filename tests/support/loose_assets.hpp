#pragma once
#include "engine/bundles/bundle_system.hpp"
#include "foundation/assets/asset_provider_installer.hpp"
#include "foundation/assets/bundle_installer.hpp"
#include "kernel/injection/container.hpp"
#include "support/recording_logger.hpp"

namespace ladle {

/// Offers asset providers for what lies loose in the content's folders. Content, Prefabs and Stage must be bound.
inline void installLooseAssets(Container& container) {
  container.bind<RecordingLogger>().as<zeph::IZephLogger>();
  container.install<zeph::BundleInstaller>("", "");
  container.install<zeph::ZephAssetProviderInstaller>("ZephPlugins.ZephPacksLoader.PacksAssetProvider");
  container.get<BundleSystem>().initialize({}, "", BundleSystem::Reload::No);
}

}  // namespace ladle
