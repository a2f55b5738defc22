/*
 * Each AssetProviderAttribute enters itself in a linked list when it is constructed; the installer
 * later looks one up by its class's full name and lets it bind its back-end. A failed lookup is
 * logged, and the remaining bindings are still made. TrackableAssetProviders made here are entered
 * in AssetConsumers as they are handed out.
 */
#include "foundation/assets/asset_provider_installer.hpp"

#include "foundation/assets/asset_consumers.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline asset_provider {
namespace {

// constinit makes this null before any constructor runs, so attributes in other source files can
// enlist in whatever order they are constructed.
constinit const AssetProviderAttribute* first = nullptr;

}  // namespace

AssetProviderAttribute::AssetProviderAttribute(const std::type_info& type, void (*bind)(Container& container))
    : ValidatorType(type), Bind(bind), next_(first) {
  // The list holds bare addresses, so an attribute has to outlive the lookups.
  first = this;
}

const AssetProviderAttribute* AssetProviderAttribute::Find(const std::string& typeName) {
  const AssetProviderAttribute* one = first;
  while (one && classOf(one->ValidatorType).fullName != typeName) one = one->next_;
  return one;
}

ZephAssetProviderInstaller::ZephAssetProviderInstaller(std::string selectedTypeName)
    : selectedTypeName_(std::move(selectedTypeName)) {}

void ZephAssetProviderInstaller::Install(Container& container) {
  if (auto* backEnd = AssetProviderAttribute::Find(selectedTypeName_))
    backEnd->Bind(container);
  else
    console::error("Failed to bind an asset provider");

  container.bind<AssetConsumers>();
  container.bind<TrackableAssetProvider>()
      .from([](Container& made) {
        auto provider = made.make<TrackableAssetProvider>();
        made.get<AssetConsumers>().Add(made.madeFor(), *provider);
        return provider;
      })
      .as<ITrackableAssetProvider>()
      .anew();
}

}  // namespace ladle::zeph::inline asset_provider
