#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "kernel/colour.hpp"

namespace ladle {

/// A stretch of rich text with one look, or an icon in the line.
struct TextSpan {
  std::string text;
  std::string icon;              ///< a name, or a number for the n-th of the icons' list; then there is no text
  std::optional<Colour> colour;  ///< the text's own colour where empty
  std::optional<float> size;     ///< likewise
  bool bold = false;
};

/// Reads the tags <color=#RRGGBB>, <size=40>, <b> with their ends, <br>, <sprite name=Coin> and <sprite=0>. Each may
/// stay open until the text ends; anything else in angle brackets is plain text.
std::vector<TextSpan> readMarkup(std::string_view text);
/// An icon among the words: "<sprite name=Coin>".
std::string iconTag(const std::string& icon);

/// Code writes amounts as "15000", "1.5" and "2.27B"; each language has its own marks and names for them. Asks for them
/// by key: "thousandsMark", "decimalMark", "billion" and "trillion".
std::string withAmounts(std::string_view text,
                        const std::function<std::string(const char* key, const char* usual)>& word);

/// For texts from outside, as players' names: the result shows just what was given, tags and amounts included.
std::string withoutMarkup(std::string_view text);
/// Whether it puts an invisible character behind this byte.
bool isJoined(std::string_view text, std::size_t at);

}  // namespace ladle
