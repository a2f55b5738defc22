/*
 * Waits for a clip by its identifier, puts it into the emitter on the same object and starts or
 * stops that emitter. Load, begun by started(), and Play both wait for the clip and pass through
 * TakeClip before DirectPlay. Inject has to come first, as it supplies what they use; with a null
 * audio player both end at once.
 */
#include "foundation/audio/zeph_audio_source.hpp"

#include "engine/scene/object.hpp"
#include "engine/sound/clip.hpp"
#include "engine/sound/mixer.hpp"
#include "engine/world/sound_emitter.hpp"
#include "foundation/audio/audio_player.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline audio {

FIELDS(ZephAudioSource, audioIdentifier_, overrideParameters_, parameters_, PlayOnReady, DontGiveupLoadWithTimeout)
METHODS(ZephAudioSource, DirectPlay, DirectStop)

void ZephAudioSource::Inject(IAudioPlayer* audioPlayer, IZephLogger& logger, Mixer& mixer) {
  audioPlayer_ = audioPlayer;
  logger_ = &logger;
  mixer_ = &mixer;
  if (audioPlayer_) unloading_ = audioPlayer_->RegisterToUnload([this] { LockAudioSource(); });
}

void ZephAudioSource::started() {
  Load().forget();
}

SoundEmitter& ZephAudioSource::Emitter() {
  auto* emitter = object().get<SoundEmitter>();
  return emitter ? *emitter : object().add<SoundEmitter>();
}

SoundSource& ZephAudioSource::AudioSource() {
  return Emitter().source();
}

Task<bool> ZephAudioSource::WaitForCollection(std::string log) {
  using enum IAudioPlayer::Patience;
  co_return co_await audioPlayer_->WaitUntilClipReady(audioIdentifier_, token(), log,
                                                      DontGiveupLoadWithTimeout ? Endless : FiveSeconds);
}

Task<> ZephAudioSource::Load() {
  if (!audioPlayer_) co_return;
  // A failed wait is repeated as long as the identifier can be split into an address; one that
  // cannot ends the load.
  while (!co_await WaitForCollection("LOAD_AUDIO_SOURCE"))
    if (!AudioAddress::Split(audioIdentifier_)) co_return;
  if (TakeClip() && PlayOnReady) DirectPlay();
}

/// Only once, since that would stop the sound and undo a fade.
bool ZephAudioSource::TakeClip() {
  SoundSource& source = AudioSource();
  if (source.clip()) return true;
  auto clip = audioPlayer_->GetAudioClip(audioIdentifier_);
  if (!clip) {
    logger_->E("This audio source doesn't exist: {0}", {audioIdentifier_});
    return false;
  }
  // The clip goes in first; then this component's own parameters or those that came with the clip
  // are applied, as overrideParameters_ says.
  source.setClip(clip->sound);
  (overrideParameters_ ? parameters_ : clip->parameters).Parse(source, *mixer_);
  return true;
}

Task<> ZephAudioSource::Play() {
  if (isLocked_ || !audioPlayer_) co_return;
  // Remembered before the wait: if DirectStop raises the count from 2 to 3 meanwhile, the two
  // differ and the sound is not started.
  int stops = stops_;
  if (co_await WaitForCollection("PLAY_AUDIO_SOURCE") && TakeClip() && stops == stops_) DirectPlay();
}

void ZephAudioSource::DirectPlay() {
  if (isLocked_) return;
  SoundSource& source = AudioSource();
  if (!source.clip() || !source.group())
    logger_->W("ZephAudioSource: Can't Play Audio. Clip: {0}. Mixer: {1}",
               {source.clip() ? audioIdentifier_ : "", source.group() ? source.group()->name() : ""});
  Emitter().play();
}

void ZephAudioSource::DirectStop() {
  ++stops_;
  // Does not go through Emitter(), which would add an emitter just to stop it.
  if (auto* emitter = object().get<SoundEmitter>()) emitter->stop();
}

void ZephAudioSource::LockAudioSource() {
  // Nothing here resets it, so a Load that is still waiting also ends silently in DirectPlay.
  isLocked_ = true;
  DirectStop();
}

}  // namespace ladle::zeph::inline audio
