/*
 * Answers for the single VIP table from the content, the save and the visuals, and guards its
 * purchase. Both ways of buying first rule out a table that is unlocked or already in the
 * timeline, then leave the payment to the purchase controller. VIPBoostUnlockedEvent raises
 * unlocked_, which serves those who registered before the unlock.
 */
#include "game/economy/accessors/vip_boost_accessor.hpp"

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

// Keeps a reference to the vipBoost record inside economicData, which therefore has to outlive
// this object.
VIPBoostAccessor::VIPBoostAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                   const IVisualAccessor& visuals, IPurchaseController& purchases, SignalBus& signals)
    : data_(economicData.vipBoost),
      state_(state),
      visuals_(visuals),
      purchases_(purchases),
      listening_(signals.on<VIPBoostUnlockedEvent>([this] { unlocked_(); })) {}

const std::string& VIPBoostAccessor::CustomerAddress() const {
  return visuals_.GetVIPCustomerVisualData().prefabAddress;
}
const std::string& VIPBoostAccessor::TableAddress() const {
  return visuals_.GetVIPTableVisualData().prefabAddress;
}
const std::string& VIPBoostAccessor::DisabledTableAddress() const {
  return visuals_.GetVIPTableVisualData().disabledPrefabAddress;
}
const std::string& VIPBoostAccessor::PreviewAddress() const {
  return visuals_.GetVIPTableVisualData().previewAddress;
}

bool VIPBoostAccessor::IsUnlocked() const {
  return state_.persistentVIPBoostData.isUnlocked;
}
const CurrencyValue& VIPBoostAccessor::UnlockCost() const {
  return data_.vipBoostUnlockCost;
}
bool VIPBoostAccessor::UnlockCanBeAfforded() const {
  return purchases_.VIPTableUnlockCanBeAfforded();
}

// The timeline test matters because a table in it is not yet unlocked, so IsUnlocked alone would
// let it be bought a second time.
bool VIPBoostAccessor::CanBePurchased() const {
  return UnlockCanBeAfforded() && !IsUnlocked() && !purchases_.VIPTableIsInTimeline();
}

void VIPBoostAccessor::AttemptUnlock(int screenSequenceID) {
  if (CanBePurchased()) purchases_.PurchaseVIPTable(screenSequenceID);
}
// Leaves out UnlockCanBeAfforded, so the request still reaches the controller when the plain
// purchase would be refused for lack of money.
void VIPBoostAccessor::AttemptUnlockWithHC(int screenSequenceID, const CurrencyValue& softCurrency,
                                           const CurrencyValue& hardCurrency) {
  if (!IsUnlocked() && !purchases_.VIPTableIsInTimeline())
    purchases_.PurchaseVIPTableWithHC(screenSequenceID, softCurrency, hardCurrency);
}

// The saved state is read at the moment of registering, so that a caller who comes after the
// unlock is served too.
Subscription VIPBoostAccessor::RegisterToUnlock(std::function<void()> callback) {
  return RegisterOnce(unlocked_, IsUnlocked(), std::move(callback));
}

}  // namespace ladle::world
