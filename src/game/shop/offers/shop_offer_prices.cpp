#include "game/shop/offers/shop_offer_prices.hpp"

#include <cmath>

#include "game/shop/offers/shop_offer_accessors.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

int ShopOfferElementData::DiscountPercent() const {
  return undiscountedPrice > 0 ? saturate<int>(std::ceil(100 - discountedPrice / undiscountedPrice * 100)) : 85;
}

int ShopOfferElementData::ValueFactor() const {
  return discountedPrice > 0 ? saturate<int>(std::nearbyint(undiscountedPrice / discountedPrice)) : 2;
}

std::string ShopOfferElementData::Cost(Price price) const {
  return toText(Of(price)) + "-" + priceCurrencyIso;
}

ShopOfferElementData ShopOfferShopDataLoaderSystem::GetShopOfferElementData(const ShopOfferAccessor& offer) const {
  auto discounted = store_.priceOf(offer.Definition().discountedProductIdentifier);
  auto undiscounted = store_.priceOf(offer.Definition().undiscountedProductIdentifier);
  if (!discounted || !undiscounted) return {};
  return {float(discounted->amount), float(undiscounted->amount), discounted->currencyCode};
}

void ShopOfferShopDataLoaderSystem::Report(const ShopOfferAccessor& offer, ShopOfferAnalyticsProgressionState stage,
                                           ShopOfferPlace place, ShopOfferElementData::Price price) const {
  signals_.fire(ShopOfferProgressionEvent(offer.Identifier(), stage, int(place),
                                          price == ShopOfferElementData::Price::Discounted,
                                          GetShopOfferElementData(offer).Cost(price), -1));
}

}  // namespace ladle::world
