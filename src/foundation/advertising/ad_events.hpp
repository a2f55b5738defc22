#pragma once
#include <string>

#include "kernel/describe.hpp"

// Signals of the universe, for analytics.
namespace ladle::zeph::inline advertisements {

/// The service is ready.
struct AdStartEvent {
  std::string EventName, ADUnitId;
  DESCRIBED(AdStartEvent);
};

/// An advertisement was shown, closed or paid for: "Ad_Impression_RV", "Ad_Watched_IV", "Ad_RevenuePaid_RV".
struct AdAnalyticsEvent {
  std::string EventName;
  std::string ProgressionId;  // how many of its kind were closed before
  std::string ADUnitId, NetworkName;
  double Value = 0;
  DESCRIBED(AdAnalyticsEvent);
};

struct InterstitialAdLoadedEvent {
  DESCRIBED(InterstitialAdLoadedEvent);
};

}  // namespace ladle::zeph::inline advertisements
