#pragma once

// The classes of timed offers, for headers that only name them.

namespace ladle::inline data {
class ShopOffersData;
struct SingleShopOfferData;
}  // namespace ladle::inline data

namespace ladle::universe {
class IShopOfferWorldManager;
}

namespace ladle::world {

struct ShopOfferElementData;

inline namespace events {
enum class ShopOfferState;
}

inline namespace controllers {
class IShopOfferController;
}

inline namespace accessors {
class ShopOfferAccessor;
class ShopOfferContextAccessor;
}  // namespace accessors

inline namespace systems {
class ShopOfferManager;
class ShopOfferShopDataLoaderSystem;
}  // namespace systems

}  // namespace ladle::world
