/*
 * Keeps a text, either as it was given or as a key with values, and lays it out for painting. word
 * looks up keys and fills in values, show writes amounts the way of the language and stores the
 * result, and changed drops the cached layouts. key_, values_ and keys_ are kept because word runs
 * again when the locale changes.
 */
#include "engine/ui/graphics/label.hpp"

#include "engine/device/string_tables.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/paint/look.hpp"
#include "engine/paint/markup.hpp"

namespace ladle {

FIELDS_OF(Label, Graphic, key_, text_, fixed_, sample_, style_, size_, colour_, onColour_, wraps_, smallest_, across_,
          down_)

namespace {
constexpr float sizes[] = {54, 46, 36, 32, 26, 22};
constexpr std::string_view digits = "0123456789";
}  // namespace

void Label::afterRead() {
  if (text_.empty()) text_ = fixed_;
  // The sample only stands in where there is neither a key nor a text.
  isSample_ = key_.empty() && text_.empty() && !sample_.empty();
  if (isSample_) text_ = sample_;
  word();
}

void Label::Inject(StringTables* tables, const WorldTable* world) {
  tables_ = tables;
  if (world) world_ = *world;
  // Words that were looked up without tables are only keys in brackets; now they can be replaced.
  word();
}

void Label::setText(std::string text) {
  key_.clear();
  isTextMissing_ = isSample_ = false;
  values_.clear();
  if (text.find_first_of(digits) != text.npos) values_ = {{{}, text}};  // as it was written, for the next language
  show(std::move(text));
}

void Label::setKey(std::string key, TextArguments values, TextArguments keys) {
  if (key.empty()) return setText({});
  key_ = std::move(key);
  values_ = std::move(values);
  keys_ = std::move(keys);
  word();
}

void Label::setLocale(const Object& all, const std::string& locale) {
  // The locale given here goes before that of the tables; an empty one returns to theirs.
  for (Label* label : all.getAllBelow<Label>()) {
    label->locale_ = locale;
    label->word();
  }
}

void Label::word() {
  if (key_.empty()) {
    // Without a key, the first value is the text as setText got it. show starts from that again,
    // not from amounts already written for another language.
    if (!values_.empty()) show(values_[0].second);
    return;
  }
  // Reset before the lookups, since lookUp can only raise isTextMissing_. One missing key among
  // the text and its arguments is enough.
  isTextMissing_ = isSample_ = false;
  TextArguments arguments = values_;
  for (auto& [name, key] : keys_) arguments.emplace_back(name, lookUp(key));
  show(fillText(lookUp(key_), arguments));
}

std::string Label::lookUp(std::string_view key) {
  const TextKey place = TextKey::parse(key, world_ ? &*world_ : nullptr);
  isTextMissing_ |= !tables_ || !tables_->has(place.table, place.key);
  if (!tables_) return "[" + std::string(place.key) + "]";
  return tables_->text(place.table, place.key, locale_.empty() ? tables_->locale().code : locale_);
}

void Label::show(std::string text) {
  const bool hasNumber = text.find_first_of(digits) != text.npos;
  // Subscribes once, and only if another language could change the text: it has a key or a digit.
  if (tables_ && !following_ && (hasNumber || !key_.empty()))
    following_ = tables_->localeChanged().add([this](const Locale&) { word(); });
  if (tables_ && hasNumber)
    text = withAmounts(text, [this](const char* key, const char* usual) {
      return tables_->has("Common", key) ? tables_->text("Common", key) : usual;
    });
  // An equal text keeps its layouts.
  if (text == text_) return;
  text_ = std::move(text);
  changed();
}
void Label::setSize(std::optional<float> size) {
  size_ = size;
  changed();
}
void Label::setColour(std::optional<Colour> colour) {
  colour_ = colour;
  changed();
}

void Label::changed() {
  // Set only if contentSize has measured since the last change; otherwise no layout has used the
  // old size.
  if (measured_.fonts) Rectangle::changed();  // some layout relies on it
  shown_ = measured_ = {};
}

TextStyle Label::look() const {
  float size = size_.value_or(sizes[int(style_)]);
  TextStyle look = onColour_ ? look::onColour(size) : look::onPaper(size);
  if (colour_) look.colour = *colour_;
  look.across = across_;
  look.down = down_;
  look.wrap = wraps_ ? TextStyle::Wrap::Evenly : TextStyle::Wrap::Off;
  return look;
}

const TextLayout& Label::layout(glm::vec2 room) const {
  Fonts& fonts = Fonts::shared();
  // Text and style are not compared here, so whatever alters them must call changed, or the old
  // layout stays.
  if (shown_.room != room || shown_.fonts != fonts.revision()) {
    TextStyle style = look();
    // smallest_ is a share of the size: 0.5 of 46 lets the text shrink to 23 before it is
    // shortened.
    style.smallest = style.size * smallest_;
    style.tooLong = TextStyle::TooLong::Shorten;
    shown_ = {room, fonts.revision(), TextLayout(fonts, text_, style, room)};
  }
  return shown_.text;
}

std::string Label::shownText() const {
  std::string text;
  for (const TextSpan& span : readMarkup(text_)) text += span.text;
  return text;
}

float Label::fontSize() const {
  const Rectangle* rectangle = Rectangle::of(object());
  // Without a rectangle there is nothing to fit into, so this is the size that was asked for.
  return rectangle ? layout(rectangle->size()).fontSize() : look().size;
}

bool Label::isCut() const {
  const Rectangle* rectangle = Rectangle::of(object());
  return rectangle && layout(rectangle->size()).isShortened();
}

glm::vec2 Label::contentSize(float width) const {
  Fonts& fonts = Fonts::shared();
  // Measures the text at its full size, neither shrunk nor shortened. A label that doesn't wrap
  // ignores the width. The result has a cache of its own, so that measuring and painting don't
  // push each other's layout out.
  glm::vec2 room(wraps_ ? width : TextLayout::endless, TextLayout::endless);
  if (measured_.room != room || measured_.fonts != fonts.revision())
    measured_ = {room, fonts.revision(), TextLayout(fonts, text_, look(), room)};
  return measured_.text.size();
}

void Label::paint(Painter& painter, const Rect& room) {
  if (!text_.empty()) painter.text(layout(room.size), room.corner, characters_);
}

}  // namespace ladle
