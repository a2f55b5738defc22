/*
 * Looks up a run's shared values, either insisting on the key or accepting its absence.
 */
#include "flow/variables/blackboard.hpp"

#include <stdexcept>

namespace ladle::zeph::inline flow {

const Value& Blackboard::GetValue(std::string_view key) const {
  auto found = values_.find(key);
  if (found == values_.end()) throw std::out_of_range("The blackboard has no key '" + std::string(key) + "'");
  return found->second;
}

// Returns a copy, which later writes leave alone, whereas GetValue's reference shows them.
Value Blackboard::Find(std::string_view key) const {
  auto found = values_.find(key);
  return found == values_.end() ? Value() : found->second;
}

}  // namespace ladle::zeph::inline flow
