#pragma once
#include <optional>
#include <string>

#include "engine/scene/component.hpp"
#include "foundation/audio/audio_collection.hpp"
#include "foundation/audio/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline audio {

/// Plays one sound whenever it is asked to, by code, a button or a clip's event. Sounds overlap, and ring on when the
/// object goes. It works on an inactive object too, and is silent where there is no audio manager.
///
///   "ZephAudioPlayer": {"audioIdentifier": "UI/coin"}
class ZephAudioPlayer final : public Component {
 public:
  /// Waits up to five seconds for the sound's collection.
  void Play();
  /// So many notes higher on the scale C D E G A, for what climbs step by step. Eight at the most.
  void PlayNote(int step);

 private:
  DESCRIBED(ZephAudioPlayer);
  Task<> PlayWhenReady(std::optional<AudioParameters> parameters);

  std::string audioIdentifier_;
  bool overrideParameters_ = false;  // notes always go by them
  AudioParameters parameters_;
  IAudioPlayer* audioPlayer_ = nullptr;
  WANTS(ZephAudioPlayer, maybe(audioPlayer_));
};

}  // namespace ladle::zeph::inline audio
