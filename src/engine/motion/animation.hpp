#pragma once
#include <memory>
#include <string>
#include <vector>

#include <glm/vec3.hpp>

#include "kernel/describe.hpp"

/// Animations as data: clips that move the parts of an object, and a controller that says when which one plays.
namespace ladle {

/// Moves one part. Values are relative to how the part stands at rest, so that one clip fits many bodies: positions and
/// Euler degrees are added, scales multiplied.
struct ClipTrack {
  enum class Moves { Position, Rotation, Scale };
  friend ENUM(Moves, Position, Rotation, Scale);
  struct Key {
    float time = 0;
    glm::vec3 value{0};
    DESCRIBED(Key);
  };
  std::string part;  // path below the animator's object; empty: the object itself
  Moves moves = Moves::Position;
  bool isSmooth = true;  // eases in and out between keys
  std::vector<Key> keys;
  glm::vec3 at(float time) const;
  DESCRIBED(ClipTrack);
};

/// Something that happens at a moment of the clip.
struct ClipEvent {
  float time = 0;
  std::string call;
  std::string with;
  DESCRIBED(ClipEvent);
};

struct Clip {
  float length = 1;
  bool isLooping = false;
  std::vector<ClipTrack> tracks;
  std::vector<ClipEvent> events;  // in order of time
  DESCRIBED(Clip);
};

struct AnimatorCondition {
  enum class Is { Set, Unset, Above, Below, Equal };  // a trigger is used up by the transition it starts
  friend ENUM(Is, Set, Unset, Above, Below, Equal);
  std::string parameter;
  Is is = Is::Set;
  float value = 0;
  DESCRIBED(AnimatorCondition);
};

struct AnimatorTransition {
  std::string to;
  std::vector<AnimatorCondition> when;
  float after = -1;  // not before this share of the clip has played; less than 0: at any time
  float fade = 0.12f;
  DESCRIBED(AnimatorTransition);
};

struct AnimatorState {
  std::string name, clip;
  float speed = 1;
  std::string speedParameter;   // multiplies the speed
  std::string offsetParameter;  // the share of the clip at which it begins
  std::vector<AnimatorTransition> next;
  DESCRIBED(AnimatorState);
};

struct AnimatorParameter {
  enum class Kind { Trigger, Bool, Integer, Float };
  friend ENUM(Kind, Trigger, Bool, Integer, Float);
  std::string name;
  Kind kind = Kind::Trigger;
  float value = 0;
  DESCRIBED(AnimatorParameter);
};

/// Shared by all animators that play it. It starts with its first state.
struct AnimatorController {
  std::vector<AnimatorParameter> parameters;
  std::vector<AnimatorState> states;
  std::vector<AnimatorTransition> fromAny;
  std::vector<std::pair<std::string, Clip>> clips;
  /// The clips of layer 1, 2 and so on. Each takes over the parts that it moves, as much as its weight says.
  std::vector<std::string> layers;

  /// Looks names up once, when everything is filled in. Answers what does not fit together, one line each.
  std::vector<std::string> prepare();

  struct Step {  // a transition with names looked up
    int to = -1;
    float after = -1, fade = 0;
    struct Test {
      int parameter;
      AnimatorCondition::Is is;
      float value;
    };
    std::vector<Test> tests;
  };
  struct Prepared {
    const Clip* clip = nullptr;
    int speedParameter = -1, offsetParameter = -1;
    std::vector<Step> steps;  // those from any state come first
  };
  std::vector<Prepared> prepared;  // the states, then the layers
  DESCRIBED(AnimatorController);
};

}  // namespace ladle
