#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline asset_provider {

/// Brings an icon of the content to the picture beside it, such as ShopIcons[Gem], and holds it as long as the object
/// is active. A plain name such as Gem is shown at once, and an empty one shows nothing.
class AssetIcon final : public Component {
 public:
  const std::string& Icon() const { return icon_; }
  /// An empty name takes the picture away.
  void SetIcon(std::string name);

 private:
  DESCRIBED(AssetIcon);
  void enabled() override;
  void disabled() override;
  Task<> Show(std::string previous);
  void Put(const std::string& name);

  std::string icon_;
  Owned<ITrackableAssetProvider> assets_;
  WANTS(AssetIcon, assets_);
};

}  // namespace ladle::zeph::inline asset_provider
