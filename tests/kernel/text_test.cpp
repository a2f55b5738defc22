/*
 * Pins down how text becomes numbers and dates and back. Parsing takes the whole text or gives
 * nothing, conversions between numbers stop at the ends of the target type, and dates are read in
 * several forms but written in two.
 */
#include "kernel/text.hpp"

#include <cmath>
#include <limits>

#include <gmock/gmock.h>

#include "kernel/json.hpp"

using namespace ladle;

TEST(Text, NumbersAreWholeTexts) {
  EXPECT_EQ(fromText<int>(" +12 "), 12);
  EXPECT_EQ(fromText<int>("-2147483648"), std::numeric_limits<int>::min());
  EXPECT_EQ(fromText<float>("1e-3"), 0.001f);
  EXPECT_EQ(fromText<bool>("TRUE"), true);
  // 2147483648 is one more than an int holds, and "+-1" catches a parser that drops the plus and
  // reads on.
  for (auto wrong : {"", " ", "1,5", "1 2", "12a", "+-1", "2147483648", "0x1"})
    EXPECT_EQ(fromText<int>(wrong), std::nullopt) << wrong;
  for (auto wrong : {"", "0,5", "1.5f", "."}) EXPECT_EQ(fromText<float>(wrong), std::nullopt) << wrong;
  EXPECT_EQ(toText(0.1f), "0.1");
  EXPECT_EQ(toText(1234.5, 2), "1234.50");
}

TEST(Text, ConversionsSaturate) {
  constexpr auto most = std::numeric_limits<int>::max(), least = std::numeric_limits<int>::min();
  EXPECT_EQ(saturate<int>(NAN), 0);
  EXPECT_EQ(saturate<int>(1e30), most);
  EXPECT_EQ(saturate<int>(-INFINITY), least);
  // As a float, `most` itself rounds up to 2147483648, so a plain test for `value > most` would
  // let this one through to an undefined cast.
  EXPECT_EQ(saturate<int>(2147483648.0f), most);
  EXPECT_EQ(saturate<int>(-2.9), -2);
  EXPECT_EQ(saturate<std::int64_t>(9.3e18), std::numeric_limits<std::int64_t>::max());
  EXPECT_EQ(saturate<unsigned>(-1), 0u);
  EXPECT_EQ(saturate<int>(std::uint64_t(1) << 40), most);
}

TEST(Text, MomentsAreDescribed) {
  std::vector<Utc> moments;
  // The bad entry is reported with its line and index and leaves no element behind; the good one
  // is kept.
  EXPECT_THAT(fromJson(moments, R"(["01/31/2026 14:05:09", "soon"])"),
              testing::ElementsAre("line 1: [1]: \"soon\" is no date like 2026-01-31T14:05:09Z"));
  EXPECT_EQ(toJson(moments), R"(["2026-01-31T14:05:09Z"])");
}

TEST(Text, DatesReadBackWhateverTheirForm) {
  using namespace std::chrono;
  Utc moment = sys_days(January / 31 / 2026) + hours(14) + minutes(5) + seconds(9);
  EXPECT_EQ(dateText(moment), "01/31/2026 14:05:09");
  EXPECT_EQ(isoText(moment), "2026-01-31T14:05:09Z");
  EXPECT_EQ(isoText(moment + microseconds(120)), "2026-01-31T14:05:09.00012Z");
  EXPECT_EQ(dateText(sys_days(January / 1 / 1)), "01/01/0001 00:00:00");
  // The last text is two hours ahead of UTC: 16:05 there is 14:05 here.
  for (auto text :
       {"01/31/2026 14:05:09", "2026-01-31T14:05:09Z", "2026-01-31 14:05:09.000", "2026-01-31T16:05:09+02:00"})
    EXPECT_EQ(parseDate(text), moment) << text;
  EXPECT_EQ(parseDate("2026-01-31"), Utc(sys_days(January / 31 / 2026)));
  EXPECT_EQ(parseDate(isoText(moment + microseconds(120))), moment + microseconds(120));
  for (auto wrong : {"", "02/30/2026", "2026-1-31", "2026-01-31T25:00:00Z", "2026-01-31T14:05:09Zulu", "1/31/26"})
    EXPECT_EQ(parseDate(wrong), std::nullopt) << wrong;
}
