/*
 * Binds three console commands to the boost trials and to double revenue, looking up the service
 * in the world's container as each runs.
 */
#include "game/boosts/offers/boost_offer_types.hpp"
#include "game/boosts/offers/boost_trials.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

void StartBoost(Container& world, Words& words) {
  // The suffix is added here, so "Cook" becomes "CookBoost"; an unknown kind throws before
  // anything starts.
  BoostId id = BoostOfferTypes::GetBoostEnumForBoostString(words.Text("KIND") + "Boost");
  if (!world.get<BoostTrials>().Start(id, float(words.Number("SECONDS")))) words.Tell("It is under way already");
}

void OfferBoost(Container& world, Words& words) {
  if (!world.get<BoostTrials>().Offer(words.Text("KIND") + "Boost")) words.Tell("It is under way already");
}

const GameConsole::Operations operations{
    {"offer-boost", "KIND", OfferBoost},
    {"start-boost", "KIND SECONDS", StartBoost},
    {"double-revenue", "MINUTES",
     [](Container& world, Words& words) {
       // Minutes are passed on as a fraction of sixty: 90 becomes 1.5.
       world.get<RevenueBoostAccessor>().AddDurationToRevenueWithDuration(float(words.Number("MINUTES")) / 60);
     }},
};

}  // namespace
}  // namespace ladle::world
