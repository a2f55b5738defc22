/*
 * Answers what is unlocked and passes unlock requests on to IUnlockController. The queries read
 * the persistent state, apart from the two on decorations, which ask DecorationAccessor.
 * AttemptUnlock turns a key into a type and an identifier and picks the matching method; callers
 * who know the type can call that method themselves. Nothing here changes the state or checks
 * whether an unlock is due, which is left to the controller.
 */
#include "game/economy/unlocks/unlock_accessor.hpp"

#include <stdexcept>

#include "game/data/is_unlocked.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/world_core/interfaces/controllers/unlock_controller.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

UnlockAccessor::UnlockAccessor(const PersistentStateData& state, const DecorationAccessor& decorations,
                               IUnlockController& controller)
    : state_(state), decorations_(decorations), controller_(controller) {}

bool UnlockAccessor::IsProductLineUnlocked(const std::string& identifier) const {
  return IsUnlockedIn(state_.persistentProductLineData, identifier);
}
bool UnlockAccessor::IsProductUnlocked(const std::string& identifier) const {
  return IsUnlockedIn(state_.persistentProductData, identifier);
}
bool UnlockAccessor::IsRecipeUnlocked(const std::string& identifier) const {
  return IsUnlockedIn(state_.persistentRecipeData, identifier);
}
bool UnlockAccessor::IsTableUnlocked(int tableId) const {
  auto& tables = state_.persistentTablesData.isUnlocked;
  // The sign is checked before the conversion to size_t and the size before the indexing, so -1 or
  // a number past the last table gives false.
  return tableId >= 0 && std::size_t(tableId) < tables.size() && tables[std::size_t(tableId)];
}
bool UnlockAccessor::IsVIPBoostUnlocked() const {
  return state_.persistentVIPBoostData.isUnlocked;
}
bool UnlockAccessor::IsDecorationUnlocked(const std::string& skinID) const {
  return decorations_.IsDecorationUnlocked(skinID);
}
bool UnlockAccessor::IsDecorationSpotUnlocked(const std::string& clusterID) const {
  return decorations_.IsDecorationSpotUnlocked(clusterID);
}

void UnlockAccessor::AttemptUnlock(const std::string& hashedIdentifier) {
  std::string identifier;
  // DecipherEventKey fills identifier while it returns the type, so the cases below can read it.
  // Those for Waiter, Chef and VIPTable have no use for it. Decorations have no case here and are
  // unlocked through their own methods.
  switch (UnlockableEventKeyGenerator::DecipherEventKey(hashedIdentifier, identifier)) {
    case UnlockType::ProductLine:
      return AttemptUnlockProductLine(identifier);
    case UnlockType::Product:
      return AttemptUnlockProduct(identifier);
    case UnlockType::Recipe:
      return AttemptUnlockRecipe(identifier);
    case UnlockType::Table:
      return AttemptUnlockTable(identifier);
    case UnlockType::Waiter:
      return AttemptUnlockWaiter();
    case UnlockType::Chef:
      // Cooks go by the type Chef in the keys.
      return AttemptUnlockCook();
    case UnlockType::VIPTable:
      return AttemptUnlockVIPTable();
  }
}
void UnlockAccessor::AttemptUnlockProductLine(const std::string& identifier) {
  controller_.UnlockProductLine(identifier);
}
void UnlockAccessor::AttemptUnlockProduct(const std::string& identifier) {
  controller_.UnlockProduct(identifier);
}
void UnlockAccessor::AttemptUnlockRecipe(const std::string& identifier) {
  controller_.UnlockRecipe(identifier);
}
void UnlockAccessor::AttemptUnlockTable(const std::string& tableId) {
  auto number = fromText<int>(tableId);
  // The identifier in a key is text, so a table's has to be parsed: "3" becomes 3, while "abc"
  // throws before the controller is called.
  if (!number) throw std::invalid_argument("\"" + tableId + "\" is not the number of a table");
  controller_.UnlockTable(*number);
}
void UnlockAccessor::AttemptUnlockVIPTable() {
  controller_.UnlockVIPTable();
}
void UnlockAccessor::AttemptUnlockCook() {
  controller_.UnlockCook();
}
void UnlockAccessor::AttemptUnlockWaiter() {
  controller_.UnlockWaiter();
}
void UnlockAccessor::AttemptUnlockDecoration(const std::string& skinID) {
  controller_.UnlockDecoration(skinID);
}
void UnlockAccessor::AttemptUnlockDecorationSpot(const std::string& clusterID) {
  controller_.UnlockDecorationSpot(clusterID);
}

}  // namespace ladle::world
