#include "game/shop/shop_mapping_accessor.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/contains.hpp"

namespace ladle::world {

ShopMappingAccessor::ShopMappingAccessor(const UniverseData& universeData,
                                         const PersistentUniverseStateData& universeState,
                                         const PersistentStateData& state, const universe::IWorldManager& world,
                                         IOfferCatalogue* offers, zeph::IZephLogger& logger)
    : universeData_(universeData),
      universeState_(universeState),
      state_(state),
      world_(world),
      catalogue_(offers),
      logger_(logger) {
  for (const IdentifiedCurrencyValue& product : universeData.identifiedCurrencyValues) {
    if (Find(universeData.identifiedCurrencyValues, product.productId) != &product)
      logger_.W("ShopMappingAccessor: The product with product-id " + product.productId +
                " was listed twice in UniverseData/identifiedCurrencyValues");
  }
}

void ShopMappingAccessor::Initialize() {
  if (!catalogue_) return;
  for (IOfferCatalogue::Offer& offer : catalogue_->OffersOfThisWorld()) {
    if (FindOffer(offer.undiscountedProductIdentifier)) continue;
    if (offer.contents.empty())
      logger_.W("ShopMappingAccessor: Offer contents of " + offer.identifier + " were empty in ShopOffersData");
    else
      offers_.push_back(std::move(offer));
  }
}

const IOfferCatalogue::Offer* ShopMappingAccessor::FindOffer(const std::string& productId) const {
  auto found = std::ranges::find(offers_, productId, &IOfferCatalogue::Offer::undiscountedProductIdentifier);
  return found == offers_.end() ? nullptr : &*found;
}

bool ShopMappingAccessor::HasProductId(const std::string& productId) const {
  return Find(universeData_.identifiedCurrencyValues, productId) || FindOffer(productId) ||
         !PaidContentsOf(productId).empty();
}

CurrencyValue ShopMappingAccessor::GetSingleCurrencyValue(const std::string& productId) const {
  if (auto* product = Find(universeData_.identifiedCurrencyValues, productId)) return product->value;
  ReportUnknown(productId);
  return {"SC", 0};
}

std::vector<ShopOfferContentWrapper> ShopMappingAccessor::GetOfferContent(const std::string& productId) const {
  if (auto* offer = FindOffer(productId)) return offer->contents;
  ReportUnknown(productId);
  return {ShopOfferContentWrapper{}};
}

std::vector<ShopOfferContentWrapper> ShopMappingAccessor::ContentsOf(const std::string& productId, bool isOffer) const {
  if (auto paid = PaidContentsOf(productId); !paid.empty()) return paid;  // another release may give less for it
  if (isOffer && FindOffer(productId)) return GetOfferContent(productId);
  auto* product = isOffer ? nullptr : Find(universeData_.identifiedCurrencyValues, productId);
  if (!product) return {};
  return {ShopOfferContentWrapper{OfferContentData(product->value)}};
}

std::vector<ShopOfferContentWrapper> ShopMappingAccessor::PaidContentsOf(const std::string& productId) const {
  std::vector<ShopOfferContentWrapper> all;
  auto take = [&all](const auto& contents, float hours) {
    for (const OfferContentData& content : contents) all.push_back({content, hours});
  };
  for (const PersistentPendingPurchaseData& purchase : universeState_.pendingPurchasedItemsData) {
    if (purchase.identifier != productId) continue;
    all.clear();  // the last one is claimed first
    take(purchase.contents, purchase.offerActivationDuration);
    for (auto* offers : {&universeState_.persistentShopOfferData, &state_.persistentShopOfferData})
      if (auto offer = offers->Find(purchase.offerID); offer && all.empty())  // it was bought with an older version
        take(offer->contentTypesInOffer, offer->offerActivationDuration);
    std::erase_if(all, [&](auto& content) { return !IsGivenHere(purchase, content.OfferContentData); });
  }
  return all;
}

bool ShopMappingAccessor::IsGivenHere(const PersistentPendingPurchaseData& purchase,
                                      const OfferContentData& content) const {
  return content.contentType != ShopContentType::ManagerOffer || purchase.worldIdentifier == world_.WorldIdentifier() ||
         !contains(universeState_.unlockedWorlds, purchase.worldIdentifier);
}

void ShopMappingAccessor::ReportUnknown(const std::string& productId) const {
  logger_.E("ShopMappingAccessor: Request invalid product-id === " + productId);
}

}  // namespace ladle::world
