#include "game/settings/ui/settings_switches.hpp"

#include "engine/device/preferences.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

FIELDS(SettingsSwitches, music_, sfx_, notifications_, vibration_)

void SettingsSwitches::created() {
  Bind(*music_, musicKey, &SettingsSwitches::SetMusic, "Visual_ClickUI_SettingsAudio");
  Bind(*sfx_, soundsKey, &SettingsSwitches::SetSFX, "Visual_ClickUI_SettingsSFX");
  Bind(*notifications_, "Notif Enabled", &SettingsSwitches::SetNotifications);
  Bind(*vibration_, "Vibration Enabled", &SettingsSwitches::SetVibration);
  if (!decorationMode_ || !mixer_) return;
  mixer_->OpenWorldSFXVolume();  // the player may have left another world in that mode
  listening_ += decorationMode_->RegisterToVisibilityChange(
      [this](bool isDecorating) { isDecorating ? mixer_->CloseWorldSFXVolume() : mixer_->OpenWorldSFXVolume(); });
}

void SettingsSwitches::Bind(Toggle& toggle, const char* key, void (SettingsSwitches::*apply)(bool), std::string click) {
  auto set = [this, key, apply](bool isOn) {
    preferences_->set(key, isOn ? 1 : 0);
    (this->*apply)(isOn);
  };
  toggle.setQuietly(preferences_->integer(key, 1) == 1);
  set(toggle.isOn());
  listening_ += toggle.changed().add([this, set, click](bool isOn) {
    set(isOn);
    if (!click.empty()) signals_->fire(UIClickAnalyticsEvent{click, isOn ? "on" : "off", screenSequenceID_});
  });
}

void SettingsSwitches::SetMusic(bool isOn) {
  if (mixer_) isOn ? mixer_->OpenMusicVolume() : mixer_->CloseMusicVolume();
}

void SettingsSwitches::SetSFX(bool isOn) {
  if (mixer_) isOn ? mixer_->OpenSFXVolume() : mixer_->CloseSFXVolume();
}

void SettingsSwitches::SetNotifications(bool isOn) {
  if (dynamic_cast<zeph::PassiveZephPush*>(push_))
    preferences_->set("Notif Enabled", 0);
  else if (push_)
    push_->SetSubscription(isOn);
}

void SettingsSwitches::SetVibration(bool isOn) {
  signals_->fire(HapticPrefEvent{isOn});
}

}  // namespace ladle::world::inline ui
