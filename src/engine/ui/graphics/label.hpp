#pragma once
#include <limits>
#include <optional>
#include <string>

#include "engine/device/text_key.hpp"
#include "engine/paint/text.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/event.hpp"

namespace ladle {

class StringTables;

ENUM(TextStyle::Across, Left, Middle, Right)
ENUM(TextStyle::Down, Top, Middle, Bottom)

/// A text with the tags of readMarkup(). One that is too long for its room shrinks a little, then ends with an
/// ellipsis. A prefab says what it reads with one of these fields; the first that is there counts:
///
///   "key": "Shop/title"       from the tables, in the player's language; "World/soup" is of the label's own world
///   "text": "+1"              numbers, signs and icons
///   "fixed": "Copper Ladle"   words that are the same in every language
///   "sample": "Tomato soup"   stands in until code sets the real text
class Label final : public Graphic, public Sized {
 public:
  enum class Style { Title, Price, Row, Footer, Small, Sign };
  friend ENUM(Style, Title, Price, Row, Footer, Small, Sign);

  INJECT(Label, (StringTables * tables, const WorldTable* world));

  const std::string& text() const { return text_; }
  /// As it stands, in place of a key.
  void setText(std::string text);
  /// Shows the text of "Table/key", and follows the language. `values` go into their places as they are; `keys` name
  /// further texts to go there: setKey("Shop/buy", {{"count", "3"}}, {{"what", "World/soup"}}).
  void setKey(std::string key, TextArguments values = {}, TextArguments keys = {});
  /// For the key that it has, such as its prefab's.
  void setArguments(TextArguments values, TextArguments keys = {}) { setKey(key_, std::move(values), std::move(keys)); }
  const std::string& key() const { return key_; }
  /// All labels there show their keys' texts in this language, whatever the player's is; without one they follow his.
  static void setLocale(const Object& all, const std::string& locale);
  /// Looks its text up again.
  void refresh() { word(); }
  Colour colour() const { return look().colour; }
  /// Instead of the style's.
  void setSize(std::optional<float> size);
  void setColour(std::optional<Colour> colour);
  /// As far as it is spoken.
  void setCharacters(int shown) { characters_ = shown; }

  /// The size in which it stands in its room now.
  float fontSize() const;
  /// The tables lack a text that it names.
  bool isTextMissing() const { return isTextMissing_; }
  /// It still shows its prefab's sample.
  bool isSample() const { return isSample_; }
  /// It ends with an ellipsis in its room.
  bool isCut() const;
  /// How it stands there; its object must have a Rectangle.
  const TextLayout& shownLayout() const { return layout(Rectangle::of(object())->size()); }
  void afterRead();
  std::string shownText() const override;
  glm::vec2 contentSize(float width) const override;
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(Label);
  TextStyle look() const;
  const TextLayout& layout(glm::vec2 room) const;
  void word();
  std::string lookUp(std::string_view key);
  void show(std::string text);
  void changed();

  std::string key_, text_, fixed_, sample_;
  Style style_ = Style::Row;
  std::optional<float> size_;
  std::optional<Colour> colour_;
  bool onColour_ = false;  // white with an outline
  bool wraps_ = false;
  float smallest_ = 0.6f;  // how far it may shrink, as a share of its size
  TextStyle::Across across_ = TextStyle::Across::Middle;
  TextStyle::Down down_ = TextStyle::Down::Middle;
  int characters_ = std::numeric_limits<int>::max();

  TextArguments values_, keys_;
  bool isTextMissing_ = false, isSample_ = false;
  StringTables* tables_ = nullptr;
  std::optional<WorldTable> world_;
  std::string locale_;                     // in place of the player's
  std::optional<Subscription> following_;  // the language, from the first text on that depends on it

  // What was laid out last, for painting and for measuring
  struct Laid {
    glm::vec2 room{-1, -1};
    unsigned fonts = 0;
    TextLayout text;
  };
  mutable Laid shown_, measured_;
};

}  // namespace ladle
