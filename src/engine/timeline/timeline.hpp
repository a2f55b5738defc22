#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "kernel/describe.hpp"

/// A little film as data: tracks that each drive one object, by clips that lie on a line of time.
///
///   {"length": 4, "tracks": [
///     {"$type": "MotionTrack", "target": "Car", "keys": [{"time": 0, "value": [-30, 0, 0]}, {"time": 4}]},
///     {"$type": "ActivationTrack", "target": "Car/Lights", "clips": [{"start": 1, "length": 3}]}]}
namespace ladle {

/// A stretch of a track, in seconds. A track's own kind of clip adds what happens there.
struct TimelineClip {
  float start = 0, length = 1;
  float easeIn = 0, easeOut = 0;  // where it overlaps another, the two cross instead

  float end() const { return start + length; }
  /// From 0 to 1.
  float weightAt(float time) const;
  /// Makes the two cross for as long as they overlap.
  void crossInto(TimelineClip& next);
  DESCRIBED(TimelineClip);
};

/// For a track's afterRead().
template <class Clip>
void crossOverlaps(std::vector<Clip>& clips) {
  std::ranges::stable_sort(clips, {}, &Clip::start);
  for (std::size_t i = 1; i < clips.size(); ++i) clips[i - 1].crossInto(clips[i]);
}

/// The earlier one of equals; nullptr when none has any weight.
template <class Clip>
const Clip* heaviestAt(const std::vector<Clip>& clips, float time, auto counts) {
  const Clip* heaviest = nullptr;
  for (const Clip& clip : clips)
    if (counts(clip) && clip.weightAt(time) > (heaviest ? heaviest->weightAt(time) : 0)) heaviest = &clip;
  return heaviest;
}
template <class Clip>
const Clip* heaviestAt(const std::vector<Clip>& clips, float time) {
  return heaviestAt(clips, time, [](const Clip&) { return true; });
}

/// A new kind needs only to be described: data names it by "$type".
struct TimelineTrack {
  /// Makes its object what it is at that time, wherever it was before.
  using Mixer = std::function<void(float time)>;

  virtual ~TimelineTrack() = default;
  /// For one playing; none when the object is of the wrong kind. It is not called once the object or the track is gone.
  virtual Mixer createMixer(Object& bound) const = 0;

  std::string target;  // a path from the player's object
  DESCRIBED(TimelineTrack);
};

/// Shared by all who play it.
struct Timeline {
  float length = 1;
  std::vector<std::unique_ptr<TimelineTrack>> tracks;
  DESCRIBED(Timeline);
};

}  // namespace ladle
