/*
 * Shortens a whole number by dividing it by 1000 until at most six digits are left; numbers below
 * 1000 are written in full.
 */
#include "foundation/numbers/zeph_statics.hpp"

#include <string_view>

#include "kernel/text.hpp"

namespace ladle::zeph::inline util {

std::string Zeph_Statics::ConvertToShortVersion(std::int64_t value) {
  if (value < 1000) return toText(value);
  constexpr std::string_view myNum[] = {"", "k", "M", "B", "T", "Qd", "Qn", "S"};
  std::size_t suffix = 1;
  for (; value > 999'999; value /= 1000) ++suffix;

  // Adding 1000 keeps the leading zeros: for 1050 the rest is 50, then "1050", then "050", which
  // gives "1.05 k".
  std::string text = toText(value / 1000), rest = toText(value % 1000 + 1000).substr(1);
  if (value < 100'000) text += "." + rest.substr(0, value < 10'000 ? 2 : 1);
  return text + " " + std::string(myNum[suffix]);
}

}  // namespace ladle::zeph::inline util
