#pragma once
#include "engine/device/device.hpp"
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle {
ENUM(Haptic, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact)
}

namespace ladle::world::inline ui {

/// Lets the device vibrate, if it can and the player has not switched that off.
class HapticPlayer final : public Component {
 public:
  INJECT(HapticPlayer, (Device & device, Preferences& preferences, SignalBus& signals));
  void Play();

 private:
  DESCRIBED(HapticPlayer);
  Haptic hapticType_ = Haptic::LightImpact;

  Device* device_ = nullptr;
  bool hapticEnabled_ = true;
  Subscription listening_;
};

}  // namespace ladle::world::inline ui
