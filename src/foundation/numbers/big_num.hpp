#pragma once
#include <compare>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

namespace ladle::zeph::inline util {

/// The number of every amount in the game: a mantissa times a power of ten. One amount has many such forms; all of them
/// work everywhere, and results stay in the form in which they come out. Normalize() gives the one that texts use.
///
/// Before two amounts are added or compared, both take the larger exponent. Mantissas that then differ by less than
/// ERROR_MARGIN are equal, and an amount whose exponent was more than MAX_MAGNITUDE smaller is nothing.
class BigNum {
 public:
  static constexpr double ERROR_MARGIN = 1e-6;
  static constexpr std::uint32_t MAX_MAGNITUDE = 24;
  static const BigNum Zero;

  constexpr BigNum() = default;
  constexpr BigNum(double mantissa, std::uint32_t exponent)
      : value_(IsEffectivelyZero(mantissa) ? 0 : mantissa), exp_(exponent) {}
  template <class Number>
    requires(std::is_arithmetic_v<Number> && !std::same_as<Number, bool>)
  constexpr BigNum(Number value) : BigNum(static_cast<double>(value), 0) {}
  /// "12345", "-1.5e3". A sign behind the "e" has no meaning. Whatever is no such text is zero.
  explicit BigNum(std::string_view text);
  /// Also true for the empty text.
  static bool CheckStringValidity(std::string_view text);

  constexpr double Value() const { return value_; }
  constexpr std::uint32_t Exp() const { return exp_; }
  static constexpr bool IsEffectivelyZero(double d) { return -ERROR_MARGIN <= d && d <= ERROR_MARGIN; }
  static constexpr bool IsEffectivelyNegative(double d) { return d < -ERROR_MARGIN; }

  constexpr BigNum Add(BigNum b) const;
  constexpr BigNum Subtract(BigNum b) const { return Add(-b); }
  constexpr BigNum Multiply(BigNum b) const { return {value_ * b.value_, exp_ + b.exp_}; }
  /// A negative factor changes nothing.
  constexpr BigNum Multiply(double factor) const { return factor >= 0 ? BigNum(value_ * factor, exp_) : *this; }
  /// By zero: an infinite mantissa.
  constexpr BigNum Divide(BigNum b) const;
  /// A divisor of zero or less changes nothing.
  constexpr BigNum Divide(double divisor) const { return divisor > 0 ? BigNum(value_ / divisor, exp_) : *this; }
  constexpr BigNum Abs() const { return value_ < 0 ? -*this : *this; }

  /// The same amount with this exponent.
  constexpr BigNum Align(std::uint32_t exponent) const;
  /// With a mantissa from 1 to under 10. Amounts below 1 keep the exponent 0.
  BigNum Simplify() const { return WithExponentStep(1); }
  /// With an exponent that is a multiple of three and a mantissa from 1 to under 1000.
  BigNum Normalize() const { return WithExponentStep(3); }

  /// -1, 0 or 1.
  constexpr int CompareTo(BigNum b) const { return *this < b ? -1 : *this > b ? 1 : 0; }

  /// Both stay within what the type can hold. The first cuts fractions off, but a whole amount stays whole.
  std::int32_t ToInt() const;
  float ToFloat() const;

  /// For players: "12.3k", "1.05M", "7aa".
  std::string GetReadableName() const;
  /// The suffix alone. Throws std::out_of_range for exponents that have none.
  std::string GetExpName() const;
  /// Three digits and an exponent, "12.3e3": of the normalised amount, and of the amount in its present form.
  std::string ToString() const { return Writable().GetScientificNotation(); }
  std::string GetScientificNotation() const;
  /// The mantissa with three digits at most; a longer whole part is not cut.
  std::string GetValue() const { return GetStringValue(value_); }
  static std::string GetStringValue(double d);

  /// For saves and data: "12.345e3", with every digit. parse() throws where the constructor gives zero.
  std::string text() const;
  static BigNum parse(std::string_view text);

  friend constexpr BigNum operator+(BigNum a, BigNum b) { return a.Add(b); }
  friend constexpr BigNum operator-(BigNum a, BigNum b) { return a.Subtract(b); }
  friend constexpr BigNum operator*(BigNum a, BigNum b) { return a.Multiply(b); }
  friend constexpr BigNum operator*(BigNum a, double factor) { return a.Multiply(factor); }
  friend constexpr BigNum operator*(double factor, BigNum a) { return a.Multiply(factor); }
  friend constexpr BigNum operator/(BigNum a, BigNum b) { return a.Divide(b); }
  constexpr BigNum operator+() const { return *this; }
  constexpr BigNum operator-() const { return {-value_, exp_}; }
  constexpr BigNum& operator+=(BigNum b) { return *this = Add(b); }
  constexpr BigNum& operator-=(BigNum b) { return *this = Subtract(b); }

  friend constexpr bool operator==(BigNum a, BigNum b) { return (a <=> b) == 0; }
  /// Unordered when the difference is the margin itself.
  friend constexpr std::partial_ordering operator<=>(BigNum a, BigNum b);

 private:
  static constexpr double powersOfTen[MAX_MAGNITUDE + 1] = {1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8,
                                                            1e9,  1e10, 1e11, 1e12, 1e13, 1e14, 1e15, 1e16, 1e17,
                                                            1e18, 1e19, 1e20, 1e21, 1e22, 1e23, 1e24};
  static constexpr double PowerOfTen(std::uint32_t exponent) {
    return exponent <= MAX_MAGNITUDE ? powersOfTen[exponent] : LargePowerOfTen(exponent);
  }
  static double LargePowerOfTen(std::uint32_t exponent);
  double Total() const;
  BigNum WithExponentStep(std::uint32_t step) const;
  BigNum Writable() const;

  double value_ = 0;
  std::uint32_t exp_ = 0;
};

inline constexpr BigNum BigNum::Zero;

constexpr BigNum BigNum::Align(std::uint32_t exponent) const {
  if (exponent == exp_) return *this;
  if (value_ == 0 || exponent > exp_ + std::uint64_t(MAX_MAGNITUDE)) return {0, exponent};
  if (exponent > exp_) return {value_ / powersOfTen[exponent - exp_], exponent};
  return {value_ * PowerOfTen(exp_ - exponent), exponent};
}

constexpr BigNum BigNum::Add(BigNum b) const {
  if (exp_ == b.exp_) return {value_ + b.value_, exp_};
  if (exp_ < b.exp_) return {Align(b.exp_).value_ + b.value_, b.exp_};
  return {value_ + b.Align(exp_).value_, exp_};
}

constexpr BigNum BigNum::Divide(BigNum b) const {
  BigNum a = exp_ < b.exp_ ? Align(b.exp_) : *this;
  return {b.value_ == 0 ? __builtin_inf() : a.value_ / b.value_, a.exp_ - b.exp_};
}

constexpr std::partial_ordering operator<=>(BigNum a, BigNum b) {
  a = BigNum(a.value_, a.exp_);  // zero where it is almost zero
  if (a.exp_ < b.exp_) a = a.Align(b.exp_);
  if (b.exp_ < a.exp_) b = b.Align(a.exp_);
  double difference = a.value_ - b.value_;
  if (difference < -BigNum::ERROR_MARGIN) return std::partial_ordering::less;
  if (difference > BigNum::ERROR_MARGIN) return std::partial_ordering::greater;
  bool isWithin = -BigNum::ERROR_MARGIN < difference && difference < BigNum::ERROR_MARGIN;
  return isWithin ? std::partial_ordering::equivalent : std::partial_ordering::unordered;
}

}  // namespace ladle::zeph::inline util
