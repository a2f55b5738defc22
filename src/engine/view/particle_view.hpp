#pragma once
#include <optional>
#include <string>

#include "engine/particles/particle_emitter.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// Gives out the particles of an effect where its object stands. Switching the object off removes them; switching it on
/// starts anew. Unseen it costs nothing.
class ParticleView final : public Component {
 public:
  /// The effect's address, "effects/steam.json"; none if it can't be read.
  const ParticleEffect* effect() const { return read_.get(); }
  void setEffect(std::string address);

  void play();
  /// No more come; those in the air live on.
  void stop();
  void clear();
  bool isEmitting();
  /// Until the last particle is gone.
  bool isAlive();

  /// Multiply the effect's number of particles, the size of where they come from, and their colours.
  void setAmount(float share);
  void setSpread(float share);
  void setColour(const Colour& colour);

  /// For drawing.
  void addTo(WorldFrame& frame, const ParticleEmitter::Looks& looks);

 private:
  DESCRIBED(ParticleView);
  void created() override { setEffect(effect_); }
  void enabled() override;
  void disabled() override;
  /// Brings it to the present moment; none without an effect.
  ParticleEmitter* emitter();
  void apply();

  std::string effect_;
  bool playsAtOnce_ = true;
  float amount_ = 1, spread_ = 1;
  Colour colour_;
  std::shared_ptr<const ParticleEffect> read_;
  std::optional<ParticleEmitter> emitter_;
  double time_ = 0;
};

}  // namespace ladle
