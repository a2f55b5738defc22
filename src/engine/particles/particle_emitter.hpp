#pragma once
#include <memory>
#include <vector>

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "kernel/colour.hpp"
#include "kernel/random.hpp"

namespace ladle {

struct Mesh;
class Texture;
struct ParticleEffect;
struct WorldFrame;

/// Gives out the particles of one effect. Time passes with advance(), which only counts; the particles themselves are
/// moved when they are drawn, so an emitter that nobody sees costs nothing.
class ParticleEmitter {
 public:
  explicit ParticleEmitter(std::shared_ptr<const ParticleEffect> effect, std::uint64_t seed = 1);

  /// Starts from the beginning; what is in the air stays there.
  void play();
  /// No more come; those in the air live on.
  void stop();
  /// Stops and removes all.
  void clear();
  /// Whether more are still to come.
  bool isEmitting() const { return isEmitting_; }
  /// Emitting, or with particles in the air.
  bool isAlive() const { return isEmitting_ || time_ < end_; }

  /// Multiplies the effect's rate and burst.
  void setAmount(float share) { amount_ = share; }
  /// Multiplies the source's size.
  void setSpread(float share) { spread_ = share; }
  /// Multiplies the particles' colours.
  void setColour(const Colour& colour) { colour_ = colour; }

  void advance(double seconds);

  /// What to draw the particles as; neither: a plain disc.
  struct Looks {
    const Mesh* mesh = nullptr;
    const Texture* texture = nullptr;
    glm::vec2 low{0}, high{1};  // the picture's part of the texture
  };
  /// Adds the particles as they are now to a frame whose camera is set. `place` is where the emitter stands.
  void draw(WorldFrame& frame, const glm::mat4& place, const Looks& looks);

 private:
  struct Particle {
    glm::vec3 place, speed;
    float age, life, width, turn, spin;
    std::uint32_t variation;
  };
  void catchUp(const glm::mat4& place);
  void step(double from, double to, const glm::mat4& place);
  void emit(float age, const glm::mat4& place);

  std::shared_ptr<const ParticleEffect> effect_;
  Random random_;
  std::vector<Particle> particles_;
  Colour colour_;
  float amount_ = 1, spread_ = 1;
  bool isEmitting_ = false;
  double time_ = 0, drawn_ = 0;            // now, and what the particles have reached
  double start_ = 0, stop_ = 0, end_ = 0;  // of emitting, and of the last particle's life
  double due_ = 0;                         // particles, in parts of one
};

}  // namespace ladle
