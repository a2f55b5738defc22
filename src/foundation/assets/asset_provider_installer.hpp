#pragma once
#include <string>
#include <typeinfo>

#include "foundation/assets/asset_provider.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::zeph::inline asset_provider {

/// Offers a back-end to the installer, from the back-end's own source:
///
///   const AssetProviderAttribute offered = AssetProviderAttribute::Of<PacksAssetProvider>();
class AssetProviderAttribute {
 public:
  template <class BackEnd>
  static AssetProviderAttribute Of() {
    return {typeid(BackEnd),
            [](Container& container) { container.bind<BackEnd>().template as<IAssetProvider>().atStart(); }};
  }
  AssetProviderAttribute(const AssetProviderAttribute&) = delete;

  /// nullptr when no back-end has this full name.
  static const AssetProviderAttribute* Find(const std::string& typeName);

  const std::type_info& ValidatorType;
  void (*const Bind)(Container& container);

 private:
  AssetProviderAttribute(const std::type_info& type, void (*bind)(Container& container));
  const AssetProviderAttribute* next_;
};

/// Gives the game its one IAssetProvider, a back-end named by its class, and each consumer an ITrackableAssetProvider
/// of his own. AssetConsumers knows them all.
class ZephAssetProviderInstaller final : public Installer {
 public:
  INJECTED(ZephAssetProviderInstaller, (std::string selectedTypeName));
  void Install(Container& container) override;

 private:
  std::string selectedTypeName_;
};

}  // namespace ladle::zeph::inline asset_provider
