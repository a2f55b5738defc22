/*
 * Makes a readable label from a field's name in three steps: strip the prefix, join the parts at
 * underscores, split the words at capitals and digits.
 */
#include "foundation/scenes/string_extensions.hpp"

#include <stdexcept>

namespace ladle::zeph::inline util::inline extensions {
namespace {

bool IsUpper(char letter) {
  return letter >= 'A' && letter <= 'Z';
}
bool IsDigit(char letter) {
  return letter >= '0' && letter <= '9';
}
char ToUpper(char letter) {
  return letter >= 'a' && letter <= 'z' ? char(letter - 'a' + 'A') : letter;
}

std::string_view StripPrefix(std::string_view name) {
  if (name.starts_with('_')) return name.substr(1);
  if (name.starts_with("k_") || name.starts_with("m_")) return name.substr(2);
  if (!name.starts_with('<')) return name;
  auto end = name.find('>');
  if (end == name.npos) throw std::invalid_argument("no \">\" in \"" + std::string(name) + '"');
  // For "<count>x" this gives "count".
  return name.substr(1, end - 1);
}

std::string ToTitleCase(std::string_view name) {
  std::string title;
  for (std::size_t i = 0; i < name.size(); ++i) {
    // The underscore goes and the next letter is raised: "max_count" gives "maxCount". One at the
    // very end stays.
    bool isJoint = name[i] == '_' && i + 1 < name.size();
    title += isJoint ? ToUpper(name[++i]) : name[i];
  }
  return title;
}

std::string SplitPascalCase(std::string_view name) {
  std::string split;
  for (std::size_t i = 0; i < name.size(); ++i) {
    char last = i ? name[i - 1] : name[i];
    // Only the first of a run of capitals or digits gets a space, so "userID12" gives "User ID
    // 12"; the first letter is compared with itself and gets none.
    if ((IsUpper(name[i]) && !IsUpper(last)) || (IsDigit(name[i]) && !IsDigit(last))) split += ' ';
    split += i ? name[i] : ToUpper(name[i]);
  }
  return split;
}

}  // namespace

std::string StringExtensions::ToNiceVariableName(std::string_view name) {
  return SplitPascalCase(ToTitleCase(StripPrefix(name)));
}

}  // namespace ladle::zeph::inline util::inline extensions
