/*
 * Throws the std::out_of_range with which Require() fails, naming the record type and the
 * identifier sought.
 */
#include "game/data/values/records.hpp"

#include <stdexcept>
#include <string>

namespace ladle::inline data {

void ReportMissingRecord(std::string_view type, std::string_view identifier) {
  throw std::out_of_range("There is no " + std::string(type) + " \"" + std::string(identifier) + "\"");
}

}  // namespace ladle::inline data
