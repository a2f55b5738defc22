#pragma once
#include <limits>
#include <optional>
#include <string>

#include "engine/paint/text.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"

namespace ladle {

ENUM(TextStyle::Across, Left, Middle, Right)
ENUM(TextStyle::Down, Top, Middle, Bottom)

/// A text with the tags of readMarkup(). One that is too long for its room shrinks a little, then ends with an
/// ellipsis.
class Label final : public Graphic, public Sized {
 public:
  enum class Style { Title, Price, Row, Footer, Small, Sign };
  friend ENUM(Style, Title, Price, Row, Footer, Small, Sign);

  const std::string& text() const { return text_; }
  void setText(std::string text);
  void setStyle(Style style);
  /// Instead of the style's.
  void setSize(std::optional<float> size);
  void setColour(std::optional<Colour> colour);
  /// As far as it is spoken.
  void setCharacters(int shown) { characters_ = shown; }

  /// The size in which it stands in its room now.
  float fontSize() const;
  std::string shownText() const override;
  glm::vec2 contentSize(float width) const override;
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Label);
  TextStyle look() const;
  const TextLayout& layout(glm::vec2 room) const;
  void changed();

  std::string text_;
  Style style_ = Style::Row;
  std::optional<float> size_;
  std::optional<Colour> colour_;
  bool onColour_ = false;  // white with an outline
  bool wraps_ = false;
  float smallest_ = 0.6f;  // how far it may shrink, as a share of its size
  TextStyle::Across across_ = TextStyle::Across::Middle;
  TextStyle::Down down_ = TextStyle::Down::Middle;
  int characters_ = std::numeric_limits<int>::max();

  // What was laid out last, for painting and for measuring
  struct Laid {
    glm::vec2 room{-1, -1};
    unsigned fonts = 0;
    TextLayout text;
  };
  mutable Laid shown_, measured_;
};

}  // namespace ladle
