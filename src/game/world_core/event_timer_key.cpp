/*
 * Builds and takes apart timer keys of three parts joined by @. An identifier must not hold that
 * sign itself, or the key would split into more parts and be refused.
 */
#include "game/world_core/event_timer_key.hpp"

#include <stdexcept>

#include "kernel/text.hpp"

namespace ladle::world {

std::string EventTimerKeyGenerator::Generate(std::string_view identifier, EventTimerEdge edge) {
  return "EVENT_TIMER@" + std::string(identifier) + "@" + toText(int(edge));
}

int EventTimerKeyGenerator::DecipherEventKey(const std::string& key, std::string& identifier) {
  const auto parts = split(key, '@');
  if (parts.size() != 3) throw std::invalid_argument("Invalid event key");
  const std::optional<int> edge = fromText<int>(parts[2]);
  if (!edge) throw std::invalid_argument("Invalid event ID");
  // This is written only after both checks, so a refused key leaves the caller's string as it was.
  identifier = parts[1];
  return *edge;
}

bool EventTimerKeyGenerator::IsValidEventTimerKey(const std::string& key) {
  const auto parts = split(key, '@');
  return parts.size() == 3 && fromText<int>(parts[2]);
}

}  // namespace ladle::world
