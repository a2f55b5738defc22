#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle {

struct SoundGroupSettings {
  std::string name;
  std::string parent;  // one that stands before it
  float volume = 0;    // decibels
  /// The name under which the game sets this group's volume; none: it can't.
  std::string parameter;
  /// The same for its low-pass, in hertz.
  std::string lowPassParameter;

  DESCRIBED(SoundGroupSettings);
};

/// A balance between groups that the game can fade to.
struct MixerSnapshot {
  std::string name;
  /// Decibels by group, on top of the group's own volume; 0 for those that are not named.
  std::map<std::string, float> volumes;

  DESCRIBED(MixerSnapshot);
};

/// The content "mixer.json".
struct MixerSettings {
  std::vector<SoundGroupSettings> groups;
  /// For sounds that name no group.
  std::string defaultGroup;
  /// The first holds at the start.
  std::vector<MixerSnapshot> snapshots;
  /// How many sounds can be heard at once.
  int voices = 32;

  bool hasGroup(std::string_view name) const;
  /// Answers which groups are named but not there.
  std::vector<std::string> prepare();
  DESCRIBED(MixerSettings);
};

}  // namespace ladle
