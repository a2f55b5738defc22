#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "game/events/world/state/forward.hpp"

namespace ladle::world::inline systems {

/// The names of a cycle's timers, which saves keep: "EVENTWORLD@10@world@trigger".
struct EventWorldTimelineEventKeyGenerator {
  struct Parts {
    EventWorldState state;
    std::string worldId, triggerKey;
  };

  /// Empty for Idle.
  static std::string Generate(EventWorldState state, const std::string& worldId, const std::string& triggerKey);
  static bool IsValidEventWorldTimelineEventKey(std::string_view key) { return Read(key).has_value(); }
  /// Throws std::invalid_argument for any other key.
  static Parts DecipherEventKey(std::string_view key);

 private:
  static std::optional<Parts> Read(std::string_view key);
};

}  // namespace ladle::world::inline systems
