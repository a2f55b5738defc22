#pragma once
#include "engine/ui/graphic.hpp"
#include "engine/ui/pointer.hpp"
#include "kernel/colour.hpp"

namespace ladle {

/// Dims what lies behind the Frame above it. A tap on it, or on anything in it but a button, dismisses the frame.
class Backdrop final : public Graphic, public Pressable {
 public:
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Backdrop);
  void tapped(const Pointer&) override;

  float opacity_ = 0.66f;
};

/// A piece that has the hue of the Frame above it.
class Trim final : public Graphic {
 public:
  enum class Shape {
    Awning,  // stripes that hang from the top
    Band,    // the dark ground above a page's awning
    Ribbon,  // bears a celebration's title
  };
  friend ENUM(Shape, Awning, Band, Ribbon);

  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Trim);
  Shape shape_ = Shape::Awning;
  float corner_ = 0;  // the radius of the card whose top an awning covers
};

}  // namespace ladle
