#pragma once
#include <array>
#include <string>
#include <string_view>

#include "foundation/numbers/big_num.hpp"
#include "kernel/describe.hpp"

namespace ladle::inline data {

/// An amount as it lies in memory. It is no number there, so nobody finds his balance by searching for what the screen
/// shows: 1500 is "AAAAAAAA+D8=!AwAAAA==", the bytes of its mantissa and of its exponent in Base64.
class HiddenAmount {
 public:
  HiddenAmount() = default;
  explicit HiddenAmount(zeph::BigNum amount);
  zeph::BigNum Amount() const;
  std::string_view Code() const { return {code_.data(), code_.size()}; }

  /// In saves and data: "1.5e3", with every digit.
  std::string text() const { return Amount().text(); }
  static HiddenAmount parse(std::string_view text) { return HiddenAmount(zeph::BigNum::parse(text)); }
  bool operator==(const HiddenAmount&) const = default;

 private:
  std::array<char, 21> code_ = {'A', 'A', 'A', 'A', 'A', 'A', 'A', 'A', 'A', 'A', 'A',
                                '=', '!', 'A', 'A', 'A', 'A', 'A', 'A', '=', '='};
};

/// An amount of one currency: every price, balance and reward. Sums keep the currency of the left one and do not ask
/// whether both are the same.
class CurrencyValue {
 public:
  CurrencyValue() = default;
  CurrencyValue(std::string identifier, zeph::BigNum amount)
      : serializedAmount_(amount), identifier_(std::move(identifier)) {}

  const std::string& Identifier() const { return identifier_; }
  /// Always normalised.
  zeph::BigNum Amount() const { return serializedAmount_.Amount(); }
  const HiddenAmount& Hidden() const { return serializedAmount_; }
  /// "1.5k SC"
  std::string ToString() const { return Amount().GetReadableName() + " " + identifier_; }

  CurrencyValue Abs() const { return {identifier_, Amount().Abs()}; }
  CurrencyValue operator+() const { return *this; }
  CurrencyValue operator-() const { return {identifier_, -Amount()}; }
  friend CurrencyValue operator+(const CurrencyValue& a, const CurrencyValue& b) {
    return {a.identifier_, a.Amount() + b.Amount()};
  }
  friend CurrencyValue operator-(const CurrencyValue& a, const CurrencyValue& b) { return a + -b; }
  /// A negative factor changes nothing.
  friend CurrencyValue operator*(const CurrencyValue& a, float factor) { return {a.identifier_, a.Amount() * factor}; }
  friend CurrencyValue operator*(float factor, const CurrencyValue& a) { return a * factor; }
  bool operator==(const CurrencyValue&) const = default;

 private:
  HiddenAmount serializedAmount_;
  std::string identifier_;
  DESCRIBED(CurrencyValue);
};

}  // namespace ladle::inline data
