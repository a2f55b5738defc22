/*
 * Declares the reporter that an adapter calls at each stage of an advertisement. It keeps a
 * separate history for rewarded ones and interstitials, which lasts as long as the reporter and is
 * not saved here.
 */
#pragma once
#include <string>
#include <string_view>

#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/advertising/ad_service.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline advertisements {

/// Tells signals, analytics and attribution what becomes of advertisements.
class AdReporter final {
 public:
  INJECTED(AdReporter, (SignalBus & signals, IAnalyticsManager& analytics, AnalyticsService& analyticsService,
                        AttributionService& attribution))
      : signals_(signals), analytics_(analytics), analyticsService_(analyticsService), attribution_(attribution) {}

  void Started(const std::string& unit);
  void Loaded(AdKind kind, const AdDetails& ad);
  void RewardedLoadFailed(const AdError& error);
  /// The one that was loaded last.
  void Shown(AdKind kind, const std::string& unit);
  void Closed(AdKind kind, const AdDetails& ad);
  void Paid(AdKind kind, const AdDetails& ad);

 private:
  // What is remembered of one kind between calls.
  struct History {
    // The ending of event names, "RV" or "IV". Only the pointer is kept, so it has to be a literal
    // or something else that lasts.
    const char* letters;
    int closed = 0;
    // Written by Loaded and read by Shown, which must therefore come in that order.
    AdDetails loaded{};
  };
  // Returns a reference, so callers change the history itself.
  History& Of(AdKind kind) { return kind == AdKind::Rewarded ? rewarded_ : interstitial_; }
  void Fire(AdKind kind, std::string_view moment, const AdDetails& ad);

  SignalBus& signals_;
  IAnalyticsManager& analytics_;
  AnalyticsService& analyticsService_;
  AttributionService& attribution_;
  History rewarded_{"RV"}, interstitial_{"IV"};
};

}  // namespace ladle::zeph::inline advertisements
