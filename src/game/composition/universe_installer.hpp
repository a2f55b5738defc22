#pragma once
#include "kernel/injection/container.hpp"

namespace ladle::universe {

/// What all worlds have in common, and the worlds themselves.
class UniverseInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::universe
