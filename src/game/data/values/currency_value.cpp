/*
 * Packs an amount into 21 characters and unpacks it again. The constructor normalises the number
 * and writes the bits of its mantissa, a "!" and its exponent; Amount() reads both parts back from
 * their fixed places. Both directions go through the same digits, so encode() and decode() must
 * change together.
 */
#include "game/data/values/currency_value.hpp"

#include <cstring>

#include "kernel/class.hpp"

namespace ladle::inline data {

CLASS_SPACE("Data")

FIELDS(CurrencyValue, serializedAmount_, identifier_)

namespace {

constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr auto valueOf = [] {
  std::array<unsigned char, 128> values{};  // "=" counts as 0
  for (unsigned i = 0; i < digits.size(); ++i) values[std::size_t(digits[i])] = static_cast<unsigned char>(i);
  return values;
}();

/// Base64 of the value's bytes, the lowest first. The last digit and the "=" behind it are what is left over.
template <class Bits>
char* encode(Bits bits, char* to) {
  // Eight bytes give 11 digits and one "=", four bytes give 6 digits and two: 12 + 1 + 8
  // characters fill the array exactly.
  constexpr int size = sizeof bits;
  for (int i = 0; i < size; i += 3) {
    unsigned three = 0;
    // Bytes beyond the value count as 0, which fills up the last group of three.
    for (int j = 0; j < 3; ++j) three = three << 8 | (i + j < size ? bits >> 8 * (i + j) & 255 : 0);
    for (int j = 0; j < 4; ++j) *to++ = i + j <= size ? digits[three >> (18 - 6 * j) & 63] : '=';
  }
  // Points behind the last character written, where the constructor puts the "!".
  return to;
}

// The reverse of encode(): four digits give three bytes, and those beyond the size of Bits are
// dropped.
template <class Bits>
Bits decode(const char* from) {
  constexpr int size = sizeof(Bits);
  Bits bits = 0;
  for (int i = 0; i < size; i += 3) {
    unsigned three = 0;
    for (int j = 0; j < 4; ++j, ++from) three = three << 6 | valueOf[std::size_t(*from)];
    for (int j = 0; j < 3 && i + j < size; ++j) bits |= Bits(three >> (16 - 8 * j) & 255) << 8 * (i + j);
  }
  return bits;
}

}  // namespace

// Equality compares the characters, so the amount is normalised first: 1500 is stored as 1.5 with
// the exponent 3, however it was written before.
HiddenAmount::HiddenAmount(zeph::BigNum amount) {
  amount = amount.Normalize();
  char* end = encode(std::bit_cast<std::uint64_t>(amount.Value()), code_.data());
  *end = '!';
  encode(amount.Exp(), end + 1);
}

// The exponent begins at 13, behind the 12 characters of the mantissa and the "!".
zeph::BigNum HiddenAmount::Amount() const {
  return {std::bit_cast<double>(decode<std::uint64_t>(code_.data())), decode<std::uint32_t>(code_.data() + 13)};
}

}  // namespace ladle::inline data
