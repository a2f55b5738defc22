#include "foundation/numbers/big_num.hpp"

#include <cmath>
#include <limits>
#include <stdexcept>

#include <gtest/gtest.h>

#include "kernel/class.hpp"
#include "kernel/json.hpp"
#include "support/printed_amounts.hpp"

using namespace ladle;
using zeph::BigNum;

namespace {

constexpr double infinity = std::numeric_limits<double>::infinity();

/// Mantissa and exponent exactly; == would take every form of the amount.
testing::AssertionResult isExactly(BigNum number, double mantissa, std::uint32_t exponent) {
  if (number.Value() == mantissa && number.Exp() == exponent) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "is (" << number.Value() << ", " << number.Exp() << ")";
}

struct Parsed {
  const char* text;
  double mantissa;
  std::uint32_t exponent;
  bool isValid = true;
};
struct Written {
  BigNum amount;
  const char *readable, *scientific, *saved;
};
struct Normalised {
  BigNum from;
  double mantissa;
  std::uint32_t exponent;
};

}  // namespace

TEST(BigNum, ReadsTexts) {
  const Parsed cases[] = {
      {"1e3", 1, 3},
      {"1E+3", 1, 3},
      {"1000", 1000, 0},
      {"1.50e3", 1.5, 3},
      {"007", 7, 0},
      {"-5e3", -5, 3},
      {"-0.25", -0.25, 0},
      {"1e-3", 1, 3},
      {"", 0, 0},
      {"-", 0, 0},
      {"e5", 0, 5},
      {"1.5e007", 1.5, 7},
      {".5", 0, 0, false},
      {"1.", 0, 0, false},
      {"abc", 0, 0, false},
      {" 1", 0, 0, false},
      {"1e", 0, 0, false},
      {"01.5", 0, 0, false},
      {"1e05", 0, 0, false},
      {"1,5", 0, 0, false},
      {"--1", 0, 0, false},
      {"1e3.5", 0, 0, false},
  };
  for (auto& [text, mantissa, exponent, isValid] : cases) {
    EXPECT_TRUE(isExactly(BigNum(text), mantissa, exponent)) << text;
    EXPECT_EQ(BigNum::CheckStringValidity(text), isValid) << text;
  }
  EXPECT_TRUE(isExactly(BigNum(std::string(400, '9')), infinity, 0));
  EXPECT_THROW(BigNum("1e4294967296"), std::overflow_error);
  EXPECT_THROW(BigNum::parse("1,5"), std::invalid_argument);
}

