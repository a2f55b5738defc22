/*
 * Moves particles only when they are drawn. advance() just counts time; draw() takes the particles
 * from drawn_ to time_ in steps of at most 1/30 s, then adds those with a width to the frame as
 * meshes or sprites. A step ages and moves the old ones, removes the dead and emits new ones for
 * the part of it between start_ and stop_. All chance comes from one seeded generator, so the
 * order of its draws matters.
 */
#include "engine/particles/particle_emitter.hpp"

#include <algorithm>
#include <cmath>
#include <limits>

#include <glm/glm.hpp>

#include "engine/gpu/world_frame.hpp"
#include "engine/particles/particle_effect.hpp"
#include "engine/space/space.hpp"

namespace ladle {

FIELDS(ParticleEffect, length, (isLooping, "loop"), rate, burst, source, size, slowest, fastest, outwards, pull, drag,
       (isAttached, "attached"), life, width, scales, colours, variations, spin, mesh, icon)

namespace {

using glm::vec3;

constexpr double longestStep = 1 / 30.;
constexpr std::size_t mostParticles = 1000;

/// What a list of values has come to after this share of the way through it.
template <class T, class Mix>
T passing(const std::vector<T>& values, float share, T otherwise, Mix mix) {
  if (values.empty()) return otherwise;
  // With three values and a share of 0.75 the place is 1.5: halfway between the second and the
  // third. A single value mixes with itself.
  float place = share * float(values.size() - 1);
  std::size_t first = std::min(std::size_t(place), values.size() - 1), next = std::min(first + 1, values.size() - 1);
  return mix(values[first], values[next], place - float(first));
}

vec3 direction(Random& random) {
  // An even height gives even directions, since slices of equal height cover equal areas of a
  // sphere.
  float height = random.between(-1.f, 1.f), round = random.between(0.f, 6.2831853f);
  float radius = std::sqrt(1 - height * height);
  return {radius * std::sin(round), height, radius * std::cos(round)};
}

// Places lie in a source one unit across, which emit() stretches to its size.
vec3 startingPlace(ParticleEffect::Source source, Random& random) {
  using enum ParticleEffect::Source;
  switch (source) {
    case Point:
      return vec3(0);
    case Ball:
      // The cube root fills the ball evenly; without it, particles would crowd in the middle.
      return direction(random) * std::cbrt(float(random.unit())) / 2.f;
    case Ring: {
      float round = random.between(0.f, 6.2831853f);
      return vec3(std::sin(round), 0, std::cos(round)) / 2.f;
    }
    case Box:
      return {random.between(-0.5f, 0.5f), random.between(-0.5f, 0.5f), random.between(-0.5f, 0.5f)};
  }
  return vec3(0);
}

Colour times(const Colour& a, const Colour& b) {
  return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

}  // namespace

ParticleEmitter::ParticleEmitter(std::shared_ptr<const ParticleEffect> effect, std::uint64_t seed)
    : effect_(std::move(effect)), random_(seed) {}

void ParticleEmitter::play() {
  isEmitting_ = true;
  start_ = time_;
  stop_ = effect_->isLooping ? std::numeric_limits<double>::infinity() : start_ + effect_->length;
  // Particles of an earlier round may outlive this one, so the end never moves forward in time. A
  // looping effect has an endless end until stop() sets one.
  end_ = std::max(end_, stop_ + effect_->life.y);
}

void ParticleEmitter::stop() {
  if (!isEmitting_) return;
  isEmitting_ = false;
  stop_ = std::min(stop_, time_);
  end_ = stop_ + effect_->life.y;
}

void ParticleEmitter::clear() {
  stop();
  particles_.clear();
  // With drawn_ left behind, the next draw would emit for the time before the clearing.
  end_ = drawn_ = time_;
}

void ParticleEmitter::advance(double seconds) {
  time_ += seconds;
  if (time_ >= stop_) isEmitting_ = false;
}

void ParticleEmitter::catchUp(const glm::mat4& place) {
  if (time_ - drawn_ > effect_->life.y) {  // nothing from before is left
    particles_.clear();
    // With lives of up to 2 s, an emitter unseen for 60 s is worked out for the last 2 s only.
    drawn_ = time_ - effect_->life.y;
  }
  while (drawn_ < time_) {
    double next = std::min(time_, drawn_ + longestStep);
    step(drawn_, next, place);
    drawn_ = next;
  }
}

void ParticleEmitter::step(double from, double to, const glm::mat4& place) {
  // An exponential slows particles by the same share however the time is cut into steps.
  float seconds = float(to - from), kept = std::exp(-effect_->drag * seconds);
  for (Particle& particle : particles_) {
    particle.age += seconds;
    particle.speed = (particle.speed + effect_->pull * seconds) * kept;
    particle.place += particle.speed * seconds;
    particle.turn += particle.spin * seconds;
  }
  std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });

