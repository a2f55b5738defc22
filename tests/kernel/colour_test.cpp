/*
 * Checks that colours survive the way to hex text and back, that malformed text throws, and that
 * colours pack into 32 bits.
 */
#include "kernel/colour.hpp"

#include <stdexcept>

#include <gtest/gtest.h>

using namespace ladle;

TEST(Colour, TextGoesBothWays) {
  EXPECT_EQ(Colour::parse("#FF0033"), (Colour{1, 0, 0.2f, 1}));
  for (const char* text : {"#4A2B3F", "#4A2B3F80", "#00000000", "#112233FE", "#0000FF"})
    EXPECT_EQ(Colour::parse(text).text(), text);
  EXPECT_EQ(Colour::parse("#ffb84a").text(), "#FFB84A");
  // Channels are clamped to 0 to 1, and 0.5 * 255 = 127.5 is rounded up to 0x80.
  EXPECT_EQ((Colour{2, -1, 0.5f, 1}.text()), "#FF0080");
  for (const char* bad : {"", "#", "FFFFFF", "#FFF", "#GG0000", "#-1-1-1", "#FFFFFFF", "#1234567890"})
    EXPECT_THROW(Colour::parse(bad), std::invalid_argument) << bad;
}

TEST(Colour, PacksBytesInMemoryOrder) {
  EXPECT_EQ((Colour{2, 0, 1, 0}.packed()), 0x00FF00FFu);
}
