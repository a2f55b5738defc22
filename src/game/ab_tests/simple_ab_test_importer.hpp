#pragma once
#include <map>
#include <string>
#include <string_view>

#include "kernel/injection/injected.hpp"
#include "services/config/remote_config.hpp"
#include "services/forward.hpp"

namespace ladle::inline ab_tests {

/// Four switches of the remote configuration, as they stood when the session began. What it does not name is off.
///
///   bool isOffered = switches.GetABTestValue(SimpleABTestImporter::ENABLE_HC_STRING).truth();
class SimpleABTestImporter final : public IInitializable {
 public:
  static constexpr const char *ENABLE_HC_STRING = "enable_hc_upgrade", *ENABLE_WORLD_AD_STRING = "enable_world_ad",
                              *ENABLE_UNLOCK_AD_STRING = "enable_unlock_ad",
                              *DISABLE_LEVEL_UP_STRING = "disable_level_up_popup";

  INJECTED(SimpleABTestImporter, (const IRemoteConfig& config, zeph::IAnalyticsManager& analytics))
      : config_(config), analytics_(analytics) {}
  void Initialize() override;

  bool HasABTestValue(std::string_view key) const { return values_.contains(key); }
  /// For any other key it is empty, and an error.
  ConfigValue GetABTestValue(std::string_view key) const;

 private:
  const IRemoteConfig& config_;
  zeph::IAnalyticsManager& analytics_;
  std::map<std::string, ConfigValue, std::less<>> values_;
};

}  // namespace ladle::inline ab_tests
