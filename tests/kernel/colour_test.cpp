#include "kernel/colour.hpp"

#include <stdexcept>

#include <gtest/gtest.h>

using namespace ladle;

TEST(Colour, TextGoesBothWays) {
  EXPECT_EQ(Colour::parse("#FF0033"), (Colour{1, 0, 0.2f, 1}));
  for (const char* text : {"#4A2B3F", "#4A2B3F80", "#00000000", "#112233FE", "#0000FF"})
    EXPECT_EQ(Colour::parse(text).text(), text);
  EXPECT_EQ(Colour::parse("#ffb84a").text(), "#FFB84A");
  EXPECT_EQ((Colour{2, -1, 0.5f, 1}.text()), "#FF0080");
  for (const char* bad : {"", "#", "FFFFFF", "#FFF", "#GG0000", "#-1-1-1", "#FFFFFFF", "#1234567890"})
    EXPECT_THROW(Colour::parse(bad), std::invalid_argument) << bad;
}

TEST(Colour, HueSaturationAndValueGoBothWays) {
  auto hue = [](const char* text) { return toHsv(Colour::parse(text)).hue * 360; };
  EXPECT_NEAR(hue("#FF0000"), 0, 0.01);
  EXPECT_NEAR(hue("#FFFF00"), 60, 0.01);
  EXPECT_NEAR(hue("#00FF00"), 120, 0.01);
  EXPECT_NEAR(hue("#0000FF"), 240, 0.01);
  EXPECT_NEAR(hue("#FF00FF"), 300, 0.01);
  for (const char* text : {"#4A2B3F", "#ECB87D80", "#000000", "#FFFFFF", "#4FB8AB", "#F45D50"})
    EXPECT_EQ(fromHsv(toHsv(Colour::parse(text))).text(), text);
  EXPECT_EQ(fromHsv({-0.5f, 1, 1, 1}).text(), "#00FFFF");
}

TEST(Colour, PacksBytesInMemoryOrder) {
  EXPECT_EQ((Colour{2, 0, 1, 0}.packed()), 0x00FF00FFu);
}
