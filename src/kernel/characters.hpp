#pragma once
#include <cstddef>
#include <string_view>
#include <vector>

/// What a reader takes for one character: a letter with its accents, a flag, an emoji that is made of several.
namespace ladle::characters {

/// The bytes at which they begin, and then the text's end.
std::vector<std::size_t> borders(std::string_view text);
std::size_t count(std::string_view text);
/// All of a text that has no more than these.
std::string_view first(std::string_view text, std::size_t count);

}  // namespace ladle::characters
