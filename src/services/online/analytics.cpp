/*
 * Keeps the latest 100 events of the full form in memory, each with its session's number.
 */
#include "services/online/analytics.hpp"

#include "kernel/class.hpp"

namespace ladle::zeph::inline analytics {

CLASS_SPACE("ZephPlugins.ZephAnalytics")

void LocalAnalytics::ReinitializeAnalyticsManager() {
  using namespace std::chrono;
  // Whole seconds since the start of 2001 in UTC: midnight of January 2, 2001 gives 86400.
  session_ = duration_cast<seconds>(clock_.utc() - sys_days(January / 1 / 2001)).count();
}

void LocalAnalytics::TrackCustomAnalyticsEvent(std::string eventName, WithCurrency, WithWorldId,
                                               std::vector<AnalyticsParameter> parameters) {
  constexpr std::size_t kept = 100;
  if (latest_.size() == kept) latest_.pop_front();
  latest_.push_back({std::move(eventName), std::move(parameters), session_});
}

}  // namespace ladle::zeph::inline analytics
