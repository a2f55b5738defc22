#pragma once
#include "kernel/container.hpp"

/// The first restaurant's room, and the small script that moves people through it until the game's own rules do.
namespace ladle::room {

class Installer final : public ladle::Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::room
