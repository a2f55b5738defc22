#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "foundation/region/bucket_region_provider.hpp"
#include "game/world_core/interfaces/shop_offer_world_manager.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::universe {

/// What is on the device needs no network, and what needs one comes as soon as it is there. Failures go to the log
/// only.
class ShopOfferWorldManager final : public IShopOfferWorldManager, public Lifetime {
 public:
  INJECTED(ShopOfferWorldManager,
           (zeph::IErrorHandler & errors, zeph::IAssetProvider& assets, zeph::IZephLogger& logger,
            zeph::IAuthenticationManager& authentication, zeph::BucketRegionProvider& region, const Device& device))
      : errors_(errors),
        assets_(assets),
        logger_(logger),
        authentication_(authentication),
        region_(region),
        device_(device) {}

  bool IsShopOfferBundlesReady(const std::string& world) const override { return readyWorlds_.contains(world); }
  Task<bool> Load(CancelToken token, std::string world) override;
  Event<>& BundlesLoaded() override { return loaded_; }

 private:
  std::vector<std::string> GroupsOf(const std::string& world) const;
  Task<bool> Download(CancelToken token, std::string world);
  Task<bool> ReachTheCloud(CancelToken token);
  Task<> LoadWithNetwork();

  zeph::IErrorHandler& errors_;
  zeph::IAssetProvider& assets_;
  zeph::IZephLogger& logger_;
  zeph::IAuthenticationManager& authentication_;
  zeph::BucketRegionProvider& region_;
  const Device& device_;

  std::set<std::string> readyWorlds_;
  bool isDownloading_ = false, awaitsNetwork_ = false;
  std::string latestWorld_;
  Event<> loaded_;
};

}  // namespace ladle::universe
