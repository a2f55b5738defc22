#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/world_core/forward.hpp"

namespace ladle::world::inline quor_audio {

/// Switches music and sounds off and on again, and fades between the restaurant's tune and the jukebox's. Its world
/// is only heard while the player is in it. It works from the moment it has its dependencies; they fail when the mixer
/// lacks one of the parameters.
class QuorMixerAdjuster final : public Component, public IJukeboxBoostOfferListener {
 public:
  INJECT(QuorMixerAdjuster, (Mixer & mixer, Preferences& preferences, RestaurantBoostOfferManager& boosts,
                             universe::IWorldManager& world));

  void OpenMusicVolume() { Set(musicVolumeExportedString_, initialMusicVolume_); }
  void CloseMusicVolume() { Set(musicVolumeExportedString_, silent); }
  void OpenSFXVolume() { Set(sfxVolumeExportedString_, initialSFXVolume_); }
  void CloseSFXVolume() { Set(sfxVolumeExportedString_, silent); }
  void OpenWorldSFXVolume() { Set(worldSFXString_, initialWorldSFXVolume_); }
  void CloseWorldSFXVolume() { Set(worldSFXString_, silent); }

  void StateStarted(BoostStateEnum state, const JukeboxBoostData& boostData) override;
  void StateEnded(BoostStateEnum state, const JukeboxBoostData& boostData) override;

 private:
  DESCRIBED(QuorMixerAdjuster);
  static constexpr float silent = -80;  // decibels

  void created() override;
  void destroyed() override;
  float Initial(const std::string& parameter) const;
  void Set(const std::string& parameter, float decibels);
  void FadeToMusic();

  float crossFadeDuration_ = 1;
  std::string musicVolumeExportedString_, sfxVolumeExportedString_, worldSFXString_;

  Mixer* mixer_ = nullptr;
  RestaurantBoostOfferManager* boosts_ = nullptr;
  universe::IWorldManager* world_ = nullptr;
  float initialMusicVolume_ = 0, initialSFXVolume_ = 0, initialWorldSFXVolume_ = 0;
  bool isShowOn_ = false;
  Subscriptions listening_;
};

}  // namespace ladle::world::inline quor_audio
