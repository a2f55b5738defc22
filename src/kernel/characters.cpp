/*
 * Splits UTF-8 text by walking its code points and noting the byte where each character begins.
 * borders() also notes the text's end, so count() is one less than its length, and first() can cut
 * at a border directly. Empty text has the single border 0 and thus a count of 0.
 */
#include "kernel/characters.hpp"

#include <algorithm>

#include "kernel/utf8.hpp"

namespace ladle::characters {
namespace {

constexpr char32_t joiner = 0x200D;
constexpr int longest = 16;  // code points; or else a limit on characters would be none on bytes

bool belongsToLast(char32_t c) {
  constexpr std::pair<char32_t, char32_t> ranges[] = {
      {0x300, 0x36F},     {0x1AB0, 0x1AFF},  {0x1DC0, 0x1DFF},   {0x20D0, 0x20FF},  // accents
      {0x3099, 0x309A},   {0xFF9E, 0xFF9F},                                         // Japanese voicing marks
      {0x200C, joiner},   {0xFE00, 0xFE0F},  {0xE0100, 0xE01EF},                    // joiners, variants
      {0x1F3FB, 0x1F3FF}, {0xE0020, 0xE007F}};                                      // skin tones, flags of regions
  return std::ranges::any_of(ranges, [c](auto range) { return c >= range.first && c <= range.second; });
}

bool isHalfOfFlag(char32_t c) {
  return c >= 0x1F1E6 && c <= 0x1F1FF;
}

}  // namespace

std::vector<std::size_t> borders(std::string_view text) {
  std::vector<std::size_t> all;
  char32_t last = '\n';
  int length = 0;
  for (std::size_t at = 0; at < text.size(); ++length) {
    const std::size_t here = at;
    const char32_t c = utf8::next(text, at);
    // Only a character's second code point can end a flag, so four halves in a row make two flags.
    const bool endsFlag = length == 1 && isHalfOfFlag(last) && isHalfOfFlag(c);
    const bool joins = belongsToLast(c) || endsFlag || (last == joiner && c > 0x2000);
    // `last` starts as a line break, so the first code point begins a character even if it is an
    // accent.
    if (!joins || last == '\n' || length == longest) {
      all.push_back(here);
      length = 0;
    }
    last = c;
  }
  all.push_back(text.size());
  return all;
}

std::size_t count(std::string_view text) {
  return borders(text).size() - 1;
}

std::string_view first(std::string_view text, std::size_t count) {
  const auto all = borders(text);
  return text.substr(0, all[std::min(count, all.size() - 1)]);
}

}  // namespace ladle::characters
