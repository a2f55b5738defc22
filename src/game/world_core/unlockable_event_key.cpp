/*
 * Joins an identifier and the number of its unlock type into one key, and takes such keys apart
 * again. As the number is stored, the order of UnlockType is part of the format.
 */
#include "game/world_core/unlockable_event_key.hpp"

#include <algorithm>
#include <stdexcept>

#include "kernel/text.hpp"

namespace ladle::world::inline unlockables {

constexpr char separator = '@';

// Exactly one: an identifier that contains the separator itself yields a key that cannot be read
// back.
static bool hasTwoParts(std::string_view eventKey) {
  return std::count(eventKey.begin(), eventKey.end(), separator) == 1;
}

std::string UnlockableEventKeyGenerator::Generate(UnlockType type, std::string_view identifier) {
  return std::string(identifier) + separator + std::to_string(int(type));
}

bool UnlockableEventKeyGenerator::IsValidUnlockableEventKey(std::string_view eventKey) {
  // Only asks for a number, not for one that UnlockType names.
  return hasTwoParts(eventKey) && fromText<int>(eventKey.substr(eventKey.find(separator) + 1));
}

UnlockType UnlockableEventKeyGenerator::DecipherEventKey(std::string_view eventKey, std::string& identifier) {
  if (!hasTwoParts(eventKey)) throw std::invalid_argument("Invalid event key");
  std::size_t end = eventKey.find(separator);
  identifier = eventKey.substr(0, end);
  if (auto type = fromText<int>(eventKey.substr(end + 1))) return UnlockType(*type);
  throw std::invalid_argument("Invalid event ID");
}

}  // namespace ladle::world::inline unlockables
