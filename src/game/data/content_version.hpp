#pragma once
#include <string_view>

namespace ladle::inline data {

/// Texts that name a release of the content: "3.000125d2.14b1.0040". They come from outside and end up in paths.
namespace ContentVersion {

bool IsValid(std::string_view version);
/// The version of the game that it is made for: what follows the last "b", or the whole text.
std::string_view BuildPart(std::string_view version);

}  // namespace ContentVersion

}  // namespace ladle::inline data
