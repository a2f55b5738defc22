#include "foundation/audio/zeph_audio_player.hpp"

#include "foundation/audio/audio_player.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline audio {

FIELDS(ZephAudioPlayer, audioIdentifier_, overrideParameters_, parameters_)
METHODS(ZephAudioPlayer, Play)

void ZephAudioPlayer::Inject(IAudioPlayer* audioPlayer) {
  audioPlayer_ = audioPlayer;
}

void ZephAudioPlayer::Play() {
  if (audioPlayer_ && !isEnding()) PlayWhenReady().forget();
}

Task<> ZephAudioPlayer::PlayWhenReady() {
  using enum IAudioPlayer::Patience;
  if (!co_await audioPlayer_->WaitUntilClipReady(audioIdentifier_, token(), "AUDIO_PLAYER", FiveSeconds)) co_return;
  audioPlayer_->PlayAudio(audioIdentifier_, {}, overrideParameters_ ? std::optional(parameters_) : std::nullopt)
      .forget();
}

}  // namespace ladle::zeph::inline audio
