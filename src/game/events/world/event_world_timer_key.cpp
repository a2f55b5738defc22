/*
 * Writes and reads the keys of event world timers. Read insists on four parts, so a world or
 * trigger with the separator in its name gives a key that does not read back. The state goes in as
 * its number, so the enum's values have to stay as they are in the saves.
 */
#include "game/events/world/event_world_timer_key.hpp"

#include <stdexcept>

#include "game/data/persistent_universe_state_data.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline systems {

constexpr char EVENTWORLD_EVENT_IDENTIFIER[] = "EVENTWORLD";
constexpr char SEPERATOR = '@';

std::string EventWorldTimelineEventKeyGenerator::Generate(EventWorldState state, const std::string& worldId,
                                                          const std::string& triggerKey) {
  if (state == EventWorldState::Idle) return {};
  // The brackets make a string first; without them the char would be added to the array's address.
  return EVENTWORLD_EVENT_IDENTIFIER + (SEPERATOR + toText(int(state))) + SEPERATOR + worldId + SEPERATOR + triggerKey;
}

auto EventWorldTimelineEventKeyGenerator::Read(std::string_view key) -> std::optional<Parts> {
  const std::vector<std::string_view> parts = split(key, SEPERATOR);
  if (parts.size() != 4 || parts[0] != EVENTWORLD_EVENT_IDENTIFIER) return {};
  const std::optional<int> state = fromText<int>(parts[1]);
  if (!state) return {};
  return Parts{EventWorldState(*state), std::string(parts[2]), std::string(parts[3])};
}

auto EventWorldTimelineEventKeyGenerator::DecipherEventKey(std::string_view key) -> Parts {
  if (auto parts = Read(key)) return *parts;
  throw std::invalid_argument("Invalid event key: " + std::string(key));
}

}  // namespace ladle::world::inline systems
