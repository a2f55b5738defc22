#pragma once
#include "kernel/injection/container.hpp"

namespace ladle::universe {

/// Declares the signals of the universe. None of them needs a listener.
class UniverseEventInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::universe
