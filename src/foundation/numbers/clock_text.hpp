#pragma once
#include <chrono>
#include <string>

namespace ladle::zeph::inline utility {

/// A countdown such as "07:12:45", or "1.07:12:45" with a day before it.
std::string ClockText(std::chrono::seconds time);

}  // namespace ladle::zeph::inline utility
