/*
 * Ties one world's sound to the shared mixer: its volumes, its muting and the snapshot for ambient
 * or jukebox music. Inject reads the volumes to which the Open methods return, so it has to come
 * before created, which uses the injected objects. World and jukebox events then both lead to
 * FadeToMusic, which picks the snapshot from the last known jukebox state.
 */
#include "game/presentation/audio/mixer_adjuster.hpp"

#include <stdexcept>

#include "engine/device/preferences.hpp"
#include "engine/scene/scene.hpp"
#include "engine/sound/mixer.hpp"
#include "game/world_core/interfaces/world_manager.hpp"

namespace ladle::world::inline quor_audio {
namespace {

constexpr std::string_view initialVolumeKey = "InitialVolume";

}  // namespace

FIELDS(QuorMixerAdjuster, crossFadeDuration_, musicVolumeExportedString_, sfxVolumeExportedString_, worldSFXString_)

void QuorMixerAdjuster::Inject(Mixer& mixer, Preferences& preferences, RestaurantBoostOfferManager& boosts,
                               universe::IWorldManager& world) {
  mixer_ = &mixer;
  boosts_ = &boosts;
  world_ = &world;
  // A stored volume wins over the mixer's own, and is written back at once. If the mixer starts at
  // -5 and nothing is stored, -5 is kept; should the mixer later start at -8, -5 still holds.
  initialMusicVolume_ = preferences.real(initialVolumeKey, Initial(musicVolumeExportedString_));
  preferences.set(initialVolumeKey, initialMusicVolume_);
  initialSFXVolume_ = Initial(sfxVolumeExportedString_);
  initialWorldSFXVolume_ = Initial(worldSFXString_);
}

/// Not what it is now: the mixer outlives the worlds, and may be muted when this one comes.
float QuorMixerAdjuster::Initial(const std::string& parameter) const {
  auto decibels = mixer_->initialParameter(parameter);
  if (!decibels) throw std::logic_error("QuorMixerAdjuster: Wrong music volume export string.");
  return *decibels;
}

void QuorMixerAdjuster::Set(const std::string& parameter, float decibels) {
  // Before the injection there is no mixer, and the call does nothing.
  if (mixer_) mixer_->setParameter(parameter, decibels);
}

void QuorMixerAdjuster::created() {
  listening_ += boosts_->RegisterToJukeboxBoost(*this, {BoostStateEnum::BoostActive});
  listening_ += world_->BindToWorldState([this](bool isActive) {
    mixer_->setSceneMuted(scene().id(), !isActive);
    FadeToMusic();
  });
}

void QuorMixerAdjuster::destroyed() {
  // The listeners go first, so that no late report mutes the scene again after its mute has been
  // lifted.
  listening_.clear();
  mixer_->stopScene(scene().id());
  mixer_->setSceneMuted(scene().id(), false);
}

void QuorMixerAdjuster::StateStarted(BoostStateEnum, const JukeboxBoostData&) {
  isShowOn_ = true;
  FadeToMusic();
}

void QuorMixerAdjuster::StateEnded(BoostStateEnum, const JukeboxBoostData&) {
  isShowOn_ = false;
  FadeToMusic();
}

// The snapshot belongs to the whole mixer, so an inactive world must not touch it. Its jukebox
// state is still recorded, and the next report of the world's state fades by it.
void QuorMixerAdjuster::FadeToMusic() {
  if (world_->IsActive()) mixer_->fadeToSnapshot(isShowOn_ ? "ShowMusicOpen" : "AmbientMusicOpen", crossFadeDuration_);
}

}  // namespace ladle::world::inline quor_audio
