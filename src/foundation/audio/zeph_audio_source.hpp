#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "foundation/audio/audio_collection.hpp"
#include "foundation/audio/forward.hpp"
#include "foundation/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline audio {

/// Puts one clip into the SoundEmitter beside it, which it adds if need be, and starts and stops it: for what loops or
/// must be cut short. Once its world is closing it stays silent for good.
///
///   "SoundEmitter": {"loops": true}, "ZephAudioSource": {"audioIdentifier": "World/sizzle"}
class ZephAudioSource final : public Component {
 public:
  INJECT(ZephAudioSource, (IAudioPlayer * audioPlayer, IZephLogger& logger, Mixer& mixer));

  /// It does so by itself when it starts.
  Task<> Load();
  /// From the beginning, as soon as the clip is there; unless it is stopped meanwhile.
  Task<> Play();
  /// From the beginning, now.
  void DirectPlay();
  void DirectStop();
  void LockAudioSource();

  SoundSource& AudioSource();

 private:
  DESCRIBED(ZephAudioSource);
  void started() override;
  SoundEmitter& Emitter();
  Task<bool> WaitForCollection(std::string log);
  bool TakeClip();

  std::string audioIdentifier_;
  bool overrideParameters_ = false;
  AudioParameters parameters_;
  bool PlayOnReady = false, DontGiveupLoadWithTimeout = false;

  IAudioPlayer* audioPlayer_ = nullptr;
  IZephLogger* logger_ = nullptr;
  Mixer* mixer_ = nullptr;
  bool isLocked_ = false;
  int stops_ = 0;
  Subscription unloading_;
};

}  // namespace ladle::zeph::inline audio
