#pragma once
#include <string_view>

#include "game/data/values/records.hpp"

namespace ladle::inline data {

/// Of a line, product or recipe in a save. What the save does not know is locked.
template <class Record>
bool IsUnlockedIn(const Records<Record>& records, std::string_view identifier) {
  auto record = records.Find(identifier);
  return record && record->isUnlocked;
}

}  // namespace ladle::inline data
