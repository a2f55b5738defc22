#include "game/economy/unlocks/unlock_timer_systems.hpp"

#include "foundation/logging/logger.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/world_core/event_timer_key.hpp"
#include "game/world_core/interfaces/controllers/unlock_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_ready_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_timer_controller.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

UnlockSaverSystem::UnlockSaverSystem(IUnlockTimerController& controller, const UnlockTimerAccessor& accessor,
                                     IDataSaveSystem& dataSaveSystem)
    : controller_(controller), accessor_(accessor), dataSaveSystem_(dataSaveSystem) {}

void UnlockSaverSystem::AddToPersistentData(const EventInfo& info) {
  controller_.AddUnlockTimer(info.Identifier, info.RequestTime, info.InvocationTime, info.ProgressionID, info.EventName,
                             info.IsUniversal);
  dataSaveSystem_.ForceSaveData(false, false).forget();
}
void UnlockSaverSystem::RemoveFromPersistentData(const std::string& identifier, bool isUniversal) {
  controller_.RemoveUnlockTimer(identifier, isUniversal);
}
std::vector<EventInfo> UnlockSaverSystem::GetSavedTimers() const {
  return accessor_.GetSavedTimers();
}
void UnlockSaverSystem::ReduceEventTime(const std::string& identifier, Utc::duration amount) {
  controller_.ReduceUnlockTimerInvocationTime(identifier, amount);
}
void UnlockSaverSystem::IncreaseEventTime(const std::string& identifier, Utc::duration amount) {
  controller_.IncreaseUnlockTimerInvocationTime(identifier, amount);
}
void UnlockSaverSystem::PostponeEvent(const std::string& identifier, Utc::duration amount) {
  controller_.PostponeUnlockTimer(identifier, amount);
}

UnlockRealizerSystem::UnlockRealizerSystem(const UnlockAccessor& unlocked, IUnlockController& unlocks,
                                           IUnlockReadyController& ready)
    : unlocked_(unlocked), unlocks_(unlocks), ready_(ready) {}

bool UnlockRealizerSystem::RealizeEvent(const EventInfo& info) {
  std::string id;
  switch (UnlockableEventKeyGenerator::DecipherEventKey(info.Identifier, id)) {
    case UnlockType::ProductLine:
      return !unlocked_.IsProductLineUnlocked(id) && ready_.AddProductlineToReadyToUnlocks(id);
    case UnlockType::Product:
      if (unlocked_.IsProductUnlocked(id)) return false;
      unlocks_.UnlockProduct(id);
      return unlocked_.IsProductUnlocked(id);  // it may have been refused
    case UnlockType::Recipe:
      if (unlocked_.IsRecipeUnlocked(id)) return false;
      unlocks_.UnlockRecipe(id);
      return true;
    case UnlockType::Table: {
      auto table = fromText<int>(id);
      return table && !unlocked_.IsTableUnlocked(*table) && ready_.AddTableToReadyToUnlocks(id);
    }
    case UnlockType::Waiter:
      return ready_.AddWaiterToReadyToUnlocks();
    case UnlockType::Chef:
      return ready_.AddCookToReadyToUnlocks();
    case UnlockType::VIPTable:
      return !unlocked_.IsVIPBoostUnlocked() && ready_.AddVIPTableToReadyToUnlocks();
  }
  return false;
}

PersistentTimelineEventRealizerSystem::PersistentTimelineEventRealizerSystem(
    IPersistentTimelineRealizationRegistry& registry, UnlockRealizerSystem& unlocks,
    const universe::IWorldManager& world, zeph::IZephLogger& logger)
    : registry_(registry), unlocks_(unlocks), world_(world), logger_(logger) {}

bool PersistentTimelineEventRealizerSystem::RealizeEvent(const EventInfo& info) {
  const std::string& key = info.Identifier;
  if (info.EventName == "OfflineManager") return key.starts_with(world_.WorldIdentifier() + "_");
  if (containsAny(key, {"Manager"}) || EventTimerKeyGenerator::IsValidEventTimerKey(key)) return true;
  if (UnlockableEventKeyGenerator::IsValidUnlockableEventKey(key)) return unlocks_.RealizeEvent(info);
  auto parts = split(key, '@');
  bool isShopOffer = parts.size() == 3 && parts[0] == "SHOP_OFFER" && fromText<int>(parts[1]);
  if (!isShopOffer) logger_.I("Timer event realized but no realizer registered.");
  return true;
}

}  // namespace ladle::world
