#pragma once
#include <string>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/ui/graphic.hpp"
#include "kernel/colour.hpp"
#include "kernel/random.hpp"

namespace ladle {

/// Confetti, sparkles or icons that begin somewhere in its rectangle and fly in its object's space. It plays when it is
/// switched on: a burst, then a steady stream. Touches pass, and it counts unscaled time.
///
/// Pairs of numbers are the least and the most that a particle may get.
class CanvasParticles final : public Graphic {
 public:
  enum class Shape { Paper, Sparkle, Disc, Icon };
  friend ENUM(Shape, Paper, Sparkle, Disc, Icon);
  static constexpr int most = 400;  // at a time; more are left out

  CanvasParticles() { catchesTouches_ = false; }
  /// From the beginning; what is in the air flies on.
  void play();
  /// No new ones come.
  void stop() { isPlaying_ = false; }
  void setIcon(std::string name) { icon_ = std::move(name); }
  void setRate(float perSecond) { rate_ = perSecond; }
  int count() const { return int(particles_.size()); }

  void paint(Painter& painter, const Rect& room) override;

 private:
  /// All that is drawn by lot. Where it is follows from its age alone, so the flight is the same at any frame rate.
  struct Particle {
    double born;
    glm::vec2 start, velocity;  // the start in shares of the rectangle
    float life, size, spin, phase;
    Shape shape;
    Colour colour;
  };
  DESCRIBED(CanvasParticles);
  void enabled() override;
  void update() override;
  void disabled() override { particles_.clear(); }
  void emit(double born);
  glm::vec2 flown(const Particle& particle, float age) const;
  void paintShape(Painter& painter, const Particle& particle, float age) const;

  std::vector<Shape> shapes_;  // one is drawn for each particle, so name the frequent ones more often; none: paper
  std::vector<Colour> colours_;
  std::string icon_;
  bool playsAtOnce_ = true;
  float delay_ = 0;
  int burst_ = 0;
  float rate_ = 0;  // a second
  glm::vec2 life_{1, 1}, size_{30, 30};
  glm::vec2 speed_{0, 0}, direction_{0, 360};  // degrees, clockwise from the top
  glm::vec2 spin_{0, 0};                       // degrees a second
  float gravity_ = 0;
  float drag_ = 0;  // of the air: in the end they fall by gravity / drag a second
  float sway_ = 0;  // so far to each side

  Random random_{1};  // its own, so that what is shown never changes the luck of the game
  std::vector<Particle> particles_;
  bool isPlaying_ = false, hasBurst_ = false;
  double time_ = 0, next_ = 0;  // when the next one is due
};

}  // namespace ladle
