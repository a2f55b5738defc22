#pragma once
#include <cstddef>
#include <string>
#include <string_view>

/// Texts are UTF-8 everywhere. These read any bytes: whatever is no character counts as U+FFFD, byte by byte.
namespace ladle::utf8 {

constexpr char32_t replacement = 0xFFFD;

/// The character that starts at byte `at`, which must lie in the text; `at` moves on to the next one.
char32_t next(std::string_view text, std::size_t& at);

void append(std::string& text, char32_t character);

/// The same text, with a replacement character for each bad byte.
std::string cleaned(std::string_view text);

}  // namespace ladle::utf8
