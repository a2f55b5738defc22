/*
 * Adapts a pair of optional functions to the registrator's listener interface, so that callers
 * need no listener class of their own.
 */
#include "game/boosts/offers/boost_listening.hpp"

namespace ladle::world::inline boosts {
namespace {

struct HookedListener final : IBoostOfferListener {
  explicit HookedListener(BoostHooks given) : hooks(std::move(given)) {}
  void OnStart(const IBoostData& data, BoostStateEnum state) override {
    if (hooks.started) hooks.started(state, data);
  }
  void OnEnd(const IBoostData& data, BoostStateEnum state) override {
    if (hooks.ended) hooks.ended(state, data);
  }
  BoostHooks hooks;
};

}  // namespace

Subscription ListenToBoost(IBoostRegistrator& registrator, BoostId id, BoostStates states, BoostHooks hooks) {
  auto listener = std::make_shared<HookedListener>(std::move(hooks));
  // The delayer is read from the listener, since hooks has been moved from. It is a plain pointer
  // and is not owned here.
  return registrator.RegisterToOffer(int(id), states, listener, listener->hooks.delayer);
}

}  // namespace ladle::world::inline boosts
