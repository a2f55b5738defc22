#pragma once
#include <string>

namespace ladle::world {

enum class EventTimerEdge { Start, End };

/// The names of the timers that run to the edges of the calendar's windows: "EVENT_TIMER@CutRush@1".
struct EventTimerKeyGenerator {
  static std::string Generate(std::string_view identifier, EventTimerEdge edge);
  /// Answers its edge. Throws for a key that is not valid.
  static int DecipherEventKey(const std::string& key, std::string& identifier);
  /// Three parts, of which the last is a number. The first may be anything.
  static bool IsValidEventTimerKey(const std::string& key);
};

}  // namespace ladle::world
