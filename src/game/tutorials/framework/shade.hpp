#pragma once
#include "engine/ui/graphic.hpp"
#include "kernel/colour.hpp"

namespace ladle::world::inline tutorials {

/// A piece of the colour that a tutorial lays over the game. It begins transparent.
class Shade final : public Graphic {
 public:
  enum class Look {
    Flat,
    Fading,  // to nothing at its top
    Rim      // leaves its rectangle clear, in a golden frame that comes with the colour
  };
  friend ENUM(Look, Flat, Fading, Rim);
  static constexpr Colour clear{0, 0, 0, 0};
  static constexpr float rimOutside = 9;

  const Colour& colour() const { return colour_; }
  void setColour(const Colour& colour) { colour_ = colour; }
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Shade);
  void PaintRim(Painter& painter, const Rect& room) const;

  Look look_ = Look::Flat;
  Colour colour_ = clear;
};

}  // namespace ladle::world::inline tutorials
