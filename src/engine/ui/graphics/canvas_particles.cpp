/*
 * Throws particles from random places in a rectangle and paints each where its age puts it. update
 * advances a clock of its own, drops what has outlived its life, and emits what is due: first the
 * burst, then the stream. emit draws all chances once; painting only computes from them and
 * changes nothing.
 */
#include "engine/ui/graphics/canvas_particles.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include <glm/trigonometric.hpp>

#include "engine/paint/painter.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS_OF(CanvasParticles, Graphic, shapes_, colours_, icon_, playsAtOnce_, delay_, burst_, rate_, life_, size_, speed_,
          direction_, spin_, gravity_, drag_, sway_)
METHODS(CanvasParticles, play, stop)

void CanvasParticles::enabled() {
  if (playsAtOnce_) play();
}

void CanvasParticles::play() {
  isPlaying_ = true;
  hasBurst_ = false;
  // time_ is not set back, because the particles still in the air count their age by it.
  next_ = time_ + double(delay_);
}

void CanvasParticles::update() {
  constexpr double longestStep = 0.1;  // after a pause they go on where they were
  time_ += std::min(double(Loop::current().clock().unscaledDelta()), longestStep);
  // Done before the check for playing, so that particles also age and vanish after stop.
  std::erase_if(particles_, [this](const Particle& one) { return time_ - one.born >= double(one.life); });
  if (!isPlaying_ || time_ < next_) return;

  // The whole burst is born at the moment it was due, not at the time of this frame.
  if (!std::exchange(hasBurst_, true))
    for (int i = 0; i < std::min(burst_, int(most)); ++i) emit(next_);
  // The gap is never below 0.1 / 400 seconds, so the longest step holds at most 400 of them. A
  // rate of 0 makes it infinite, and the loop is not entered.
  const double gap = 1 / std::min(double(rate_), most / longestStep);
  // next_ moves on by whole gaps, which keeps births evenly spaced at any frame rate: at 100 a
  // second they lie 0.01 seconds apart, even when several fall into one frame.
  for (; rate_ > 0 && next_ <= time_; next_ += gap) emit(next_);
}

void CanvasParticles::emit(double born) {
  if (count() >= most) return;
  auto within = [this](glm::vec2 range) { return random_.between(range.x, range.y); };
  float direction = glm::radians(within(direction_));
  // Braces are evaluated from left to right, so the draws have a fixed order; another one in
  // between changes what the later fields get from the same seed.
  particles_.push_back({.born = born,
                        .start = {within({0, 1}), within({0, 1})},
                        .velocity = within(speed_) * glm::vec2(std::sin(direction), std::cos(direction)),
                        .life = within(life_),
                        .size = within(size_),
                        .spin = within(spin_),
                        .phase = within({0, 1}),
                        .shape = shapes_.empty() ? Shape::Paper : shapes_[random_.index(shapes_.size())],
                        .colour = colours_.empty() ? Colour() : colours_[random_.index(colours_.size())]});
}

glm::vec2 CanvasParticles::flown(const Particle& particle, float age) const {
  glm::vec2 pull(0, -gravity_);
  float swing = glm::radians(360 * particle.phase);
  // Subtracting the swing at age 0 lets each particle begin exactly at its start.
  glm::vec2 aside(sway_ * (std::sin(swing + age * (2 + particle.phase)) - std::sin(swing)), 0);
  // Without drag the formula below would divide by zero; this is the plain parabola.
  if (drag_ <= 0) return aside + particle.velocity * age + pull * (age * age / 2);
  // The speed that gravity and drag settle at: a gravity of 300 with a drag of 2 gives 150 a
  // second downwards. What the first velocity differs from it dies away exponentially.
  glm::vec2 atLast = pull / drag_;
  return aside + atLast * age + (particle.velocity - atLast) * ((1 - std::exp(-drag_ * age)) / drag_);
}

void CanvasParticles::paint(Painter& painter, const Rect& room) {
  constexpr float growing = 0.12f, shrinking = 0.4f;  // seconds
  for (const Particle& particle : particles_) {
    float age = float(time_ - particle.born);
    // With a life of 1 second it has half its size at 0.06 and again at 0.8. One that lives only
    // 0.2 seconds never reaches its full size.
    float grown = std::min({age / growing, (particle.life - age) / shrinking, 1.f});
    if (grown <= 0) continue;
    Painter::Scope scope(painter);
    painter.move(room.corner + particle.start * room.size + flown(particle, age));
    // The phase puts it up to 4 seconds of spin ahead, so they don't turn in step; without spin
    // they stay upright.
    painter.turn(particle.spin * (age + particle.phase * 4));
    painter.scale(glm::vec2(grown));
    paintShape(painter, particle, age);
  }
}

void CanvasParticles::paintShape(Painter& painter, const Particle& particle, float age) const {
  float size = particle.size, beat = std::cos(particle.phase * 40 + age * (5 + 4 * particle.phase));
  switch (particle.shape) {
    case Shape::Paper: {  // it tumbles, and shows its edge now and then
      glm::vec2 seen(size, size * (0.14f + 0.42f * std::abs(beat)));
      return painter.box(Rect::around({0, 0}, seen), size * 0.15f, {.fill = particle.colour});
    }
    case Shape::Sparkle:
      return painter.sparkle({0, 0}, size * (0.65f + 0.15f * beat), particle.colour);
    case Shape::Disc:
      return painter.disc({0, 0}, size * 0.3f, {.fill = particle.colour});
    case Shape::Icon:
      return painter.icon(icon_, {0, 0}, size, {.tint = particle.colour});
  }
}

/// Keeps the stream beside it equally dense in a rectangle of any size.
class UIParticleResizer final : public Component {
  DESCRIBED(UIParticleResizer);
  void update() override {
    // Read at each update, so the rate follows a change of size: 200 by 100 units at 1 give 2 a
    // second.
    glm::vec2 size = need<Rectangle>(object()).size();
    need<CanvasParticles>(object()).setRate(size.x * size.y * emissionByRectArea_ / 10000);
  }

  float emissionByRectArea_ = 1;  // a second, on 100 by 100 units
};

FIELDS(UIParticleResizer, emissionByRectArea_)

}  // namespace ladle
