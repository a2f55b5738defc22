/*
 * Cuts a count of seconds into clock fields by division and remainder: 90061 becomes "1.01:01:01",
 * while 3661 has no day part and becomes "01:01:01".
 */
#include "foundation/numbers/clock_text.hpp"

#include "kernel/text.hpp"

namespace ladle::zeph::inline utility {

std::string ClockText(std::chrono::seconds time) {
  auto twoDigits = [](long long number) { return (number < 10 ? "0" : "") + toText(number); };
  const long long all = time.count(), days = all / 86400;
  return (days > 0 ? toText(days) + "." : "") + twoDigits(all / 3600 % 24) + ":" + twoDigits(all / 60 % 60) + ":" +
         twoDigits(all % 60);
}

}  // namespace ladle::zeph::inline utility
