/*
 * Offers a boost or starts it outright on request, the latter by filling in a fresh record and
 * forcing the boost's state.
 */
#include "game/boosts/offers/boost_trials.hpp"

#include "game/boosts/offers/boost_offer_generator.hpp"
#include "game/boosts/offers/delivery_boost_data_provider.hpp"

namespace ladle::world::inline boosts {

using enum BoostStateEnum;

bool BoostTrials::Offer(const std::string& type) {
  return make_(type)->StartBoost();
}

bool BoostTrials::Start(BoostId id, float seconds) {
  bool isStanding = offered_.IsStanding(id);
  // A standing offer or an ended boost may start; anything between those is left alone.
  if (!isStanding && !starter_.IsOfferEnded(int(id))) return false;
  std::shared_ptr<IBoostData> data = MakeBoostData(id);
  deliveries_.Fill(*data);
  data->BoostDuration = seconds;
  data->IsAccepted = true;
  starter_.ForceChangeOfferState(int(id), data, BoostLoading);
  return true;
}

}  // namespace ladle::world::inline boosts
