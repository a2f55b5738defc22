#pragma once
#include "kernel/injection/container.hpp"

namespace ladle::universe {

/// Advertisements and attribution, for the universe. Their keys and tokens are the content "advertising.json".
class AdInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::universe
