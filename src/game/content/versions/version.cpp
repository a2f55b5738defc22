/*
 * Splits a release's name into six numbers and joins them again, with the same order of parts and
 * separators both ways.
 */
#include "game/content/versions/version.hpp"

#include <cstdio>

#include "game/data/content_version.hpp"
#include "kernel/text.hpp"

namespace ladle::versions {

std::optional<Version> Version::Parse(std::string_view text) {
  if (!ContentVersion::IsValid(text)) return std::nullopt;
  Version version;
  // Takes the numbers from the left, each up to the next '.', 'd' or 'b': "3.000125d2.14b1.0040"
  // gives 3 and 125, then 2 and 14, then 1 and 40.
  for (Part* part : {&version.GeneralVersion, &version.DataVersion, &version.BuildVersion}) {
    for (int* number : {&part->first, &part->second}) {
      const std::size_t end = text.find_first_of(".db");
      auto read = fromText<int>(text.substr(0, end));
      if (!read) return std::nullopt;
      *number = *read;
      text.remove_prefix(end == text.npos ? text.size() : end + 1);
    }
  }
  return version;
}

std::string Version::ToString() const {
  char text[80];
  std::snprintf(text, sizeof text, "%d.%06dd%d.%db%d.%04d", GeneralVersion.first, GeneralVersion.second,
                DataVersion.first, DataVersion.second, BuildVersion.first, BuildVersion.second);
  return text;
}

}  // namespace ladle::versions
