#pragma once
#include <cmath>
#include <cstdint>
#include <string>

namespace ladle::zeph::inline util {

namespace Zeph_Statics {

/// Each component of a vector rounded to so many decimals, halves to the even neighbour.
template <class Vector3>
Vector3 ConvertToDecimal(Vector3 vector, int decimals) {
  float scale = std::pow(10.0f, float(decimals));
  auto rounded = [scale](float component) { return std::nearbyint(component * scale) / scale; };
  return {rounded(vector.x), rounded(vector.y), rounded(vector.z)};
}

/// "999", "1.50 k", "12.3 M", "150 B": digits that do not show are dropped.
std::string ConvertToShortVersion(std::int64_t value);

}  // namespace Zeph_Statics

}  // namespace ladle::zeph::inline util
