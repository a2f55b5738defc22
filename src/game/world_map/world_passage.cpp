/*
 * Decides on one press of the travel button, from the login first and then from the network or the
 * world's bundles. A signed-out player gets an alert and an anonymous sign-in, and neither is
 * waited for, so the answer comes back at once and he has to press again. Only presses of a
 * signed-in player reach analytics.
 */
#include "game/world_map/world_passage.hpp"

#include "engine/device/device.hpp"
#include "engine/device/string_tables.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/errors/errors.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "kernel/signals.hpp"
#include "services/online/authentication.hpp"

namespace ladle::world::inline systems {

WorldPassage::WorldPassage(zeph::IAssetProvider& assets, zeph::IAuthenticationManager& authentication,
                           zeph::IErrorHandler& errors, const Device& device, StringTables& texts, SignalBus& signals)
    : assets_(assets),
      authentication_(authentication),
      errors_(errors),
      device_(device),
      texts_(texts),
      signals_(signals) {}

Passage WorldPassage::Ask(const std::string& world, int screenSequenceID) {
  using namespace zeph::analytics;
  if (!authentication_.IsLoggedIn()) {
    SignIn();
    errors_.Alert(texts_.text("Map", "signedOut"), texts_.text("Map", "ok")).forget();
    return Passage::SignedOut;
  }
  // The suffix sent below follows this result and not the network alone: offline with its bundles
  // loaded, "bix" is still sent as "bix_on".
  const bool isFree = device_.isOnline() || assets_.BundleGroupIsLoadedOrDownloaded(world);
  signals_.fire(
      UIClickAnalyticsEvent{JoinEventName(EventCategory::Visual, EventSubCategory::ClickUI, EventName::WorldGo),
                            world + (isFree ? "_on" : "_off"), screenSequenceID});
  return isFree ? Passage::Free : Passage::Offline;
}

void WorldPassage::SignIn() {
  if (!authentication_.IsLoggedIn()) authentication_.SignInAnonymously(token(), zeph::PushLocal::Yes).forget();
}

}  // namespace ladle::world::inline systems
