#pragma once
#include "game/boosts/offers/state_delayers.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::world::inline boosts {

class Boost;
class DeliveryBoostDataProvider;

/// For developers and tests: boosts out of turn.
class BoostTrials final {
 public:
  INJECTED(BoostTrials,
           (IBoostStarter & starter, DeliveryBoostDataProvider& deliveries, OfferOfferedStateDelayerSystem& offered,
            OfferActiveStateDelayerSystem& active, Factory<Boost, std::string> make))
      : starter_(starter), deliveries_(deliveries), offered_(offered), active_(active), make_(std::move(make)) {}

  /// To the player, whatever the restaurant is like. False while that boost is under way.
  bool Offer(const std::string& type);
  /// Accepted for nothing; an offer that stands gives way. One that lasts for a time is active for so many seconds,
  /// from the next frame on.
  bool Start(BoostId id, float seconds = 3600);
  /// Before its time.
  void End(BoostId id) { active_.End(id); }

 private:
  IBoostStarter& starter_;
  DeliveryBoostDataProvider& deliveries_;
  OfferOfferedStateDelayerSystem& offered_;
  OfferActiveStateDelayerSystem& active_;
  Factory<Boost, std::string> make_;
};

}  // namespace ladle::world::inline boosts
