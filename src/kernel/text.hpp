#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "kernel/clock.hpp"

/// Texts for machines: the same on every device, whatever its language. What players read goes through localisation.
namespace ladle {

struct Description;
template <class T>
const Description& describe();
/// Moments in records are written as isoText().
template <>
const Description& describe<Utc>();

/// The shortest text that reads back as the same number; "True" and "False".
template <class Number>
  requires std::is_arithmetic_v<Number>
std::string toText(Number value);
/// With so many decimals: 2 makes "1.50".
std::string toText(double value, int decimals);

/// The whole text must be the number; blanks around it and a leading "+" are allowed. Integers that do not fit and
/// everything else that is no such number give nothing. Truth is "true" or "false" in any letter case.
template <class Number>
  requires std::is_arithmetic_v<Number>
std::optional<Number> fromText(std::string_view text);

/// The nearest integer towards zero that the type can hold; 0 for what is not a number.
template <std::integral To, class From>
  requires std::is_arithmetic_v<From>
constexpr To saturate(From value) {
  using Limits = std::numeric_limits<To>;
  if constexpr (std::is_floating_point_v<From>) {
    if (value != value) return 0;
    // As a floating-point number the largest integer may be one too many, hence the equals sign.
    if (value >= static_cast<From>(Limits::max())) return Limits::max();
    if (value <= static_cast<From>(Limits::min())) return Limits::min();
  } else {
    if (std::cmp_greater(value, Limits::max())) return Limits::max();
    if (std::cmp_less(value, Limits::min())) return Limits::min();
  }
  return static_cast<To>(value);
}

/// "01/31/2026 14:05:09"
std::string dateText(Utc moment);
/// "2026-01-31T14:05:09Z", with a fraction only where there is one.
std::string isoText(Utc moment);
/// Reads both forms, with or without the time of day, and ISO dates with an offset.
std::optional<Utc> parseDate(std::string_view text);

std::string_view trim(std::string_view text);
/// Always one part more than there are separators; parts may be empty.
std::vector<std::string_view> split(std::string_view text, char separator);
std::string join(const std::vector<std::string>& parts, std::string_view separator);
std::string replaceAll(std::string text, std::string_view from, std::string_view to);
/// Writes all but Latin letters, digits and the `kept` marks as %XX, as addresses want it.
std::string percentEncoded(std::string_view text, std::string_view kept = "-._~");
/// Letters of the Latin alphabet only.
std::string toLower(std::string_view text);
/// "StockController" contains one of {"Controller", "System"}. Letter case counts.
bool containsAny(std::string_view text, std::initializer_list<std::string_view> parts);
bool equalIgnoringCase(std::string_view a, std::string_view b);

/// A number that stands for a name (FNV-1a). The same in every build, so it may be saved.
constexpr std::uint32_t hashName(std::string_view name) {
  std::uint32_t hash = 2166136261u;
  for (char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
  return hash;
}

}  // namespace ladle
