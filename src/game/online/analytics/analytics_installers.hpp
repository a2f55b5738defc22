#pragma once
#include "kernel/injection/container.hpp"

namespace ladle::universe {

/// The universe's listener. Each world's comes with assets/scenes/restaurant/Reports.json.
class UniverseAnalyticsInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::universe
