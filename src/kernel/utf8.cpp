/*
 * Decodes and encodes UTF-8 one character at a time; cleaned() runs next() over a whole text and
 * copies what is valid.
 */
#include "kernel/utf8.hpp"

namespace ladle::utf8 {

char32_t next(std::string_view text, std::size_t& at) {
  // Past the end it yields 0, which is no continuation byte, so a character cut short is refused
  // below.
  auto byte = [&](std::size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
  // Moves on by one byte at once, so each early return skips just the bad first byte.
  std::size_t start = at++;
  unsigned first = byte(start);
  if (first < 0x80) return first;
  int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC0 || first > 0xF4) return replacement;
  // Keeps the payload of the first byte: 5, 4 or 3 bits for 1, 2 or 3 bytes to follow.
  char32_t character = first & (0x3Fu >> more);
  for (int i = 1; i <= more; ++i) {
    unsigned part = byte(start + std::size_t(i));
    if ((part & 0xC0) != 0x80) return replacement;
    character = character << 6 | (part & 0x3F);
  }
  // Refuses characters written longer than needed, such as C0 80 for 0.
  constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
  bool surrogate = character >= 0xD800 && character < 0xE000;
  if (character < smallest[more] || character > 0x10FFFF || surrogate) return replacement;
  at += std::size_t(more);
  return character;
}

void append(std::string& text, char32_t character) {
  auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  auto tail = [&](int shift) { add(0x80 | (character >> shift & 0x3F)); };
  if (character < 0x80) {
    add(character);
  } else if (character < 0x800) {
    add(0xC0 | character >> 6);
    tail(0);
  } else if (character < 0x10000) {
    add(0xE0 | character >> 12);
    tail(6);
    tail(0);
  } else {
    add(0xF0 | character >> 18);
    tail(12);
    tail(6);
    tail(0);
  }
}

std::string cleaned(std::string_view text) {
  std::string result;
  result.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) {
    std::size_t start = at;
    char32_t character = next(text, at);
    if (character == replacement)
      append(result, replacement);
    else
      result += text.substr(start, at - start);
  }
  return result;
}

}  // namespace ladle::utf8
