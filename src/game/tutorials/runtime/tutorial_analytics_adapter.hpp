#pragma once
#include <vector>

#include "game/tutorials/framework/tutorial_services.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"
#include "services/online/analytics.hpp"

namespace ladle::world::inline tutorials {

/// Makes an event "Progression_Tutorial_<key>" of each report. Whoever brought the player here hears when the very
/// first tutorial reports the content "finish".
class NullTutorialAnalyticsAdapter final : public ITutorialAnalyticsAdapter {
 public:
  static constexpr std::string_view IntroTutorial = "INTRO_Tutorial_USWorld";

  INJECTED(NullTutorialAnalyticsAdapter, (zeph::IAnalyticsManager & analytics, zeph::IAttributionManager& attribution))
      : analytics_(analytics), attribution_(attribution) {}

  void SendAnalyticsEvent(const std::string& key) override;
  void AddParameter(const std::string& key, const std::string& value) override { parameters_.emplace_back(key, value); }
  void AddParameter(const std::string& key, int value) override { parameters_.emplace_back(key, value); }
  void AddParameter(const std::string& key, double value) override { parameters_.emplace_back(key, value); }

 private:
  zeph::IAnalyticsManager& analytics_;
  zeph::IAttributionManager& attribution_;
  std::vector<zeph::AnalyticsParameter> parameters_;
};

}  // namespace ladle::world::inline tutorials
