#include "game/shop/offers/data/shop_offers_data.hpp"

#include <algorithm>

namespace ladle::inline data {

FIELDS_OF(ShopOfferTrigger, zeph::EventTrigger)
FIELDS(SingleShopOfferData, identifier, isDisabled, popupPrefabAddress, buttonPrefabAddress, shopCartIconAddress,
       showInShop, shopItemPrefabAddress, bundleDescription, offerTriggers, isEvent, offerDuration, reofferWhenRejected,
       reofferWhenOver, undiscountedProductIdentifier, discountedProductIdentifier, offerContents, isInstant,
       offerActivationDuration, isUniversal, shopOfferWorldId, isManagerOffer, worldIdentifier)
FIELDS(ShopOfferDataWrapper, triggerIdentifier, shopOfferAddress)
FIELDS(ShopOffersData, enabledShopOffers)

void ShopOffersData::ApplyOverride(const std::string& triggerIdentifier,
                                   std::shared_ptr<const SingleShopOfferData> shopOffer) {
  auto place = std::ranges::find(enabledShopOffers, triggerIdentifier, &ShopOfferDataWrapper::triggerIdentifier);
  if (place != enabledShopOffers.end()) place->shopOffer = std::move(shopOffer);
}

void ShopOffersData::ConstructCollections() {
  shopOffers_.clear();
  for (const ShopOfferDataWrapper& place : enabledShopOffers)
    if (place.shopOffer) shopOffers_.push_back(place.shopOffer);
}

const SingleShopOfferData* ShopOffersData::Find(const std::string& identifier) const {
  auto found = std::ranges::find(shopOffers_, identifier, &SingleShopOfferData::identifier);
  return found == shopOffers_.end() ? nullptr : found->get();
}

}  // namespace ladle::inline data
