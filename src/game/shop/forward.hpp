#pragma once

// The shop's classes, for headers that only name them.

namespace ladle::world {

struct ShopOfferContentWrapper;
class IBoughtOffers;
class IOfferCatalogue;

inline namespace accessors {
class FreeShopItemsAccessor;
class HCShopContextAccessor;
class HCShopItemAccessor;
class ShopMappingAccessor;
}  // namespace accessors

inline namespace systems {
class IPurchaseRealizer;
class StorePurchaseSystem;
}  // namespace systems

}  // namespace ladle::world
