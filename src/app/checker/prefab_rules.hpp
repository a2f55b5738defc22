#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "app/checker/rules.hpp"
#include "engine/forward.hpp"
#include "kernel/forward.hpp"

namespace ladle {

/// A component as one prefab has it, with all that this extends.
struct WrittenComponent {
  const Class& type;
  const JsonNode& fields;
  Object& object;             // made, but never active
  const std::string& prefab;  // the address of the file that is being checked
  bool isInPart;              // the prefab is only extended: its surroundings are not there yet

  /// Visits what is written in its fields of plain text and in lists of such, unless it is empty.
  void eachText(const std::function<void(std::string_view field, const JsonNode& text)>& visit) const;
};

/// A rule for the components of a class and of those derived from it, in every prefab; without a class, for all. Like
/// a Rule it needs only to exist:
///
///   const ComponentRule stoves("Stove", [](Rules& rules, const WrittenComponent& stove) { ... });
class ComponentRule {
 public:
  using Check = void (*)(Rules& rules, const WrittenComponent& component);
  ComponentRule(std::string_view className, Check check);
};

}  // namespace ladle
