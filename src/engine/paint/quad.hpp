#pragma once
#include "engine/paint/painter.hpp"

namespace ladle {

/// One painted rectangle as the graphics device reads it. The shader works in its own space, with the origin in the
/// middle; `form` and `edge` mean something else for each kind.
struct Painter::Quad {
  glm::vec4 axes;          ///< one unit of x and one of y on the canvas
  glm::vec2 middle, half;  ///< middle on the canvas, half of the size in own units
  glm::vec4 form{0};       ///< Box: upper and lower radius, tail's length and place. Star: rounding. Ring: its part.
                           ///< Rays: angle between two, turn, radius, corner. Glyph, Image: part of the sheet
  glm::vec4 edge{0};       ///< shapes: outline, lip (for rings, their width), shadow, blur. Glyph: growth, reach,
                           ///< fall, and the growth of what covers it. Image: the shown part of a circle
  glm::vec4 clip;
  glm::vec4 clipRadii;
  std::uint32_t fill, fillBelow, gloss, lip, outline, shadow;
  Kind kind;
  std::uint8_t opacity, grey, spare = 0;
};

}  // namespace ladle
