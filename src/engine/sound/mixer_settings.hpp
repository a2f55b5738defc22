#pragma once
#include <string>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle {

struct SoundGroupSettings {
  std::string name;
  std::string parent;  // one that stands before it
  float volume = 0;    // decibels
  /// The name under which the game sets this group's volume; none: it can't.
  std::string parameter;

  DESCRIBED(SoundGroupSettings);
};

/// The content "mixer.json".
struct MixerSettings {
  std::vector<SoundGroupSettings> groups;
  /// How many sounds can be heard at once.
  int voices = 32;

  /// Answers which groups do not find their parent.
  std::vector<std::string> prepare();
  DESCRIBED(MixerSettings);
};

}  // namespace ladle
