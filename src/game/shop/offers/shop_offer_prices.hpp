#pragma once
#include <functional>
#include <string>

#include "game/shop/offers/forward.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/store/store.hpp"

namespace ladle::world {

/// What an offer costs. All is zero and empty until the store has told.
struct ShopOfferElementData {
  enum class Price { Discounted, Undiscounted };
  float discountedPrice = 0, undiscountedPrice = 0;
  std::string priceCurrencyIso{};

  bool IsKnown() const { return !priceCurrencyIso.empty(); }
  float Of(Price price) const { return price == Price::Discounted ? discountedPrice : undiscountedPrice; }
  /// Rounded up.
  int DiscountPercent() const;
  /// How many times its price it is worth.
  int ValueFactor() const;
  /// For analytics: "4.99-USD".
  std::string Cost(Price price) const;
};

/// Where the player meets an offer, as analytics count it.
enum class ShopOfferPlace { Popup, Shop };

inline namespace systems {

/// The offers' prices, and what analytics hear of an offer with them.
class ShopOfferShopDataLoaderSystem final {
 public:
  INJECTED(ShopOfferShopDataLoaderSystem, (Store & store, SignalBus& signals)) : store_(store), signals_(signals) {}

  ShopOfferElementData GetShopOfferElementData(const ShopOfferAccessor& offer) const;
  /// May call back at once, or never.
  Subscription WhenLoaded(std::function<void()> callback) { return store_.whenPricesAreReady(std::move(callback)); }

  void Report(const ShopOfferAccessor& offer, ShopOfferAnalyticsProgressionState stage,
              ShopOfferPlace place = ShopOfferPlace::Popup,
              ShopOfferElementData::Price price = ShopOfferElementData::Price::Discounted) const;

 private:
  Store& store_;
  SignalBus& signals_;
};

}  // namespace systems

}  // namespace ladle::world
