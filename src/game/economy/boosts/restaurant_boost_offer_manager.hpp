#pragma once
#include "game/economy/boosts/boost_data.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// Where one registers for the states of a restaurant's boost. A listener that is also an `IBoostOfferDelayer` or an
/// `IBoostOfferAcceptor` is asked as such in all of these states.
class RestaurantBoostOfferManager final {
 public:
  INJECTED(RestaurantBoostOfferManager, (IBoostRegistrator & boostManager));

  Subscription RegisterToDeliveryBoost(IDeliveryBoostOfferListener& listener, BoostStates states);
  Subscription RegisterToCookBoost(ICookBoostOfferListener& listener, BoostStates states);
  Subscription RegisterToCutterBoost(ICutterBoostOfferListener& listener, BoostStates states);
  Subscription RegisterToVIPBoost(IVIPBoostOfferListener& listener, BoostStates states);
  Subscription RegisterToJukeboxBoost(IJukeboxBoostOfferListener& listener, BoostStates states);
  Subscription RegisterToGourmetBoost(IGourmetBoostOfferListener& listener, BoostStates states);
  Subscription RegisterToProductSaleBoost(IProductSaleBoostOfferListener& listener, BoostStates states);
  Subscription RegisterToStockBoost(IStockBoostOfferListener& listener, BoostStates states);

 private:
  IBoostRegistrator& boostManager_;
};

}  // namespace ladle::world::inline systems
