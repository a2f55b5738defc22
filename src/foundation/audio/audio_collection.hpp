#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline audio {

/// How a clip is played.
struct AudioParameters {
  float volume = 1, pitch = 1;
  float detune = 0;  // semitones by which each play may be higher or lower
  /// A group of mixer.json. Without one, the clip is heard through the mixer's default group.
  std::string audioMixerGroup;

  void Parse(SoundSource& source, const Mixer& mixer) const;
  DESCRIBED(AudioParameters);
};

struct AudioIndex {
  std::string identifier;
  std::string clip;  // the name of a file in sounds/; the identifier, if none is given
  AudioParameters parameters;

  DESCRIBED(AudioIndex);
};

/// Sounds that are loaded and released together: a file in audio/, known by its address.
struct AudioCollection {
  std::string collectionIdentifier;
  std::string audioMixerGroup;  // of the entries that name none
  std::vector<AudioIndex> audios;

  bool HasAudio(std::string_view identifier) const { return GetAudio(identifier); }
  /// The first of that name; nullptr when there is none.
  const AudioIndex* GetAudio(std::string_view identifier) const;

  void afterRead();
  DESCRIBED(AudioCollection);
};

/// "UI/coin": a collection and an entry of it.
struct AudioAddress {
  std::string collection, identifier;

  /// None unless there is exactly one slash.
  static std::optional<AudioAddress> Split(std::string_view address);
};

}  // namespace ladle::zeph::inline audio
