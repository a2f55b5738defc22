#include "game/boosts/offers/boost_trials.hpp"
#include "game/boosts/revenue_boost.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

void StartBoost(Container& world, Words& words) {
  std::string name = words.Text("KIND");
  std::optional<BoostId> id = parseEnum<BoostId>(name + "Boost");
  if (!id) throw BoostException("There is no " + name + "Boost");
  if (!world.get<BoostTrials>().Start(*id, float(words.Number("SECONDS")))) words.Tell("It is under way already");
}

const GameConsole::Operations operations{
    {"start-boost", "KIND SECONDS", StartBoost},
    {"double-revenue", "MINUTES",
     [](Container& world, Words& words) {
       world.get<RevenueBoostAccessor>().AddDurationToRevenueWithDuration(float(words.Number("MINUTES")) / 60);
     }},
};

}  // namespace
}  // namespace ladle::world
