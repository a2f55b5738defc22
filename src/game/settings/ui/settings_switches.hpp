#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/ui/button.hpp"
#include "game/online/push/zeph_push.hpp"
#include "game/presentation/audio/mixer_adjuster.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world::inline ui {

/// The player's switches for music, sounds, notifications and vibration: "screens/parts/switches.json". Their last
/// settings are applied when the block is made, so that what the player has muted is mute in every world.
class SettingsSwitches final : public Component {
 public:
  /// Where the preferences keep what he has chosen: 1 is on, as is what he has never touched.
  static constexpr const char *musicKey = "Music Enabled", *soundsKey = "SFX Enabled";

  /// For analytics.
  void SetScreenID(int id) { screenSequenceID_ = id; }

 private:
  DESCRIBED(SettingsSwitches);
  void created() override;
  void Bind(Toggle& toggle, const char* key, void (SettingsSwitches::*apply)(bool), std::string click = {});
  void SetMusic(bool isOn);
  void SetSFX(bool isOn);
  void SetNotifications(bool isOn);
  void SetVibration(bool isOn);

  Ref<Toggle> music_, sfx_, notifications_, vibration_;
  Preferences* preferences_ = nullptr;
  SignalBus* signals_ = nullptr;
  QuorMixerAdjuster* mixer_ = nullptr;
  IDecorationMode* decorationMode_ = nullptr;
  zeph::IZephPush* push_ = nullptr;
  int screenSequenceID_ = 0;
  Subscriptions listening_;
  WANTS(SettingsSwitches, preferences_, signals_, maybe(mixer_), maybe(decorationMode_), maybe(push_));
};

}  // namespace ladle::world::inline ui
