/*
 * Hands each event to those registered, turning its single `beside` choice into the two flags that
 * callbacks take.
 */
#include "game/online/analytics/analytics_source.hpp"

namespace ladle {

void AnalyticsSource::Send(const AnalyticsEvent& event) {
  const bool hasBoth = event.beside == Beside::CurrencyAndWorldId;
  sent_(event.name, zeph::WithCurrency(hasBoth || event.beside == Beside::Currency),
        zeph::WithWorldId(hasBoth || event.beside == Beside::WorldId), event.parameters);
}

}  // namespace ladle
