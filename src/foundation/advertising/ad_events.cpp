/*
 * Registers the advertisement signals and their fields with the class descriptions, so that they
 * can be handled by name.
 */
#include "foundation/advertising/ad_events.hpp"

#include "kernel/class.hpp"

namespace ladle::zeph::inline advertisements {

CLASS_SPACE("ZephPlugins.ZephAds")

FIELDS(AdStartEvent, EventName, ADUnitId)
FIELDS(AdAnalyticsEvent, EventName, ProgressionId, ADUnitId, NetworkName, Value)
FIELDS(InterstitialAdLoadedEvent)

}  // namespace ladle::zeph::inline advertisements
