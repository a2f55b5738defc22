#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "kernel/describe.hpp"
#include "kernel/signals.hpp"
#include "kernel/value.hpp"

namespace ladle::zeph::inline event_trigger {

/// How a field must stand to its target.
enum class Comparison { GreaterThan, GreaterThanOrEqualTo, EqualTo, LessThanOrEqualTo, LessThan };
ENUM(Comparison, GreaterThan, GreaterThanOrEqualTo, EqualTo, LessThanOrEqualTo, LessThan)

/// One field of a signal, and what it must be. Numbers and amounts are ordered against the target; all else must equal
/// it, or as a text may be searched with it. A target that makes no sense for the field is logged, and compared with
/// the field's text.
class EventProperty {
 public:
  std::string propertyName;
  bool checkProperty = false;  // else it is only handed on to what the trigger starts
  Comparison comparison = Comparison::EqualTo;
  bool useRegex = false;
  std::string targetValue;

  /// A field without a value never passes.
  bool Passes(const Value& field) const;

 private:
  DESCRIBED(EventProperty);
  struct Target;
  const Target& TargetFor(const Description& type) const;

  std::string targetPropertyType_;                // data may note it; the signal's own field decides
  mutable std::shared_ptr<const Target> target_;  // targetValue, as it was last read
};

/// A condition on a signal, as data writes it. Triggers of graphs, tutorials and offers derive from it.
///
///   {"eventType": "LevelUpEvent", "properties": [
///     {"propertyName": "CurrentLevel", "checkProperty": true, "comparison": "GreaterThan", "targetValue": "2"}]}
struct EventTrigger {
  std::string eventType;  // the signal's full name, or its simple one
  std::vector<EventProperty> properties;

  /// Whether the signal is of this very type, and all checked fields pass.
  bool Compare(const AnySignal& signal) const;
  /// Calls back with each such signal, for as long as the subscription is held. Throws std::logic_error when the bus
  /// has no signal of this type.
  Subscription Follow(SignalBus& bus, std::function<void(const AnySignal&)> onMatch) const;

  /// The full name, however eventType has it.
  std::string SignalName() const;
  /// Checked or not.
  std::vector<std::string> PropertyNames() const;
  /// The record's fields of these names, in their order. Those that it lacks are left out.
  static std::vector<std::pair<std::string, Value>> GetEventParams(const Value& record,
                                                                   const std::vector<std::string>& names);

  DESCRIBED(EventTrigger);
};

}  // namespace ladle::zeph::inline event_trigger
