#pragma once
#include "engine/scene/scene_installer.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline installers {

/// The rules of timed offers, which want the world's ShopOffersData.
class ShopOfferInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(ShopOfferInstaller);
};

/// What shows them, which wants the store and their bundles too.
class ShopOfferPopupInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(ShopOfferPopupInstaller);
};

}  // namespace ladle::world::inline installers
