#include "kernel/utf8.hpp"

#include <gtest/gtest.h>

namespace ladle {
namespace {

TEST(Utf8, ReadsWholeCharactersAndReplacesBadBytes) {
  struct Case {
    std::string_view bytes;
    std::u32string characters;
  };
  const Case cases[] = {
      {"a\xC3\xA9\xEA\xB0\x80\xF0\x9F\x8D\x94", U"aé가🍔"},
      {"\x80x", U"\xFFFDx"},                              // a tail without a head
      {"\xE2\x82", U"\xFFFD\xFFFD"},                      // cut short by the end
      {"\xF0\x9F(", U"\xFFFD\xFFFD("},                    // cut short by another character
      {"\xC0\xAF", U"\xFFFD\xFFFD"},                      // longer than need be
      {"\xE0\x80\xAF", U"\xFFFD\xFFFD\xFFFD"},            // the same with three bytes
      {"\xED\xA0\x80", U"\xFFFD\xFFFD\xFFFD"},            // half of a UTF-16 pair
      {"\xF4\x90\x80\x80", U"\xFFFD\xFFFD\xFFFD\xFFFD"},  // beyond the last character
      {"\xFF\xFE", U"\xFFFD\xFFFD"},
  };
  for (const Case& c : cases) {
    std::u32string read;
    std::string again;
    for (std::size_t at = 0; at < c.bytes.size();) {
      read += utf8::next(c.bytes, at);
      utf8::append(again, read.back());
    }
    EXPECT_EQ(read, c.characters);
    EXPECT_EQ(utf8::cleaned(c.bytes), again);
  }
}

}  // namespace
}  // namespace ladle
