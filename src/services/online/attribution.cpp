/*
 * Names the fields of AttributionTokens for its description, in their declared order.
 */
#include "services/online/attribution.hpp"

namespace ladle::zeph::inline analytics {

FIELDS(AttributionTokens, inAppPurchase, upgrades19, upgrades33, introTutorial, levelUp, worldOpen)

}  // namespace ladle::zeph::inline analytics
