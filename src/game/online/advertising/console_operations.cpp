/*
 * Adds a console operation that shows a rewarded or interstitial advertisement through the world's
 * ad manager, choosing the matching ready check and show call by the word given.
 */
#include <stdexcept>

#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

void ShowAd(Container& world, Words& words) {
  auto& ads = world.get<zeph::IAdManager>();
  const std::string kind = words.Text("rewarded|interstitial");
  const bool isRewarded = kind == "rewarded";
  // Thrown before the ads are asked anything, so a misspelt kind shows nothing.
  if (!isRewarded && kind != "interstitial") throw std::invalid_argument("there is no such kind of advertisement");
  if (!(isRewarded ? ads.IsRewardedReady() : ads.IsInterstitialReady())) words.Tell("none is ready");
  (isRewarded ? ads.ShowRewardedAd() : ads.ShowInterstitialAd()).forget();
}

const GameConsole::Operations operations{
    {"show-ad", "rewarded|interstitial", ShowAd},
};

}  // namespace
}  // namespace ladle::world
