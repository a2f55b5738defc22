#include "foundation/numbers/big_num.hpp"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>
#include <stdexcept>

#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline util {

CLASS_SPACE("ZephPlugins.ZephUtil")

namespace {

constexpr double infinity = std::numeric_limits<double>::infinity();
constexpr std::uint32_t largestNamedExponent = 324;  // "dz"

struct Parts {
  bool isNegative;
  std::string_view mantissa, exponent;  // digits only; may be empty
};

/// Nothing when the text is no amount.
std::optional<Parts> takeApart(std::string_view text) {
  auto take = [&text](std::size_t count) {
    auto front = text.substr(0, count);
    text.remove_prefix(front.size());
    return front;
  };
  auto digits = [&text] { return std::min(text.find_first_not_of("0123456789"), text.size()); };
  auto hasLeadingZero = [](std::string_view number) { return number.size() > 1 && number[0] == '0'; };

  Parts parts{!take(text.starts_with('-')).empty(), text, {}};
  std::size_t whole = digits(), length = whole;
  take(whole);
  bool isDecimal = text.starts_with('.');
  if (isDecimal) {
    take(1);
    std::size_t decimals = digits();
    if (whole == 0 || decimals == 0 || hasLeadingZero(parts.mantissa.substr(0, whole))) return {};
    take(decimals);
    length += 1 + decimals;
  }
  parts.mantissa = parts.mantissa.substr(0, length);
  if (text.starts_with('e') || text.starts_with('E')) {
    take(1);
    take(text.starts_with('+') || text.starts_with('-'));
    parts.exponent = take(digits());
    bool isWhole = whole > 0 && !isDecimal;
    if (parts.exponent.empty() || (isWhole && hasLeadingZero(parts.exponent))) return {};
  }
  if (!text.empty()) return {};
  return parts;
}

/// The place of the first digit that counts: 2 for 345, -1 for 0.345.
int firstPlace(double magnitude) {
  int place = static_cast<int>(std::floor(std::log10(magnitude)));
  // The logarithm is rounded, so right beside a power of ten it can be on the wrong side.
  if (magnitude >= std::pow(10.0, place + 1)) return place + 1;
  return magnitude < std::pow(10.0, place) ? place - 1 : place;
}

}  // namespace

BigNum::BigNum(std::string_view text) {
  auto parts = takeApart(text);
  if (!parts) return;
  if (!parts->exponent.empty()) {
    auto exponent = fromText<std::uint32_t>(parts->exponent);
    if (!exponent) throw std::overflow_error("The exponent of \"" + std::string(text) + "\" is too large");
    exp_ = *exponent;
  }
  if (parts->mantissa.empty()) return;
  // Digits are no number only when they are beyond what a double holds, at one end or the other.
  value_ = fromText<double>(parts->mantissa).value_or(parts->mantissa.starts_with("0.") ? 0 : infinity);
  if (parts->isNegative) value_ = -value_;
}

bool BigNum::CheckStringValidity(std::string_view text) {
  return takeApart(text).has_value();
}

BigNum BigNum::parse(std::string_view text) {
  if (!CheckStringValidity(text)) throw std::invalid_argument("\"" + std::string(text) + "\" is no amount");
  return BigNum(text);
}

double BigNum::LargePowerOfTen(std::uint32_t exponent) {
  return std::pow(10.0, exponent);
}

double BigNum::Total() const {
  return value_ == 0 ? 0 : value_ * PowerOfTen(exp_);
}

std::int32_t BigNum::ToInt() const {
  // 1001 is kept as 1.001e3, which multiplies back to a little less than 1001.
  constexpr double roundingErrors = 1e-12;
  return saturate<std::int32_t>(Total() * (1 + roundingErrors));
}

float BigNum::ToFloat() const {
  constexpr double largest = std::numeric_limits<float>::max();
  return static_cast<float>(std::clamp(Total(), -largest, largest));
}

/// Scales once, not digit by digit: that keeps 12345 at 12.345 and not at 12.345000000000001.
BigNum BigNum::WithExponentStep(std::uint32_t step) const {
  if (IsEffectivelyZero(value_)) return {};
  if (!std::isfinite(value_)) return *this;
  std::int64_t wanted = std::max<std::int64_t>(0, std::int64_t(exp_) + firstPlace(std::abs(value_)));
  auto exponent = static_cast<std::uint32_t>(wanted - wanted % step);
  if (exponent > exp_) return {value_ / PowerOfTen(exponent - exp_), exponent};
  return {value_ * PowerOfTen(exp_ - exponent), exponent};
}

/// Normalised, and a number that texts can hold: no save may lose an amount because somebody divided by zero.
BigNum BigNum::Writable() const {
  if (std::isnan(value_)) return {};
  if (std::isinf(value_)) return {std::copysign(999, value_), largestNamedExponent};
  return Normalize();
}

std::string BigNum::GetStringValue(double d) {
  if (IsEffectivelyZero(d)) return "0";
  std::string text = d < 0 ? "-" : "";
  double magnitude = std::abs(d);
  if (!(magnitude < 1000)) return text += toText(magnitude, 0);

  // 1.005 is a little less than that as a double, yet players expect it to round up.
  constexpr double hundred = 100 * (1 + 2 * std::numeric_limits<double>::epsilon());
  auto hundredths = static_cast<unsigned>(magnitude * hundred + 0.5);
  unsigned whole = hundredths / 100, tenth = hundredths / 10 % 10, hundredth = hundredths % 10;
  if (whole >= 10) hundredth = 0;
  if (whole >= 100) tenth = 0;
  text += toText(whole);
  if (tenth == 0 && hundredth == 0) return text;
  (text += '.') += static_cast<char>('0' + tenth);
  if (hundredth != 0) text += static_cast<char>('0' + hundredth);
  return text;
}

std::string BigNum::GetExpName() const {
  constexpr std::string_view first[] = {"", "k", "M", "B", "T"};
  if (exp_ % 3 != 0 || exp_ > largestNamedExponent) throw std::out_of_range("No suffix for 10^" + toText(exp_));
  std::uint32_t step = exp_ / 3;
  if (step < std::size(first)) return std::string(first[step]);
  step -= std::size(first);
  return {static_cast<char>('a' + step / 26), static_cast<char>('a' + step % 26)};
}

std::string BigNum::GetReadableName() const {
  BigNum amount = Writable();
  return amount.exp_ > largestNamedExponent ? amount.GetScientificNotation() : amount.GetValue() + amount.GetExpName();
}

std::string BigNum::GetScientificNotation() const {
  return GetValue() + "e" + toText(exp_);
}

std::string BigNum::text() const {
  BigNum amount = Writable();
  char digits[40];  // a normalised mantissa has three before the point and 23 behind it at most
  auto end = std::to_chars(digits, std::end(digits), amount.value_, std::chars_format::fixed).ptr;
  return std::string(digits, end) + "e" + toText(amount.exp_);
}

}  // namespace ladle::zeph::inline util
