/*
 * Packs the session's test lines into a single custom analytics event, with one numbered parameter
 * for each line.
 */
#include "game/ab_tests/test_report.hpp"

#include "kernel/text.hpp"
#include "services/online/analytics.hpp"

namespace ladle::inline ab_tests {

void ReportTests(zeph::IAnalyticsManager& analytics, const std::vector<std::string>& lines) {
  std::vector<zeph::AnalyticsParameter> parameters;
  // The size is read before the entry is added, so two lines become ABTest1 and ABTest2.
  for (auto& line : lines) parameters.emplace_back("ABTest" + toText(parameters.size() + 1), line);
  if (lines.empty()) parameters.emplace_back("ABTest1", "null");
  analytics.TrackCustomAnalyticsEvent("Player_ABtest_SessionInfo", zeph::WithCurrency::No, zeph::WithWorldId::No,
                                      std::move(parameters));
}

}  // namespace ladle::inline ab_tests
