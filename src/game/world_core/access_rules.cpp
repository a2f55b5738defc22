/*
 * Answers for the container whether a class may have a binding, by its name, its namespace or what
 * it is derived from. The rules keep no state and mostly look for parts of names, so renaming or
 * moving a class can change what it gets.
 */
#include "game/world_core/access_rules.hpp"

#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

bool EconomicDataLimiter(const Class& asker) {
  return containsAny(asker.name, {"Accessor", "Controller", "Installer", "System"});
}
bool VisualDataLimiter(const Class& asker) {
  return asker.is("IVisualAccessor") || asker.is("IDataGetter");
}
bool ReadWriteStateDataLimiter(const Class& asker) {
  return containsAny(asker.name, {"Controller", "PurchaseUIView"}) || asker.is("IDataGetter");
}
bool ReadOnlyStateDataLimiter(const Class& asker) {
  return containsAny(asker.name, {"Accessor", "Installer", "System", "Controller"});
}

bool FactoryAccessLimiter(const Class& asker) {
  return containsAny(asker.name, {"Accessor"});
}
bool ContextAccessLimiter(const Class& asker) {
  // Name or namespace is enough: a ShopView passes from anywhere, and so does a class of any name
  // in Missions.
  return containsAny(asker.name, {"System", "View", "Accessor", "Node"}) ||
         containsAny(asker.space, {"PlayWorld", "Missions", "UI", "System", "BixWorld"});
}
bool TutorialAccessLimiter(const Class& asker) {
  // Comes before the names, so even a TutorialStarter is refused if it has no namespace.
  if (asker.space.empty()) return false;
  return ContextAccessLimiter(asker) || asker.name == "WrappedTutorialData" || asker.name == "TutorialStarter" ||
         containsAny(asker.space, {"Tutorial"});
}

bool ControllerAccessLimiter(const Class& asker) {
  return containsAny(asker.name, {"Controller", "System", "DataStore", "Accessor"});
}
bool SystemAccessLimiter(const Class& asker) {
  return containsAny(asker.name, {"System", "Console", "DebugUI", "UI"});
}

}  // namespace ladle::world
