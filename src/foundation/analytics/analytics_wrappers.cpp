/*
 * Initialize subscribes each wrapper to its listener with a callback that forwards events to the
 * manager, and keeps the subscription for Dispose to end.
 */
#include "foundation/analytics/analytics_wrappers.hpp"

namespace ladle::zeph::inline analytics {
namespace {

AnalyticsCallback TrackedBy(IAnalyticsManager& manager) {
  // Captures the manager by reference, so it must outlive the subscription.
  return [&manager](auto... event) { manager.TrackCustomAnalyticsEvent(std::move(event)...); };
}

}  // namespace

void WorldAnalyticsWrapper::Initialize() {
  listening_ = listener_.RegisterToWorldEvents(TrackedBy(manager_));
}

void UniverseAnalyticsWrapper::Initialize() {
  listening_ = listener_.RegisterToUniverseEvents(TrackedBy(manager_));
}

}  // namespace ladle::zeph::inline analytics
