#pragma once
#include "kernel/container.hpp"

namespace ladle::room {

/// The screens over the restaurant; opens the head-up display when the game starts.
class ScreensInstaller final : public ladle::Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::room
