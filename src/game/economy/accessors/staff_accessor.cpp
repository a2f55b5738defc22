#include "game/economy/accessors/staff_accessor.hpp"

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

static const CurrencyValue& nextPrice(const std::vector<CurrencyValue>& prices, int owned, int maximum) {
  return prices.at(std::size_t(owned == maximum ? 0 : owned));
}

WorkersContextAccessor::WorkersContextAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                               const IVisualAccessor& visuals, const LevelAccessor& level,
                                               IPurchaseController& purchases, SignalBus& signals)
    : economicData_(economicData), state_(state), visuals_(visuals), level_(level), purchases_(purchases) {
  listening_ += signals.on<CookUnlockedEvent>([this] { dataChanged_(); });
  listening_ += signals.on<WaiterUnlockedEvent>([this] { dataChanged_(); });
}

// Cooks

const CooksEconomicData& WorkersContextAccessor::CooksData() const {
  return economicData_.cooks;
}
const PersistentCooksData& WorkersContextAccessor::CooksState() const {
  return state_.persistentCooksData;
}
const ladle::CookVisualData& WorkersContextAccessor::CookVisualData() const {
  return visuals_.GetCookVisualData();
}
int WorkersContextAccessor::GetMaximumCookCount() const {
  return CooksData().maximumCookCount;
}
int WorkersContextAccessor::GetOwnedCookCount() const {
  return CooksState().ownedAmount;
}
const std::vector<CurrencyValue>& WorkersContextAccessor::GetCookPurchasePrices() const {
  return CooksData().purchasePrices;
}
const std::vector<int>& WorkersContextAccessor::GetCookUnlockLevels() const {
  return CooksData().unlockLevels;
}
float WorkersContextAccessor::GetCookWalkSpeed() const {
  return CooksData().walkSpeed;
}
const CurrencyValue& WorkersContextAccessor::GetCurrentCookPurchasePrice() const {
  return nextPrice(GetCookPurchasePrices(), GetOwnedCookCount(), GetMaximumCookCount());
}
bool WorkersContextAccessor::CanCookBePurchased(int id) const {
  return purchases_.CanCookBePurchased() && IsWorldLevelEnoughForCook(id);
}
bool WorkersContextAccessor::IsWorldLevelEnoughForCook(int id) const {
  return level_.Level() >= GetCookUnlockLevels().at(std::size_t(id));
}
void WorkersContextAccessor::AttemptCookPurchase(int screenSequenceID) {
  purchases_.PurchaseCook(screenSequenceID);
}
void WorkersContextAccessor::AttemptCookPurchaseWithHC(int screenSequenceID, const CurrencyValue& softCurrency,
                                                       const CurrencyValue& hardCurrency) {
  purchases_.PurchaseCookWithHC(screenSequenceID, softCurrency, hardCurrency);
}

// Waiters

const WaitersEconomicData& WorkersContextAccessor::WaitersData() const {
  return economicData_.waiters;
}
const PersistentWaitersData& WorkersContextAccessor::WaitersState() const {
  return state_.persistentWaitersData;
}
const ladle::WaiterVisualData& WorkersContextAccessor::WaiterVisualData() const {
  return visuals_.GetWaiterVisualData();
}
int WorkersContextAccessor::GetMaximumWaiterCount() const {
  return WaitersData().maximumWaiterCount;
}
int WorkersContextAccessor::GetOwnedWaiterCount() const {
  return WaitersState().ownedAmount;
}
const std::vector<CurrencyValue>& WorkersContextAccessor::GetWaiterPurchasePrices() const {
  return WaitersData().purchasePrices;
}
const std::vector<int>& WorkersContextAccessor::GetWaiterUnlockLevels() const {
  return WaitersData().unlockLevels;
}
float WorkersContextAccessor::GetWaiterWalkSpeed() const {
  return WaitersData().walkspeed;
}
float WorkersContextAccessor::GetWaiterTakeOrderTime() const {
  return WaitersData().takeOrderTime;
}
const CurrencyValue& WorkersContextAccessor::GetCurrentWaiterPurchasePrice() const {
  return nextPrice(GetWaiterPurchasePrices(), GetOwnedWaiterCount(), GetMaximumWaiterCount());
}
bool WorkersContextAccessor::CanWaiterBePurchased(int id) const {
  return purchases_.CanWaiterBePurchased() && IsWorldLevelEnoughForWaiter(id);
}
bool WorkersContextAccessor::IsWorldLevelEnoughForWaiter(int id) const {
  return level_.Level() >= GetWaiterUnlockLevels().at(std::size_t(id));
}
void WorkersContextAccessor::AttemptWaiterPurchase(int screenSequenceID) {
  purchases_.PurchaseWaiter(screenSequenceID);
}
void WorkersContextAccessor::AttemptWaiterPurchaseWithHC(int screenSequenceID, const CurrencyValue& softCurrency,
                                                         const CurrencyValue& hardCurrency) {
  purchases_.PurchaseWaiterWithHC(screenSequenceID, softCurrency, hardCurrency);
}

// Cutters and the manager

const ladle::CutterVisualData& WorkersContextAccessor::CutterVisualData() const {
  return visuals_.GetCutterVisualData();
}
float WorkersContextAccessor::GetCutterWalkingSpeed() const {
  return economicData_.cutters.walkSpeed;
}
const std::string& SupervisorAccessor::SupervisorManagerPrefabAddress() const {
  return visuals_.GetManagerVisualData().address;
}

}  // namespace ladle::world
