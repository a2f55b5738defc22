#pragma once
#include <string>
#include <vector>

#include "services/forward.hpp"

namespace ladle::inline ab_tests {

/// Tells analytics which tests this session is played with, a line for each.
void ReportTests(zeph::IAnalyticsManager& analytics, const std::vector<std::string>& lines);

}  // namespace ladle::inline ab_tests
