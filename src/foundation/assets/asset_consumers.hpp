#pragma once
#include <string>
#include <vector>

#include "foundation/assets/trackable_asset_provider.hpp"

namespace ladle::zeph::inline asset_provider {

/// Everybody who was given an asset provider of his own, to find out who holds on to what.
class AssetConsumers {
 public:
  void Add(std::string name, const TrackableAssetProvider& provider) {
    std::erase_if(all_, [](const Consumer& one) { return !one.provider; });
    all_.push_back({std::move(name), provider});
  }

  struct Holding {
    std::string consumer;  // the class
    std::vector<std::pair<std::string, std::int32_t>> addresses;
  };
  /// Only those who are there and hold something.
  std::vector<Holding> Holdings() const {
    std::vector<Holding> holdings;
    for (const Consumer& one : all_) {
      if (!one.provider) continue;
      if (auto held = one.provider->Held(); !held.empty()) holdings.push_back({one.name, std::move(held)});
    }
    return holdings;
  }

 private:
  struct Consumer {
    std::string name;
    Ref<const TrackableAssetProvider> provider;
  };
  std::vector<Consumer> all_;
};

}  // namespace ladle::zeph::inline asset_provider
