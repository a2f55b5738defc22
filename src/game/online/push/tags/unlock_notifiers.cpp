/*
 * Writes the tags about idle earnings and the next possible purchase, and clears outdated ones
 * when a world starts. The idle hours are sent on request: QuorPushSystem raises its event, and
 * the listener added in Initialize computes the hours and hands them back. The purchase is looked
 * up afresh at each Dispose.
 */
#include "game/online/push/tags/unlock_notifiers.hpp"

#include <cmath>

#include "foundation/localisation/localization_utils.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/economy/accessors/tables_accessor.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "kernel/clock.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline systems {

PushUnlockableNotifierSystem::PushUnlockableNotifierSystem(QuorPushSystem& push, const zeph::LocalizationUtils& texts,
                                                           const OfflineEarningAccessor& offlineEarning,
                                                           const VIPBoostAccessor& vipTable,
                                                           const WorkersContextAccessor& workers,
                                                           const TablesContextAccessor& tables, const Clock& clock)
    : push_(push),
      texts_(texts),
      offlineEarning_(offlineEarning),
      vipTable_(vipTable),
      workers_(workers),
      tables_(tables),
      clock_(clock) {}

void PushUnlockableNotifierSystem::Initialize() {
  // The player is back, so the hours written when he left no longer hold.
  push_.DeleteTag(QuorPushSystem::IdleKey);
  asked_ = push_.IdleTagSend().add([this] { SetMaxOfflineEarningHour(); });
}

void PushUnlockableNotifierSystem::Dispose() {
  // Without a purchase the old tag must go, or it would go on naming something he has bought or
  // can't afford.
  if (const char* name = NextPurchase())
    push_.SendNotUpgradedNotification(texts_.GetTranslation("Universal Content Table", name));
  else
    push_.DeleteTag(TagOf(NotificationKeys::NotUpgraded));
}

std::string PushUnlockableNotifierSystem::GetMaxOfflineEarningHour() const {
  // Rounded up, so 2.1 hours become "3" and the tag never names an hour at which earning still
  // goes on.
  return toText(int(std::ceil(offlineEarning_.HoursOfEarningFrom(clock_.steadyUtc()))));
}

const char* PushUnlockableNotifierSystem::NextPurchase() const {
  // The first match wins: VIP table, waiter, cook, then table.
  if (vipTable_.CanBePurchased()) return "N_VIPTable";
  const int waiters = workers_.GetOwnedWaiterCount();
  // The number owned also picks the next one: with 2 waiters it asks about 2. The maximum is
  // checked first, so that nothing past the last is asked for.
  if (waiters < workers_.GetMaximumWaiterCount() && workers_.CanWaiterBePurchased(waiters)) return "N_Waiter";
  const int cooks = workers_.GetOwnedCookCount();
  if (cooks < workers_.GetMaximumCookCount() && workers_.CanCookBePurchased(cooks)) return "N_Cook";
  const int table = tables_.GetUnlockedTableCount();
  if (tables_.IsTableIdValid(table) && tables_.CanTableBePurchased(table)) return "N_Table";
  return nullptr;
}

void PushUnlockNotifierSystem::Initialize() {
  for (const char* tag : {"Table", "Waiter", "Chef"}) push_.DeleteTag(tag);
}

}  // namespace ladle::world::inline systems
