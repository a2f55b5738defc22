/*
 * Tests signals against conditions that are written as data. A trigger matches by the signal's
 * full name and then by its checked properties; when it follows a bus, the bus sees to the name
 * and only the properties are tested. A property converts its target text to the type of the field
 * it meets, or to a pattern, and keeps the result for the next signal.
 */
#include "flow/triggers/event_trigger.hpp"

#include <algorithm>
#include <optional>

#include "flow/patterns/pattern.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"

namespace ladle::zeph::inline event_trigger {

CLASS_SPACE("ZephPlugins.ZephEventTrigger")
FIELDS(EventProperty, targetPropertyType_, propertyName, checkProperty, comparison, useRegex, targetValue)
FIELDS(EventTrigger, eventType, properties)

namespace {

using Kind = Description::Kind;

// Texts, bools and enums count as unordered even if their type has an order. They are tested for
// equality, whatever the comparison says.
bool IsOrdered(const Description& type) {
  if (type.kind == Kind::Integer || type.kind == Kind::Decimal) return true;
  return type.order && type.kind != Kind::Text && type.kind != Kind::Bool && type.kind != Kind::Enum;
}

// An unordered result, as NaN gives, fails all five comparisons.
bool Holds(Comparison comparison, std::partial_ordering order) {
  switch (comparison) {
    case Comparison::GreaterThan:
      return order > 0;
    case Comparison::GreaterThanOrEqualTo:
      return order >= 0;
    case Comparison::EqualTo:
      return order == 0;
    case Comparison::LessThanOrEqualTo:
      return order <= 0;
    case Comparison::LessThan:
      return order < 0;
  }
  // Reached only by a value outside the enum. Passes catches it and falls back to comparing texts.
  throw std::out_of_range("comparison");
}

// Passes when there are no properties or none is checked. A checked field that the signal lacks
// fails.
bool AllPass(const std::vector<EventProperty>& properties, const AnySignal& signal) {
  return std::ranges::all_of(properties, [&](const EventProperty& property) {
    if (!property.checkProperty) return true;
    std::optional<Value> field = signal.field(property.propertyName);
    return field && property.Passes(*field);
  });
}

}  // namespace

// targetValue as read for one type of field. The first three members record what it was made from,
// so that TargetFor can see when it is out of date; then either value or pattern is filled.
struct EventProperty::Target {
  const Description* type;
  std::string text;
  bool isPattern;
  Value value{};
  std::optional<Pattern> pattern{};
};

// The kept target is used again only while type, text and use of a pattern are unchanged, since
// the public members may be altered between tests. useRegex has no effect on fields that are not
// texts. If the conversion throws, target_ stays as it was and the next test tries again.
const EventProperty::Target& EventProperty::TargetFor(const Description& type) const {
  bool isPattern = useRegex && type.kind == Kind::Text;
  if (target_ && target_->type == &type && target_->isPattern == isPattern && target_->text == targetValue)
    return *target_;
  Target target{&type, targetValue, isPattern};
  if (isPattern)
    target.pattern.emplace(targetValue);
  else
    target.value = Value::fromText(type, targetValue);
  // Copies of a property share the target, so it is replaced and never altered in place.
  target_ = std::make_shared<const Target>(std::move(target));
  return *target_;
}

// For a field of 3, GreaterThan and "2", the target becomes the number 2, 3 <=> 2 gives greater,
// and Holds returns true.
bool EventProperty::Passes(const Value& field) const {
  if (!field) return false;
  try {
    const Target& target = TargetFor(*field.type());
    if (target.pattern) return target.pattern->isFoundIn(field.get<std::string>());
    return IsOrdered(*field.type()) ? Holds(comparison, field <=> target.value) : field == target.value;
  } catch (const std::exception& failure) {
    console::error("A trigger cannot test the field " + propertyName + ": " + failure.what());
    // The comparison plays no part here: even with GreaterThan, the field passes only if its text
    // equals targetValue.
    return field.text() == targetValue;
  }
}

// A name that findClass does not know is used as it is written.
std::string EventTrigger::SignalName() const {
  const Class* type = findClass(eventType);
  return type ? type->fullName : eventType;
}

bool EventTrigger::Compare(const AnySignal& signal) const {
  return signal.name() == SignalName() && AllPass(properties, signal);
}

// The callback has its own copy of the properties, so the subscription does not need the trigger
// to live on, and later changes to the trigger do not reach it.
Subscription EventTrigger::Follow(SignalBus& bus, std::function<void(const AnySignal&)> onMatch) const {
  return bus.on(SignalName(), [properties = properties, onMatch = std::move(onMatch)](const AnySignal& signal) {
    if (AllPass(properties, signal)) onMatch(signal);
  });
}

// Two properties on one field, such as a lower and an upper bound, give its name twice.
std::vector<std::string> EventTrigger::PropertyNames() const {
  std::vector<std::string> names;
  for (const EventProperty& property : properties) names.push_back(property.propertyName);
  return names;
}

std::vector<std::pair<std::string, Value>> EventTrigger::GetEventParams(const Value& record,
                                                                        const std::vector<std::string>& names) {
  std::vector<std::pair<std::string, Value>> fields;
  for (const std::string& name : names)
    if (auto value = record.field(name)) fields.emplace_back(name, std::move(*value));
  return fields;
}

}  // namespace ladle::zeph::inline event_trigger
