#pragma once
#include <optional>

#include "engine/ui/graphic.hpp"
#include "kernel/colour.hpp"

namespace ladle {

struct ShapeStyle;

/// A surface in one of the game's styles: what panels, cards, counters and the faces of buttons are made of. Each part
/// of the style can be replaced.
class Box final : public Graphic {
 public:
  enum class Style {
    Paper,   // a panel: ink outline, falls on the world
    Card,    // a small panel with a lighter middle
    Row,     // an item on paper
    Chip,    // a value on paper, with round ends
    Tile,    // holds the icon of a row
    Pill,    // a label on the world, with round ends
    Track,   // dark, with round ends: a counter
    Badge,   // a red dot for what is new
    Tag,     // a coloured word, with round ends
    Bubble,  // speaks of what lies below it
    // Faces of buttons
    Plain,
    Buy,
    Claim,
    Info,
    Close,
    Boost,
    TooDear,
    // Of other shapes
    Star,
    Plus,  // the round green sign for what can be had now
  };
  friend ENUM(Style, Paper, Card, Row, Chip, Tile, Pill, Track, Badge, Tag, Bubble, Plain, Buy, Claim, Info, Close,
              Boost, TooDear, Star, Plus);

  Style style() const { return style_; }
  void setStyle(Style style) { style_ = style; }
  void setFill(std::optional<Colour> fill) { fill_ = fill; }
  void setTip(float tip) { tip_ = tip; }

  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Box);
  ShapeStyle shape() const;

  Style style_ = Style::Paper;
  std::optional<Colour> fill_, outlineColour_;
  std::optional<float> radius_, outline_, lip_, shadow_;
  float tip_ = 0;  // of a bubble: how far to the right of its middle
};

}  // namespace ladle
