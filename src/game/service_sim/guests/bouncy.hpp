/*
 * Declares an object that keeps its running bounce as a member, so the next tap can finish it
 * before starting anew.
 */
#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// Bounces when it is tapped.
class Bouncy final : public ClickableMono {
  DESCRIBED(Bouncy);
  void OnObjectClicked() override;

  std::string sound_ = "tap";
  Mixer* mixer_ = nullptr;
  Tween bounce_;
  WANTS(Bouncy, mixer_);
};

}  // namespace ladle::world