TEST(BigNum, WritesThreeDigitsForPlayersAndAllForSaves) {
  const Written cases[] = {
      {0, "0", "0e0", "0e0"},
      {0.5, "0.5", "0.5e0", "0.5e0"},
      {1005, "1.01k", "1.01e3", "1.005e3"},
      {1500, "1.5k", "1.5e3", "1.5e3"},
      {-2500, "-2.5k", "-2.5e3", "-2.5e3"},
      {10'049, "10k", "10e3", "10.049e3"},
      {12'345, "12.3k", "12.3e3", "12.345e3"},
      {99'999, "100k", "100e3", "99.999e3"},
      {{999.6, 3}, "999k", "999e3", "999.6e3"},
      {999'999, "1000k", "1000e3", "999.999e3"},
      {1'234'567, "1.23M", "1.23e6", "1.234567e6"},
      {2'000'000, "2M", "2e6", "2e6"},
      {{4.2, 17}, "420aa", "420e15", "420e15"},
      {{7, 100}, "70bc", "70e99", "70e99"},
      {{1, 324}, "1dz", "1e324", "1e324"},
      {{1, 327}, "1e327", "1e327", "1e327"},
      {{0.00001, 0}, "0", "0e0", "0.00001e0"},
      {BigNum(1) / 0, "999dz", "999e324", "999e324"},
  };
  for (auto& [amount, readable, scientific, saved] : cases) {
    EXPECT_EQ(amount.GetReadableName(), readable);
    EXPECT_EQ(amount.ToString(), scientific);
    EXPECT_EQ(amount.text(), saved);
    EXPECT_EQ(BigNum(saved).text(), saved);
  }
  EXPECT_EQ(BigNum(12'345, 0).GetScientificNotation(), "12345e0") << "not cut to another amount";
}

TEST(BigNum, CalculatesAcrossExponents) {
  EXPECT_TRUE(isExactly(BigNum(2.5, 6) + BigNum(750, 3), 3.25, 6));
  EXPECT_TRUE(isExactly(BigNum(1, 30) + 5, 1, 30));
  EXPECT_TRUE(isExactly(5 - BigNum(1, 30), -1, 30));
  EXPECT_TRUE(isExactly(BigNum(2, 3) * BigNum(3, 4), 6, 7));
  EXPECT_TRUE(isExactly(BigNum(6, 7) / BigNum(3, 4), 2, 3));
  EXPECT_TRUE(isExactly(BigNum(6, 3) / BigNum(2, 30), 0, 0));
  EXPECT_TRUE(isExactly(BigNum(5, 3) / 0, infinity, 3));
  EXPECT_TRUE(isExactly(BigNum(5, 3) * 2, 10, 3));
  EXPECT_TRUE(isExactly(-2.f * BigNum(5, 3), 5, 3)) << "a negative factor changes nothing";
  EXPECT_TRUE(isExactly(BigNum(5, 3).Divide(0.0), 5, 3));
  EXPECT_TRUE(isExactly(BigNum(-5, 3).Abs(), 5, 3));
}

TEST(BigNum, ComparesWithAMargin) {
  EXPECT_EQ(BigNum(1500), BigNum(1.5, 3));
  EXPECT_LT(BigNum(1000), BigNum(1000.0000011));
  EXPECT_EQ(BigNum(1, 30), BigNum(1, 30) + 5);
  EXPECT_GT(BigNum(2, 3), BigNum(-1, 9));
  EXPECT_NE(BigNum(1, 3), 1001);

  BigNum margin("0.000001");  // texts keep what is almost zero
  EXPECT_FALSE(BigNum::Zero == margin || BigNum::Zero <= margin || BigNum::Zero >= margin);
  EXPECT_EQ(BigNum::Zero.CompareTo(margin), 0);
}

TEST(BigNum, Normalises) {
  const Normalised cases[] = {
      {1500, 1.5, 3},
      {{0.0005, 6}, 500, 0},
      {{0, 9}, 0, 0},
      {12'345, 12.345, 3},
      {-2500, -2.5, 3},
      {{1e60, 1}, 10, 60},
      {{0.25, 0}, 0.25, 0},
      {{0.25, 1}, 2.5, 0},
      {1000, 1, 3},
      {999'999, 999.999, 3},
      {{infinity, 0}, infinity, 0},
  };
  for (auto& [from, mantissa, exponent] : cases) EXPECT_TRUE(isExactly(from.Normalize(), mantissa, exponent));
  EXPECT_TRUE(isExactly(BigNum(12'345).Simplify(), 1.2345, 4));
}

TEST(BigNum, BecomesPlainNumbersWithoutOverflow) {
  EXPECT_EQ(BigNum(-2.9).ToInt(), -2);
  EXPECT_EQ(BigNum(3, 9).ToInt(), 2'147'483'647);
  EXPECT_EQ((-BigNum(1, 400)).ToInt(), -2'147'483'648);
  EXPECT_EQ(BigNum(0, 400).ToInt(), 0);
  EXPECT_EQ(BigNum(1.5, 3).ToFloat(), 1500.f);
  EXPECT_EQ(BigNum(1, 400).ToFloat(), std::numeric_limits<float>::max());
  for (int whole = 1; whole < 2'000'000'000; whole += 1 + whole / 1000)
    ASSERT_EQ(BigNum(BigNum(whole).text()).ToInt(), whole) << "saved and read, not one less";
}

TEST(BigNum, IsSavedAsAText) {
  std::vector<BigNum> amounts{1'234, {-5, 20}}, read;
  EXPECT_EQ(toJson(amounts), R"(["1.234e3","-500e18"])");
  EXPECT_EQ(fromJson(read, toJson(amounts)), JsonProblems());
  EXPECT_EQ(read, amounts);
  EXPECT_EQ(classOf<BigNum>().fullName, "ZephPlugins.ZephUtil.BigNum");
}
