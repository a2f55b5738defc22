/*
 * Works out what an offer costs and saves, and tells analytics of offers with that price.
 * GetShopOfferElementData asks the store anew at each call, as nothing is kept here, and both
 * reports build on it. The discount and the value factor are computed from the two floats on
 * demand, so data taken before the store has told stays at zero.
 */
#include "game/shop/offers/shop_offer_prices.hpp"

#include <cmath>

#include "game/shop/offers/shop_offer_accessors.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

// Without it a quotient such as 2.9999998 would be rounded down to 2 instead of 3.
constexpr float slip = 0.001f;  // by which a float misses a whole number

int ShopOfferElementData::DiscountPercent() const {
  if (!isSoldForMore || undiscountedPrice <= discountedPrice) return 0;
  // 4.99 instead of 9.99 leaves 100 - 49.95 = 50.05, so 50.
  return saturate<int>(std::floor(100 - discountedPrice / undiscountedPrice * 100 + slip));
}

// The same prices give 9.99 / 4.99 = 2.002, so 2. A discounted price of zero must not become the
// divisor.
int ShopOfferElementData::ValueFactor() const {
  return isSoldForMore && discountedPrice > 0 ? saturate<int>(std::floor(undiscountedPrice / discountedPrice + slip))
                                              : 0;
}

std::string ShopOfferElementData::Cost(Price price) const {
  return toText(Of(price)) + "-" + priceCurrencyIso;
}

ShopOfferElementData ShopOfferShopDataLoaderSystem::GetShopOfferElementData(const ShopOfferAccessor& offer) const {
  auto discounted = store_.priceOf(offer.Definition().discountedProductIdentifier);
  auto undiscounted = store_.priceOf(offer.Definition().undiscountedProductIdentifier);
  // One price without the other is as good as none: the currency stays empty, so IsKnown() is
  // false.
  if (!discounted || !undiscounted) return {};
  return {float(discounted->amount), float(undiscounted->amount), discounted->currencyCode,
          offer.Definition().showInShop};
}

void ShopOfferShopDataLoaderSystem::Report(const ShopOfferAccessor& offer, ShopOfferAnalyticsProgressionState stage,
                                           ShopOfferPlace place, ShopOfferElementData::Price price) const {
  signals_.fire(ShopOfferProgressionEvent(offer.Identifier(), stage, int(place),
                                          price == ShopOfferElementData::Price::Discounted,
                                          GetShopOfferElementData(offer).Cost(price), -1));
}

void ShopOfferShopDataLoaderSystem::ReportClaimedAtOnce(const ShopOfferAccessor& offer) const {
  const std::string& product = offer.Definition().undiscountedProductIdentifier;
  const ShopOfferElementData prices = GetShopOfferElementData(offer);
  signals_.fire(ShopPurchaseHappenedEvent{"ProductID: " + product + ". IsDiscounted: False",
                                          prices.Cost(ShopOfferElementData::Price::Undiscounted), -1});
  signals_.fire(
      ShopPurchaseEvent{product, false, prices.undiscountedPrice, prices.priceCurrencyIso, ShopItemType::Single});
}

}  // namespace ladle::world
