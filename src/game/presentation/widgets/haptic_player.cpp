/*
 * Plays one kind of vibration on request. Inject must come before Play, since it supplies the
 * device; it also reads the stored preference, which counts as on at 1, and subscribes to later
 * changes.
 */
#include "game/presentation/widgets/haptic_player.hpp"

#include "engine/device/preferences.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

FIELDS(HapticPlayer, hapticType_)
METHODS(HapticPlayer, Play)

void HapticPlayer::Inject(Device& device, Preferences& preferences, SignalBus& signals) {
  device_ = &device;
  hapticEnabled_ = preferences.integer("Vibration Enabled", 1) == 1;
  listening_ = signals.on<HapticPrefEvent>([this](const HapticPrefEvent& event) { hapticEnabled_ = event.Enabled; });
}

void HapticPlayer::Play() {
  if (hapticEnabled_ && device_->hasHaptics()) device_->play(hapticType_);
}

}  // namespace ladle::world::inline ui
