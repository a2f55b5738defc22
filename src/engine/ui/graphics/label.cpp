#include "engine/ui/graphics/label.hpp"

#include <cctype>
#include <cstdint>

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

/// Code writes amounts as "15000", "1.5" and "2.27B"; each language has its own marks and names for them. What has more
/// points or decimals is a date or a version.
std::string withAmounts(std::string_view text, const StringTables& tables) {
  auto at = [text](std::size_t place) { return place < text.size() ? text[place] : ' '; };
  auto isDigit = [at](std::size_t place) { return at(place) >= '0' && at(place) <= '9'; };
  auto isLetter = [at](std::size_t place) { return std::isalpha(std::uint8_t(at(place))) != 0; };
  std::string result;
  auto word = [&](const char* key, const char* usual) {
    return tables.has("Common", key) ? tables.text("Common", key) : usual;
  };
  for (std::size_t begin = 0, end = 0; begin < text.size(); begin = end) {
    if (at(end) == '<' && text.find('>', end) != text.npos) end = text.find('>', end);  // a tag
    while (isDigit(end)) ++end;
    const std::size_t whole = end - begin;
    if (at(end) == '.' && isDigit(end + 1)) end = std::min(text.find_first_not_of(digits, end + 1), text.size());
    const std::size_t decimals = end - begin - whole;  // with their point
    const bool goesOn = at(begin - 1) == '.' || (at(end) == '.' && isDigit(end + 1));
    if (!isDigit(begin) || goesOn || decimals > 3 || isLetter(begin - 1)) {
      end = std::max(end, begin + 1);
      result += text.substr(begin, end - begin);
      continue;
    }
    for (std::size_t left = whole; left > 0; --left) {
      if (left < whole && left % 3 == 0) result += word("thousandsMark", "");
      result += at(begin + whole - left);
    }
    if (decimals) result += word("decimalMark", ".");
    if (decimals) result += text.substr(end - decimals + 1, decimals - 1);
    const char name = isLetter(end + 1) || isDigit(end + 1) ? ' ' : at(end);
    if (name != 'B' && name != 'T') continue;
    const std::string named = name == 'B' ? word("billion", "B") : word("trillion", "T");
    const bool comesAgain = at(end + 1) == '/' && at(text.find_first_not_of("0123456789.", end + 2)) == name;
    if (named.size() == 1 || !comesAgain) result += named;  // "5,33/10 Mrd."
    ++end;
  }
  return result;
}
}  // namespace

void Label::afterRead() {
  if (text_.empty()) text_ = fixed_;
  isSample_ = key_.empty() && text_.empty() && !sample_.empty();
  if (isSample_) text_ = sample_;
  word();
}

void Label::Inject(StringTables* tables, const WorldTable* world) {
  tables_ = tables;
  if (world) world_ = *world;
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
  for (Label* label : all.getAllBelow<Label>()) {
    label->locale_ = locale;
    label->word();
  }
}

void Label::word() {
  if (key_.empty()) {
    if (!values_.empty()) show(values_[0].second);
    return;
  }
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
  if (tables_ && !following_ && (hasNumber || !key_.empty()))
    following_ = tables_->localeChanged().add([this](const Locale&) { word(); });
  if (tables_ && hasNumber) text = withAmounts(text, *tables_);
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
  if (shown_.room != room || shown_.fonts != fonts.revision()) {
    TextStyle style = look();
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
  return rectangle ? layout(rectangle->size()).fontSize() : look().size;
}

bool Label::isCut() const {
  const Rectangle* rectangle = Rectangle::of(object());
  return rectangle && layout(rectangle->size()).isShortened();
}

glm::vec2 Label::contentSize(float width) const {
  Fonts& fonts = Fonts::shared();
  glm::vec2 room(wraps_ ? width : TextLayout::endless, TextLayout::endless);
  if (measured_.room != room || measured_.fonts != fonts.revision())
    measured_ = {room, fonts.revision(), TextLayout(fonts, text_, look(), room)};
  return measured_.text.size();
}

void Label::paint(Painter& painter, const Rect& room) {
  if (!text_.empty()) painter.text(layout(room.size), room.corner, characters_);
}

}  // namespace ladle
