/*
 * Reads a configuration value's text as a truth or a number at each call, without throwing for
 * text that does not fit.
 */
#include "services/config/remote_config.hpp"

#include <algorithm>

#include "kernel/text.hpp"

namespace ladle {

bool ConfigValue::truth() const {
  static constexpr std::string_view yes[] = {"1", "true", "t", "yes", "y", "on"};
  // The text is trimmed first, so " On " is true; "2" is false, as it is not in the list.
  return std::ranges::any_of(yes, [this](std::string_view word) { return equalIgnoringCase(trim(text), word); });
}
std::int64_t ConfigValue::integer() const {
  return fromText<std::int64_t>(text).value_or(0);
}
double ConfigValue::number() const {
  return fromText<double>(text).value_or(0);
}

}  // namespace ladle
