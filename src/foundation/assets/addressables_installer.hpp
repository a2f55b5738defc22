#pragma once
#include "foundation/assets/addressable_asset_loader_system.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::zeph::inline addressables {

/// Makes the back-end without bundles a container's IAssetProvider, where nothing else of the asset layer is wanted.
class ZephAddressablesInstaller final : public Installer {
 public:
  void Install(Container& container) override {
    container.bind<AddressableAssetLoaderSystem>().asInterfaces().atStart();
  }
};

}  // namespace ladle::zeph::inline addressables
