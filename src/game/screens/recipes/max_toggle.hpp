#pragma once
#include <string_view>

namespace ladle::world {

/// The preference that is 1 while the menu buys as many levels at a tap as the money allows.
inline constexpr std::string_view MaxToggleKey = "MaxToggle";

}  // namespace ladle::world
