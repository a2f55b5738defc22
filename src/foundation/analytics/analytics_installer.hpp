#pragma once
#include "kernel/injection/container.hpp"

namespace ladle::zeph::inline analytics {

/// For the project, where an AnalyticsService is bound.
class ZephAnalyticsInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::zeph::inline analytics
