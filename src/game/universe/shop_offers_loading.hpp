#pragma once
#include <memory>
#include <string>

#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::inline data {
class ShopOffersData;
}

namespace ladle::universe {

/// The third step of a world's load: its copy of the shop's offers, with those that the universe's data puts in the
/// place of others. One can play without offers, so what cannot be had is logged and left out.
class ShopOffersLoading final : public Lifetime {
 public:
  INJECTED(ShopOffersLoading, (Owned<zeph::ITrackableAssetProvider> assets, zeph::IZephLogger& logger))
      : assets_(std::move(assets)), logger_(logger) {}

  Task<std::shared_ptr<const ShopOffersData>> Load(std::shared_ptr<const UniverseData> universe, CancelToken token);

 private:
  ShopOffersData Template();
  /// Gives the asset back, so that a world holds nothing of the bundles for its offers.
  template <class T>
  std::shared_ptr<const T> CopyOf(const std::string& address, zeph::Asset<T> asset);

  Owned<zeph::ITrackableAssetProvider> assets_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::universe
