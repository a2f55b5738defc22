#include "foundation/numbers/time_span.hpp"

#include <gtest/gtest.h>

#include "kernel/class.hpp"
#include "kernel/json.hpp"

using namespace ladle;
using namespace std::chrono_literals;
using zeph::SerializableTimespan;
namespace Converter = zeph::TimeSpanToStringConverter;

TEST(TimeSpan, BecomesText) {
  struct Case {
    std::chrono::microseconds span;
    int limit;
    const char *limited, *anchored;
  };
  const Case cases[] = {
      {24h + 5min + 3s, 1, "1d", "01d"},
      {24h + 5min + 3s, 2, "1d", "01d 00h"},
      {24h + 5min + 3s, 3, "1d 5m", "01d 00h 05m"},
      {24h + 5min + 3s, 4, "1d 5m 3s", "01d 00h 05m 03s"},
      {51h + 7s, 3, "2d 3h", "02d 03h 00m"},
      {2h + 9s, 2, "2h", "02h 00m"},
      {2h + 9s, 9, "2h 9s", "02h 00m 09s"},
      {2h + 9s, 0, "", "02h"},
      {45s + 999ms, 1, "45s", "45s"},
      {999ms, 4, "", ""},
  };
  for (auto& [span, limit, limited, anchored] : cases) {
    EXPECT_EQ(Converter::ConvertToStringLimited(span, limit), limited);
    EXPECT_EQ(Converter::ConvertToStringAnchoredToMax(span, limit), anchored);
  }
  EXPECT_EQ(Converter::ConvertToString(24h + 5min + 3s), "1d 5m 3s");
  EXPECT_EQ(Converter::ConvertToString(24h + 5min + 3s, {.minutes = "dk", .days = "g"}), "1g 5dk 3s");
}

TEST(TimeSpan, TravelsInData) {
  SerializableTimespan span;
  EXPECT_EQ(fromJson(span, R"({"days":0,"hours":30,"minutes":-5,"seconds":1})"), JsonProblems());
  EXPECT_EQ(span.ToTimeSpan(), 29h + 55min + 1s);
  EXPECT_EQ(toJson(SerializableTimespan(span.ToTimeSpan())), R"({"days":1,"hours":5,"minutes":55,"seconds":1})");
  EXPECT_TRUE(SerializableTimespan().LessThanAFrame());
  EXPECT_FALSE(SerializableTimespan(0, 0, 0, 1).LessThanAFrame());
  EXPECT_EQ(classOf(span).fullName, "Utility.SerializableTimespan");
}
