#include "foundation/numbers/zeph_math.hpp"

#include <limits>

#include <gtest/gtest.h>

#include "foundation/numbers/zeph_statics.hpp"

using namespace ladle::zeph;

namespace {
struct Line {
  float start, slope;
  float at(float time) const { return start + slope * time; }
};
struct Place {
  float x, y, z;
};
}  // namespace

TEST(ZephMath, IntegratesAndBlendsCurves) {
  EXPECT_FLOAT_EQ(ZephMath::Integrate([](float x) { return x; }, 0, 1, 1), 0.5f);
  EXPECT_FLOAT_EQ(ZephMath::Integrate([](float x) { return x * x; }, 0, 1, 2), 0.375f);
  Line level{4, 0}, rising{0, 1};
  EXPECT_FLOAT_EQ(ZephMath::IntegrateCurve(rising, 1, 3, 4), 4);
  EXPECT_FLOAT_EQ(ZephMath::EvaluateWightedAverageOfTwoCurves(level, rising, 0, 0.25f), 1);
  EXPECT_FLOAT_EQ(ZephMath::IntegrateWeightedAverageOfTwoCurves(level, rising, 0, 2, 3, 0.5f), 5);
}

TEST(ZephStatics, RoundsAndShortens) {
  auto [x, y, z] = Zeph_Statics::ConvertToDecimal(Place{1.25f, 1.35f, -0.5f}, 1);
  EXPECT_FLOAT_EQ(x, 1.2f);
  EXPECT_FLOAT_EQ(y, 1.4f);
  EXPECT_FLOAT_EQ(z, -0.5f);
  EXPECT_EQ(Zeph_Statics::ConvertToDecimal(Place{1.25f, 1.35f, -0.5f}, 0).z, 0);

  const std::pair<std::int64_t, const char*> cases[] = {
      {-5000, "-5000"},      {999, "999"},           {1000, "1.00 k"},
      {1005, "1.00 k"},      {1050, "1.05 k"},       {1234, "1.23 k"},
      {15'500, "15.5 k"},    {150'000, "150 k"},     {999'999, "999 k"},
      {1'000'000, "1.00 M"}, {12'345'678, "12.3 M"}, {std::numeric_limits<std::int64_t>::max(), "9.22 Qn"},
  };
  for (auto& [value, text] : cases) EXPECT_EQ(Zeph_Statics::ConvertToShortVersion(value), text);
}
