#pragma once
#include <functional>

#include "game/economy/boosts/boost_data.hpp"

namespace ladle::world::inline boosts {

/// What is to be done in the states of a boost. Each may be missing.
struct BoostHooks {
  using Hook = std::function<void(BoostStateEnum, const IBoostData&)>;
  Hook started{}, ended{};
  IBoostOfferDelayer* delayer = nullptr;
};

/// For those who treat all boosts alike, and so have no use for the record of each kind.
Subscription ListenToBoost(IBoostRegistrator& registrator, BoostId id, BoostStates states, BoostHooks hooks);

}  // namespace ladle::world::inline boosts
