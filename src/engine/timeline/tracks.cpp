// The tracks that every timeline may have.
#include "engine/motion/animator.hpp"
#include "engine/timeline/timeline.hpp"

namespace ladle {

/// Its object is active within the clips, and only there.
struct ActivationTrack final : TimelineTrack {
  std::vector<TimelineClip> clips;

  Mixer createMixer(Object& bound) const override {
    return [this, &bound](float time) { bound.setActive(heaviestAt(clips, time) != nullptr); };
  }
  DESCRIBED(ActivationTrack);
};
FIELDS_OF(ActivationTrack, TimelineTrack, clips)

/// Sets its object's local position, Euler degrees or scale. Other than in an animation, these are the very values.
struct MotionTrack final : TimelineTrack {
  ClipTrack::Moves moves = ClipTrack::Moves::Position;
  bool smooth = true;
  std::vector<ClipTrack::Key> keys;

  Mixer createMixer(Object& bound) const override {
    return [&bound, track = ClipTrack{{}, moves, smooth, keys}](float time) {
      switch (track.moves) {
        case ClipTrack::Moves::Position:
          return bound.setLocalPosition(track.at(time));
        case ClipTrack::Moves::Rotation:
          return bound.setLocalEuler(track.at(time));
        case ClipTrack::Moves::Scale:
          return bound.setLocalScale(track.at(time));
      }
    };
  }
  DESCRIBED(MotionTrack);
};
FIELDS_OF(MotionTrack, TimelineTrack, moves, smooth, keys)

/// Sends its object's Animator to a state whenever it comes into a clip.
struct AnimationTrack final : TimelineTrack {
  struct Clip : TimelineClip {
    std::string state;
    DESCRIBED(Clip);
  };
  std::vector<Clip> clips;

  Mixer createMixer(Object& bound) const override {
    return [this, animator = Ref(bound.get<Animator>()), last = static_cast<const Clip*>(nullptr)](float time) mutable {
      const Clip* clip = heaviestAt(clips, time);
      if (std::exchange(last, clip) != clip && clip && animator) animator->play(clip->state);
    };
  }
  DESCRIBED(AnimationTrack);
};
FIELDS_OF(AnimationTrack::Clip, TimelineClip, state)
FIELDS_OF(AnimationTrack, TimelineTrack, clips)

}  // namespace ladle
