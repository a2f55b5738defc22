#pragma once
#include <string>
#include <string_view>

namespace ladle::zeph::inline util::inline extensions {

namespace StringExtensions {

/// A field's name as a label: "_worldId" is "World Id", "m_maxCount" "Max Count", "level2Reward" "Level 2 Reward".
/// Throws for a name that begins with "<" and has no ">".
std::string ToNiceVariableName(std::string_view name);

}  // namespace StringExtensions

}  // namespace ladle::zeph::inline util::inline extensions
