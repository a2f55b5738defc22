#pragma once
#include <compare>
#include <optional>
#include <string>
#include <string_view>

namespace ladle::versions {

/// The name of a release, "3.000125d2.14b1.0040": its general part, that of its data, and the program it is made for.
/// Only the first says which of two is newer, so two can differ while neither is.
struct Version {
  struct Part {
    int first = 0, second = 0;
    auto operator<=>(const Part&) const = default;
  };
  Part GeneralVersion, DataVersion, BuildVersion;

  /// None for a text of another form, or with a number that is too large.
  static std::optional<Version> Parse(std::string_view text);
  static bool IsValid(std::string_view text) { return Parse(text).has_value(); }
  std::string ToString() const;

  bool operator==(const Version&) const = default;
  bool operator<(const Version& other) const { return GeneralVersion < other.GeneralVersion; }
  bool operator>(const Version& other) const { return other < *this; }
};

}  // namespace ladle::versions
