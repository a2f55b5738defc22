#include "engine/paint/markup.hpp"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstdint>
#include <stdexcept>

namespace ladle {

namespace {

constexpr std::string_view wordJoiner = "\u2060";  // takes no room, and no tag or amount has it
constexpr std::string_view digits = "0123456789";

/// Behind an amount: billions and trillions.
bool isName(char letter) {
  return letter == 'B' || letter == 'T';
}

/// "name=Coin" after "name=" is "Coin"; quotes are left out.
std::optional<std::string_view> valueAfter(std::string_view tag, std::string_view start) {
  if (!tag.starts_with(start)) return {};
  tag.remove_prefix(start.size());
  if (tag.size() >= 2 && tag.front() == '"' && tag.back() == '"') tag = tag.substr(1, tag.size() - 2);
  if (tag.empty()) return {};
  return tag;
}

std::optional<float> number(std::string_view text) {
  float value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || !(value > 0 && value < 1000)) return {};
  return value;
}

std::optional<Colour> colour(std::string_view text) {
  try {
    return Colour::parse(text);
  } catch (const std::invalid_argument&) {
    return {};
  }
}

struct Reader {
  std::vector<TextSpan> spans{1};
  std::vector<Colour> colours;
  std::vector<float> sizes;
  int bold = 0;

  void startSpan() {
    if (!spans.back().text.empty() || !spans.back().icon.empty()) spans.emplace_back();
    TextSpan& span = spans.back();
    span.colour = colours.empty() ? std::nullopt : std::optional(colours.back());
    span.size = sizes.empty() ? std::nullopt : std::optional(sizes.back());
    span.bold = bold > 0;
  }

  /// False if this is no tag of ours, and so plain text.
  bool readTag(std::string_view tag) {
    auto end = [](auto& open) {
      if (!open.empty()) open.pop_back();
    };
    if (auto name = valueAfter(tag, "color=")) {
      auto value = colour(*name);
      if (!value) return false;
      colours.push_back(*value);
    } else if (auto height = valueAfter(tag, "size=")) {
      auto value = number(*height);
      if (!value) return false;
      sizes.push_back(*value);
    } else if (tag == "b") {
      ++bold;
    } else if (tag == "/color") {
      end(colours);
    } else if (tag == "/size") {
      end(sizes);
    } else if (tag == "/b") {
      bold -= bold > 0;
    } else if (tag == "br") {
      spans.back().text += '\n';
      return true;
    } else {
      return readIcon(tag);
    }
    startSpan();
    return true;
  }

  bool readIcon(std::string_view tag) {
    for (std::string_view start : {"sprite name=", "sprite index=", "sprite="})
      if (auto name = valueAfter(tag, start)) {
        startSpan();
        spans.back().icon = *name;
        startSpan();
        return true;
      }
    return false;
  }
};

}  // namespace

std::vector<TextSpan> readMarkup(std::string_view text) {
  Reader reader;
  while (!text.empty()) {
    std::size_t open = std::min(text.find('<'), text.size());
    reader.spans.back().text += text.substr(0, open);
    text.remove_prefix(open);
    std::size_t close = text.find('>');
    if (close != text.npos && reader.readTag(text.substr(1, close - 1))) {
      text.remove_prefix(close + 1);
    } else if (!text.empty()) {
      reader.spans.back().text += '<';
      text.remove_prefix(1);
    }
  }
  return std::move(reader.spans);
}

std::string iconTag(const std::string& icon) {
  return "<sprite name=" + icon + ">";
}

// Amounts

/// What has more points or decimals is a date or a version.
std::string withAmounts(std::string_view text,
                        const std::function<std::string(const char* key, const char* usual)>& word) {
  auto at = [text](std::size_t place) { return place < text.size() ? text[place] : ' '; };
  auto isDigit = [at](std::size_t place) { return at(place) >= '0' && at(place) <= '9'; };
  auto isLetter = [at](std::size_t place) { return std::isalpha(std::uint8_t(at(place))) != 0; };
  std::string result;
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
    if (!isName(name)) continue;
    const std::string named = name == 'B' ? word("billion", "B") : word("trillion", "T");
    const bool comesAgain = at(end + 1) == '/' && at(text.find_first_not_of("0123456789.", end + 2)) == name;
    if (named.size() == 1 || !comesAgain) result += named;  // "5,33/10 Mrd."
    ++end;
  }
  return result;
}

/// Where a tag begins, or whatever withAmounts() would change.
bool isJoined(std::string_view text, std::size_t at) {
  const std::string_view rest = text.substr(at, 6);
  if (rest.starts_with('<') || rest.starts_with('.')) return true;
  const std::size_t number = std::min(rest.find_first_not_of(digits), rest.size());
  return number > 3 || (number == 1 && rest.size() > 1 && isName(rest[1]));
}

std::string withoutMarkup(std::string_view text) {
  std::string plain;
  for (std::size_t at = 0; at < text.size(); ++at) {
    plain += text[at];
    if (isJoined(text, at)) plain += wordJoiner;
  }
  return plain;
}

}  // namespace ladle