  double begin = std::max(from, start_), end = std::min(to, stop_);
  if (begin >= end) return;
  double length = std::max(effect_->length, 0.01f);
  // Counts the rounds begun before a time. With a length of 2 s, a step from 1.99 to 2.02 s after
  // the start gives 2 - 1 = 1 burst. Without looping, only the step that begins at start_ has one.
  auto roundsBefore = [&](double time) { return std::ceil((time - start_) / length); };
  double rounds = effect_->isLooping ? roundsBefore(end) - roundsBefore(begin) : begin == start_;
  constexpr double most = mostParticles;  // of any more, none would find room
  for (double i = std::min(std::round(rounds * effect_->burst * amount_), most); i > 0; --i)
    emit(float(to - begin), place);
  // Keeps the fraction for later steps: a rate of 10 adds a third of a particle in 1/30 s.
  due_ = std::min(due_ + effect_->rate * amount_ * (end - begin), most);
  // Random ages spread the particles over the step, so they don't come out in clumps.
  for (; due_ >= 1; --due_) emit(float(to - begin) * float(random_.unit()), place);
}

void ParticleEmitter::emit(float age, const glm::mat4& place) {
  if (particles_.size() >= mostParticles) return;
  const ParticleEffect& effect = *effect_;
  auto draw = [this](glm::vec2 range) { return random_.between(range.x, range.y); };
  vec3 shape = startingPlace(effect.source, random_);
  // The middle has no direction outwards, so a point source sends each particle a random way.
  vec3 out = glm::length(shape) > 0 ? glm::normalize(shape) : direction(random_);
  vec3 speed = out * draw(effect.outwards);
  for (int axis : {0, 1, 2}) speed[axis] += random_.between(effect.slowest[axis], effect.fastest[axis]);
  vec3 start = shape * effect.size * spread_;
  // Free particles are put into the world's space once, here. Attached ones stay in the emitter's,
  // and draw() places them anew each time.
  if (!effect.isAttached) {
    start = vec3(place * glm::vec4(start, 1));
    speed = glm::mat3(place) * speed;
  }
  std::size_t variation = effect.variations.empty() ? 0 : random_.index(effect.variations.size());
  particles_.push_back({start + speed * age, speed, age, draw(effect.life), draw(effect.width),
                        random_.between(0.f, 360.f), draw(effect.spin), std::uint32_t(variation)});
}

void ParticleEmitter::draw(WorldFrame& frame, const glm::mat4& place, const Looks& looks) {
  catchUp(place);
  for (const Particle& particle : particles_) {
    float share = std::min(particle.age / particle.life, 1.f);
    float width = particle.width *
                  passing(effect_->scales, share, 1.f, [](float a, float b, float t) { return glm::mix(a, b, t); });
    if (width <= 0) continue;
    Colour colour = times(colour_, passing(effect_->colours, share, Colour{}, mix));
    if (!effect_->variations.empty()) colour = times(colour, effect_->variations[particle.variation]);
    vec3 at = effect_->isAttached ? vec3(place * glm::vec4(particle.place, 1)) : particle.place;
    if (looks.mesh) {
      MeshInstance& instance = frame.meshes.emplace_back(*looks.mesh);
      instance.matrix = glm::mat4x3(toMatrix({at, fromEuler({particle.turn, particle.turn * 0.7f, 0}), vec3(width)}));
      instance.colour = colour;
      continue;
    }
    SpriteInstance& sprite = frame.sprites.emplace_back();
    sprite.texture = looks.texture;
    sprite.low = looks.low;
    sprite.high = looks.high;
    sprite.centre = at;
    sprite.colour = colour;
    // Without spin the random starting turn is ignored, so pictures stand upright.
    sprite.face(frame.camera, glm::vec2(width), effect_->spin == glm::vec2(0) ? 0 : particle.turn);
  }
}

}  // namespace ladle
