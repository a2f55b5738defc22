/*
 * Lets game code listen to a boost with that boost's own data type, while the general manager
 * knows only numbers and the base record. Each registration wraps the typed listener in an
 * adapter, passes it on under the boost's number, and hands back the manager's subscription. The
 * adapter later casts the record to the expected type and calls the listener.
 */
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"

namespace ladle::world {
namespace {

template <class Data>
class BoostListenerWrapper final : public IBoostOfferListener {
 public:
  explicit BoostListenerWrapper(IResBoostOfferListener<Data>& listener) : listener_(listener) {}

  void OnStart(const IBoostData& boostData, BoostStateEnum state) override {
    Tell("OnStart", &IResBoostOfferListener<Data>::StateStarted, state, boostData);
  }
  void OnEnd(const IBoostData& boostData, BoostStateEnum state) override {
    Tell("OnEnd", &IResBoostOfferListener<Data>::StateEnded, state, boostData);
  }

 private:
  // Both steps share this path: the member pointer picks the method, and the call through it is
  // still virtual. The cast to a reference throws std::bad_cast when the record is of another
  // kind, for example CookBoostData sent under the delivery id, and that too becomes a
  // BoostException naming the step.
  void Tell(const char* step, auto method, BoostStateEnum state, const IBoostData& boostData) {
    try {
      (listener_.*method)(state, dynamic_cast<const Data&>(boostData));
    } catch (const std::exception& failure) {
      throw BoostException(std::string("BoostOfferListenerWrapper.") + step + ": Exception caught: " + failure.what());
    }
  }

  // Not owned. The registration keeps the wrapper alive, not the listener, so the subscription has
  // to end before the listener goes.
  IResBoostOfferListener<Data>& listener_;
};

// The cast looks sideways, from the listener interface to another base of the same object. It
// gives null for a listener that delays nothing, which the registrator allows. An acceptor is
// found as well, since it derives from the delayer.
template <class Data>
Subscription Wrap(IBoostRegistrator& manager, BoostId id, IResBoostOfferListener<Data>& listener, BoostStates states) {
  return manager.RegisterToOffer(int(id), states, std::make_shared<BoostListenerWrapper<Data>>(listener),
                                 dynamic_cast<IBoostOfferDelayer*>(&listener));
}

}  // namespace

RestaurantBoostOfferManager::RestaurantBoostOfferManager(IBoostRegistrator& boostManager)
    : boostManager_(boostManager) {
  // Numbers 0 to 7, one for each BoostId. This has to come before the first registration, which
  // needs a known id.
  for (int id = 0; id < BoostCount; ++id) boostManager.RegisterBoostId(id);
}

Subscription RestaurantBoostOfferManager::RegisterToDeliveryBoost(IDeliveryBoostOfferListener& listener,
                                                                  BoostStates states) {
  return Wrap(boostManager_, BoostId::DeliveryBoost, listener, states);
}
Subscription RestaurantBoostOfferManager::RegisterToCookBoost(ICookBoostOfferListener& listener, BoostStates states) {
  return Wrap(boostManager_, BoostId::CookBoost, listener, states);
}
Subscription RestaurantBoostOfferManager::RegisterToCutterBoost(ICutterBoostOfferListener& listener,
                                                                BoostStates states) {
  return Wrap(boostManager_, BoostId::CutterBoost, listener, states);
}
Subscription RestaurantBoostOfferManager::RegisterToVIPBoost(IVIPBoostOfferListener& listener, BoostStates states) {
  return Wrap(boostManager_, BoostId::VIPBoost, listener, states);
}
Subscription RestaurantBoostOfferManager::RegisterToJukeboxBoost(IJukeboxBoostOfferListener& listener,
                                                                 BoostStates states) {
  return Wrap(boostManager_, BoostId::JukeboxBoost, listener, states);
}
Subscription RestaurantBoostOfferManager::RegisterToGourmetBoost(IGourmetBoostOfferListener& listener,
                                                                 BoostStates states) {
  return Wrap(boostManager_, BoostId::GourmetBoost, listener, states);
}
Subscription RestaurantBoostOfferManager::RegisterToProductSaleBoost(IProductSaleBoostOfferListener& listener,
                                                                     BoostStates states) {
  return Wrap(boostManager_, BoostId::ProductSaleBoost, listener, states);
}
Subscription RestaurantBoostOfferManager::RegisterToStockBoost(IStockBoostOfferListener& listener, BoostStates states) {
  return Wrap(boostManager_, BoostId::StockBoost, listener, states);
}

}  // namespace ladle::world
