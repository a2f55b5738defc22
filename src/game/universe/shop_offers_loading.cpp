#include "game/universe/shop_offers_loading.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/universe_data.hpp"
#include "game/shop/offers/data/shop_offers_data.hpp"

namespace ladle::universe {

template <class T>
std::shared_ptr<const T> ShopOffersLoading::CopyOf(const std::string& address, zeph::Asset<T> asset) {
  assets_->ReleaseAsset(address);
  return asset ? std::make_shared<const T>(*asset) : nullptr;
}

Task<std::shared_ptr<const ShopOffersData>> ShopOffersLoading::Load(std::shared_ptr<const UniverseData> universe,
                                                                    CancelToken token) {
  auto offers = std::make_shared<ShopOffersData>(Template());
  for (const ShopOfferData& other : universe->shopOfferDatas) {
    auto offer = co_await assets_->LoadAsync<SingleShopOfferData>(other.offerIdentifier)->GetAwaiter(token);
    offer = CopyOf(other.offerIdentifier, std::move(offer));
    token.throwIfCancelled();
    if (offer)
      offers->ApplyOverride(other.triggerIdentifier, offer);
    else
      logger_.E("Exception at WorldManager: Apply ShopOffer AB Overrides: there is no offer " + other.offerIdentifier);
  }
  offers->ConstructCollections();
  co_return offers;
}

ShopOffersData ShopOffersLoading::Template() {
  auto list = CopyOf(ShopOffersData::Address, assets_->Load<ShopOffersData>(ShopOffersData::Address));
  ShopOffersData offers = list ? *list : ShopOffersData();
  for (ShopOfferDataWrapper& place : offers.enabledShopOffers)
    place.shopOffer = CopyOf(place.shopOfferAddress, assets_->Load<SingleShopOfferData>(place.shopOfferAddress));
  return offers;
}

}  // namespace ladle::universe
