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
  bool isSoldForMore = false;  // whoever comes too late for the discount pays the other price in the shop

  bool IsKnown() const { return !priceCurrencyIso.empty(); }
  float Of(Price price) const { return price == Price::Discounted ? discountedPrice : undiscountedPrice; }
  /// What he saves, and how many times its price it is worth. Both are rounded down, and 0 where nobody pays more.
  int DiscountPercent() const;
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
  /// What is claimed without a screen counts as a pack too. Its money is told of as that of all others.
  void ReportClaimedAtOnce(const ShopOfferAccessor& offer) const;

 private:
  Store& store_;
  SignalBus& signals_;
};

}  // namespace systems

}  // namespace ladle::world
