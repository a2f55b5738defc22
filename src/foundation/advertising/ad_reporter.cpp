/*
 * Turns what happens to an advertisement into reports. Loaded remembers the details, Shown reports
 * them as an impression, Closed reports and then counts, and all three use the history of their
 * kind. Most reports are signals made by Fire; a payment also goes to attribution and to the
 * analytics service, and a failed rewarded load goes to the analytics manager alone.
 */
#include "foundation/advertising/ad_reporter.hpp"

#include "foundation/advertising/ad_events.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "kernel/signals.hpp"
#include "services/analytics/analytics_service.hpp"
#include "services/analytics/attribution_service.hpp"
#include "services/online/analytics.hpp"

namespace ladle::zeph::inline advertisements {

void AdReporter::Started(const std::string& unit) {
  signals_.fire(AdStartEvent{JoinEventName(EventCategory::Ad, "Start", rewarded_.letters), unit});
}

void AdReporter::Loaded(AdKind kind, const AdDetails& ad) {
  // Kept because Shown is given no more than a unit. A later load of the same kind replaces it.
  Of(kind).loaded = ad;
  if (kind == AdKind::Interstitial) signals_.fire(InterstitialAdLoadedEvent());
}

void AdReporter::RewardedLoadFailed(const AdError& error) {
  analytics_.TrackCustomAnalyticsEvent("Progression_Initial_Error", WithCurrency::No, WithWorldId::No,
                                       {{ParameterKey::Content, error.name()}, {ParameterKey::WorldID, " "}});
}

void AdReporter::Shown(AdKind kind, const std::string& unit) {
  // A copy, so that the unit set here does not alter the remembered details. With nothing loaded
  // before, the other fields have their defaults.
  AdDetails ad = Of(kind).loaded;
  ad.unit = unit;
  Fire(kind, EventSubCategory::Impression, ad);
}

void AdReporter::Closed(AdKind kind, const AdDetails& ad) {
  Fire(kind, EventSubCategory::Watched, ad);
  // Counted after the signal, so the first to close reports "0" and the second "1". Swapping these
  // lines would shift every number by one.
  ++Of(kind).closed;
}

void AdReporter::Paid(AdKind kind, const AdDetails& ad) {
  Fire(kind, "RevenuePaid", ad);
  attribution_.track({"ad_mediation_sdk", ad.revenue, "USD", ad.network, ad.unit, ad.placement});

  JsonNode impression;
  impression.set("ad_platform", "AdMediation");
  impression.set("ad_source", ad.network);
  impression.set("ad_unit_name", ad.unit);
  impression.set("ad_format", ad.format);
  impression.set("value", ad.revenue);
  impression.set("currency", "USD");
  impression.set("precision", ad.revenuePrecision);
  analyticsService_.logEvent("custom_ad_impression", std::move(impression));
}

void AdReporter::Fire(AdKind kind, std::string_view moment, const AdDetails& ad) {
  const History& history = Of(kind);
  // Each moment carries the count as it stands, so an impression and the closing that follows it
  // share a number.
  signals_.fire(AdAnalyticsEvent{JoinEventName(EventCategory::Ad, moment, history.letters), toText(history.closed),
                                 ad.unit, ad.network, ad.revenue});
}

}  // namespace ladle::zeph::inline advertisements
