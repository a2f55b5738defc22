#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/sound/clip.hpp"
#include "foundation/audio/audio_collection.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline audio {

/// Keeps collections of sounds at hand. Each load is counted, and wants its release.
class IAudioLoader {
 public:
  virtual ~IAudioLoader() = default;
  virtual Task<> LoadCollection(CancelToken token, std::string collectionIdentifier) = 0;
  virtual void ReleaseCollection(const std::string& collectionIdentifier) = 0;
};

/// What an address stands for.
struct AudioClip {
  std::shared_ptr<const SoundClip> sound;
  AudioParameters parameters;
};

/// Plays sounds by their addresses, "collection/clip". Most callers want a ZephAudioPlayer on their object instead.
class IAudioPlayer {
 public:
  enum class Patience { FiveSeconds, Endless };
  virtual ~IAudioPlayer() = default;

  /// Whether the address's collection came. If not, a warning is logged, in which `log` names who asked.
  virtual Task<bool> WaitUntilClipReady(std::string address, CancelToken token, std::string log, Patience patience) = 0;
  /// None, with a warning, when the collection lacks the clip. Throws when the collection is not loaded.
  virtual std::optional<AudioClip> GetAudioClip(const std::string& address) = 0;
  /// Ends with the sound. The token ends only the wait: the sound plays on.
  virtual Task<> PlayAudio(std::string address, CancelToken token = {},
                           std::optional<AudioParameters> overrideParameters = {}) = 0;

  virtual Subscription RegisterToUnload(std::function<void()> callback) = 0;
  /// The player leaves this world: its sounds stop, and those who registered are told.
  virtual void WorldClosing() = 0;
};

}  // namespace ladle::zeph::inline audio
