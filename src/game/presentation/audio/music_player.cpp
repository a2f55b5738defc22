/*
 * Runs a list of sounds and pauses as an endless loop that can be cancelled. Calls, world changes
 * and jukebox events only set flags and then call Refresh, which alone decides between starting
 * the loop and Silence. At most one loop runs at a time, guarded by isPlaying_ and ended through
 * the token of playing_.
 */
#include "game/presentation/audio/music_player.hpp"

#include "engine/scene/scene.hpp"
#include "engine/sound/source.hpp"
#include "foundation/audio/audio_player.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "foundation/logging/logger.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline quor_audio {

CLASS_SPACE("World.BixWorld.QuorAudio")

FIELDS(SongPart, zephAudioSource, loopCount, isDelay, waitForSeconds)
FIELDS(QuorAudioMusicPlayer, songParts_, fadeDuration_, onlyPlayWhenCalled_, canPlayWithJukebox_)
METHODS(QuorAudioMusicPlayer, StartPlaying, StopPlaying)

Task<> QuorAudioMusicPlayer::Begin() {
  listening_ += audioPlayer_->RegisterToUnload([this] { object().destroy(); });
  listening_ += world_->BindToWorldState([this](bool) { Refresh(); });
  // A player that may sound along with the jukebox never hears of it, so its isJukeboxPlaying_
  // stays false.
  if (!canPlayWithJukebox_) listening_ += boosts_->RegisterToJukeboxBoost(*this, {BoostStateEnum::BoostActive});
  co_await when([this] { return world_->LoadingComplete(); });
  co_await seconds(0.1);
  if (!onlyPlayWhenCalled_) StartPlaying();
}

void QuorAudioMusicPlayer::destroyed() {
  // Cleared before the silence, so that no event can start the loop again.
  listening_.clear();
  Silence();
}

void QuorAudioMusicPlayer::StartPlaying() {
  // Resets isPlaying_; otherwise Refresh would take the running loop for the wanted one and not
  // begin at the first part.
  Silence();
  isWanted_ = true;
  Refresh();
}

void QuorAudioMusicPlayer::StopPlaying() {
  isWanted_ = false;
  Refresh();
}

void QuorAudioMusicPlayer::StateStarted(BoostStateEnum, const JukeboxBoostData&) {
  isJukeboxPlaying_ = true;
  Refresh();
}

void QuorAudioMusicPlayer::StateEnded(BoostStateEnum, const JukeboxBoostData&) {
  isJukeboxPlaying_ = false;
  Refresh();
}

void QuorAudioMusicPlayer::Refresh() {
  if (!isWanted_ || isJukeboxPlaying_ || isEnding() || !world_->IsActive()) return Silence();
  if (std::exchange(isPlaying_, true)) return;
  // Each loop gets a source of its own, as the last one may have been cancelled.
  playing_ = CancelSource();
  PlaySongInLoop(playing_.token()).forget();
}

void QuorAudioMusicPlayer::Silence() {
  if (!std::exchange(isPlaying_, false)) return;
  playing_.cancel();
  for (SongPart& part : songParts_)
    if (part.zephAudioSource) part.zephAudioSource->DirectStop();
}

Task<> QuorAudioMusicPlayer::PlaySongInLoop(CancelToken token) {
  if (songParts_.empty()) co_return logger_->W("Song List is empty");
  for (;;) {
    for (const SongPart& part : songParts_) {
      // Caught for each part, so that one failing sound is logged and the round goes on with the
      // next.
      try {
        co_await PlayPart(part, token);
      } catch (const std::exception& failure) {
        logger_->E("Exception at QuorAudioMusicPlayer.PlaySongInLoop({0}): {1}",
                   {part.zephAudioSource ? part.zephAudioSource->object().name() : "", failure.what()});
      }
    }
    co_await nextFrame(token);  // a pass may take no time at all
  }
}

// Takes its part by value, so the coroutine has a copy across its waits. A clip of 30 seconds with
// a loopCount of 2 is stopped after 60.
Task<> QuorAudioMusicPlayer::PlayPart(SongPart part, CancelToken token) {
  if (part.isDelay) co_return co_await seconds(part.waitForSeconds, token);
  // Comes after the pause, so a leading pause does not use up the first time. The flag is never
  // reset: a later StartPlaying has no fade. With a single sound, the first round only begins the
  // fade and the round of the next frame plays it.
  if (!std::exchange(isFirstAudioPlayed_, true)) co_return FadeIn(*part.zephAudioSource);
  co_await part.zephAudioSource->Play().endedBy(token);
  auto clip = part.zephAudioSource->AudioSource().clip();
  if (!clip) co_return co_await seconds(60, token);  // the source has said what it lacks
  co_await seconds(clip->length() * part.loopCount, token);
  part.zephAudioSource->DirectStop();
}

void QuorAudioMusicPlayer::FadeIn(zeph::ZephAudioSource& part) {
  // Read before the volume drops to 0, since the fade scales it: halfway through, the sound has
  // half of it.
  float full = part.AudioSource().volume();
  part.AudioSource().setVolume(0);
  scene().part<Tweens>().run(part, fadeDuration_,
                             [&part, full](float done) { part.AudioSource().setVolume(full * done); });
}

}  // namespace ladle::world::inline quor_audio
