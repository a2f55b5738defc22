/*
 * A scene component that takes taps through Pressable and holds what its answer needs: a sound's
 * name, the mixer from injection and a tween.
 */
#pragma once
#include <string>

#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/pointer.hpp"
#include "kernel/describe.hpp"

namespace ladle {
class Mixer;
}

namespace ladle::room {

/// Bounces when it is tapped.
class Bouncy final : public Component, public Pressable {
 public:
  INJECT(Bouncy, (Mixer & mixer));
  void tapped(const Pointer&) override;

 private:
  DESCRIBED(Bouncy);
  std::string sound_ = "tap";
  Mixer* mixer_ = nullptr;
  Tween bounce_;
};

}  // namespace ladle::room
