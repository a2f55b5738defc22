#pragma once
#include <string>

#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::universe {

/// Brings the art of the shop's offers to the device: one group of bundles that all worlds share, and one of each world
/// that has art of its own. A world is played without waiting for them.
class IShopOfferWorldManager {
 public:
  static constexpr const char* ShopOffersBundleGroupName = "ShopOffersCommon";
  virtual ~IShopOfferWorldManager() = default;

  virtual bool IsShopOfferBundlesReady(const std::string& worldIdentifier) const = 0;
  /// Whether they are ready now. If not, a later call tries again.
  virtual Task<bool> Load(CancelToken token, std::string worldIdentifier) = 0;
  /// Those of some world have become ready.
  virtual Event<>& BundlesLoaded() = 0;

  /// The player has had his one reminder of a running offer.
  bool OfferedInThisSession = false;
};

}  // namespace ladle::universe
