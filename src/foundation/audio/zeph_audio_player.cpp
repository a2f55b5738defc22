#include "foundation/audio/zeph_audio_player.hpp"

#include <algorithm>
#include <cmath>

#include "foundation/audio/audio_player.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline audio {

FIELDS(ZephAudioPlayer, audioIdentifier_, overrideParameters_, parameters_)
METHODS(ZephAudioPlayer, Play)

void ZephAudioPlayer::Play() {
  if (audioPlayer_ && !isEnding())
    PlayWhenReady(overrideParameters_ ? std::optional(parameters_) : std::nullopt).forget();
}

void ZephAudioPlayer::PlayNote(int step) {
  constexpr float semitones[] = {0, 2, 4, 7, 9, 12, 14, 16, 19};
  AudioParameters parameters = parameters_;
  parameters.pitch *= std::exp2(semitones[std::clamp(step, 0, int(std::size(semitones)) - 1)] / 12);
  if (audioPlayer_ && !isEnding()) PlayWhenReady(parameters).forget();
}

Task<> ZephAudioPlayer::PlayWhenReady(std::optional<AudioParameters> parameters) {
  using enum IAudioPlayer::Patience;
  if (!co_await audioPlayer_->WaitUntilClipReady(audioIdentifier_, token(), "AUDIO_PLAYER", FiveSeconds)) co_return;
  audioPlayer_->PlayAudio(audioIdentifier_, {}, std::move(parameters)).forget();
}

}  // namespace ladle::zeph::inline audio
