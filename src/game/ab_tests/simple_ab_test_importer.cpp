/*
 * Copies four switches out of the remote configuration in Initialize, reports them as "key-value"
 * lines and answers later questions from that copy.
 */
#include "game/ab_tests/simple_ab_test_importer.hpp"

#include "game/ab_tests/test_report.hpp"
#include "kernel/console.hpp"

namespace ladle::inline ab_tests {

void SimpleABTestImporter::Initialize() {
  std::vector<std::string> lines;
  for (std::string key : {ENABLE_HC_STRING, ENABLE_WORLD_AD_STRING, ENABLE_UNLOCK_AD_STRING, DISABLE_LEVEL_UP_STRING}) {
    values_[key] = config_.value(key);
    lines.push_back(key + "-" + values_[key].text);
  }
  ReportTests(analytics_, lines);
}

ConfigValue SimpleABTestImporter::GetABTestValue(std::string_view key) const {
  // Until Initialize has run the map is empty, and the four known keys end in the error too.
  if (auto found = values_.find(key); found != values_.end()) return found->second;
  console::error("ABTestImporter: ABTest with key: " + std::string(key) + "doesn't exist.");
  return {};
}

}  // namespace ladle::inline ab_tests
