#pragma once
#include <string>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "kernel/colour.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// Steam, sparks, confetti: many small things that live for a moment, "effects/steam.json". Pairs are the least and the
/// most, and each particle draws its own value between them.
struct ParticleEffect {
  enum class Source { Point, Ball, Ring, Box };
  friend ENUM(Source, Point, Ball, Ring, Box);

  // When they come
  float length = 1;  // seconds for which it gives out particles
  bool isLooping = true;
  float rate = 10;  // a second
  int burst = 0;    // that many at once, at the start of each round

  // Where they start and how they move, in the emitter's space
  Source source = Source::Point;
  glm::vec3 size{1};  // of the source, from edge to edge
  glm::vec3 slowest{0}, fastest{0};
  glm::vec2 outwards{0};    // speed away from the middle
  glm::vec3 pull{0};        // speed gained in a second, downwards for gravity; in the world's space
  float drag = 0;           // share of the speed lost in a second, roughly
  bool isAttached = false;  // they move along with the emitter; else each goes its own way once it is out

  // What they look like. Scales and colours are passed through evenly during a life.
  glm::vec2 life{1};  // seconds
  glm::vec2 width{0.2f};
  std::vector<float> scales;
  std::vector<Colour> colours;     // of all
  std::vector<Colour> variations;  // each has one of these too, multiplied
  glm::vec2 spin{0};               // degrees a second
  std::string mesh;                // "meshes/puff.json"; none: a flat picture that faces the viewer
  std::string icon;                // the picture's name; none: a plain disc
  DESCRIBED(ParticleEffect);
};

}  // namespace ladle
