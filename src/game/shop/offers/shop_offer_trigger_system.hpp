#pragma once
#include "game/shop/offers/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// Triggers each offer at the signals that it names. Whether one that the player has had may come again is decided when
/// the world loads.
class ShopOfferTriggerSystem final : public IInitializable, public IDisposable {
 public:
  INJECTED(ShopOfferTriggerSystem,
           (const ShopOfferContextAccessor& offers, ShopOfferManager& manager, SignalBus& signals))
      : offers_(offers), manager_(manager), signals_(signals) {}

  void Initialize() override;
  void Dispose() override { following_ = {}; }

 private:
  const ShopOfferContextAccessor& offers_;
  ShopOfferManager& manager_;
  SignalBus& signals_;
  Subscriptions following_;
};

}  // namespace ladle::world::inline systems
