#pragma once
#include <map>
#include <string>

#include "game/shop/forward.hpp"
#include "game/shop/offers/shop_offer_prices.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline systems {

/// Tells analytics of the press on an offer's button, and of the store's approval, which the card may not live to see.
class ShopOfferPurchaseReporter final {
 public:
  INJECTED(ShopOfferPurchaseReporter, (StorePurchaseSystem & purchases, const ShopOfferShopDataLoaderSystem& prices,
                                       zeph::IAttributionManager& attribution, SignalBus& signals));

  void Pressed(const ShopOfferAccessor& offer, ShopOfferPlace place, ShopOfferElementData::Price price);
  /// What is claimed without a screen counts as a pack too. Its money has been told of with the approval.
  void ClaimedAtOnce(const ShopOfferAccessor& offer) const;

 private:
  struct Order {
    const ShopOfferAccessor* offer;
    ShopOfferPlace place;
    ShopOfferElementData::Price price;
  };
  void Approved(const Order& order) const;

  const ShopOfferShopDataLoaderSystem& prices_;
  zeph::IAttributionManager& attribution_;
  SignalBus& signals_;
  std::map<std::string, Order> orders_;  // that the store has not answered, by offer
  Subscription listening_;
};

}  // namespace ladle::world::inline systems
