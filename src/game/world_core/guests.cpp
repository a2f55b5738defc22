/*
 * Connects the guest-related parts of the economy data, the visuals and the save with the code
 * that uses them. Controllers write into the persistent state, except CustomerController, which
 * only reads its counts and sends them to the user's document. Accessors keep references and read
 * on each call, so a change made through a controller shows at once in an accessor that was given
 * the same state. The referenced data must therefore outlive these objects.
 */
#include "game/world_core/guests.hpp"

#include <algorithm>

#include "foundation/region/region_provider.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "game/world_core/level_accessor.hpp"

namespace ladle::world {

// Changing

CustomerController::CustomerController(const PersistentStateData& state,
                                       const PersistentUniverseStateData& universeState, IUserDataAccess& document,
                                       zeph::ZephRegionProvider* region)
    : state_(state), universeState_(universeState), document_(document), region_(region) {}

// Sends the score first, with a count of 0, so that the document gets it even when there is no
// region provider. The country follows once the provider has found it.
void CustomerController::Initialize() {
  IncreaseServedCustomerCount(0);
  if (!region_) return;
  // The answer may come after this controller is gone, so the callback holds a Ref and checks it
  // before touching document_.
  auto publish = [self = Ref(this)](const std::string& country) {
    if (self) self->document_.UpdateField("Country", country).forget();
  };
  region_->GetAsync(publish).forget();
}

// The count is ignored: the total already in the universe state is sent, so whoever counts guests
// must update that state before calling. Nobody waits for the update to finish.
void CustomerController::IncreaseServedCustomerCount(int) {
  document_.UpdateField("Score", universeState_.totalCustomerServedCount.Amount().ToInt()).forget();
}
std::string CustomerController::GetUniverseTotalServedCustomerCount() const {
  return universeState_.totalCustomerServedCount.Amount().GetReadableName();
}
std::string CustomerController::GetWorldTotalServedCustomerCount() const {
  return state_.customerServedCount.Amount().GetReadableName();
}

CustomerSatisfactionController::CustomerSatisfactionController(PersistentStateData& state) : state_(state) {}

// Stores the value as given, without limiting its range, and leaves the initialized flag alone;
// SetInitialized has to be called separately.
void CustomerSatisfactionController::SetSatisfaction(float satisfaction) {
  state_.persistentCustomerSatisfactionData.satisfaction = satisfaction;
}
void CustomerSatisfactionController::SetInitialized() {
  state_.persistentCustomerSatisfactionData.initialized = true;
}

InspectorController::InspectorController(PersistentStateData& state) : state_(state) {}

void InspectorController::SetFineAmount(const CurrencyValue& amount) {
  state_.persistentInspectorData.fine = amount;
}
void InspectorController::SetInspectingStatus(bool inspecting) {
  state_.persistentInspectorData.inspecting = inspecting;
}
// Only ever sets the flag; nothing in this class clears it again.
void InspectorController::FirstPopupHappened() {
  state_.firstInspectorPopupHappened = true;
}

// Reading

CustomerAccessor::CustomerAccessor(const EconomicData& economicData, const IVisualAccessor& visuals,
                                   const LevelAccessor& level, CustomerController& controller)
    : data_(economicData.customers), visuals_(visuals), level_(level), controller_(controller) {}

const std::string& CustomerAccessor::CustomerAddress() const {
  return visuals_.GetCustomerVisualData().prefabAddress;
}
float CustomerAccessor::MovementSpeed() const {
  return data_.customerMovementSpeed;
}
// Takes the first entry, the one for level 1, which is the minimum only if the list does not fall
// below it later. The list must not be empty.
int CustomerAccessor::CustomerMinimumSpawnPerMin() const {
  return data_.spawnPerMinByLevel.front();
}
// Levels count from 1 and the list from 0, and levels outside the list use its nearest end. With
// five entries, level 3 reads index 2, level 9 reads index 4 and level 0 reads index 0. At least
// one entry is needed, or the clamp has no valid range.
int CustomerAccessor::CurrentSpawnPerMin() const {
  auto& byLevel = data_.spawnPerMinByLevel;
  return byLevel[std::size_t(std::clamp(level_.Level() - 1, 0, int(byLevel.size()) - 1))];
}

CustomerSatisfactionAccessor::CustomerSatisfactionAccessor(const EconomicData& economicData,
                                                           const PersistentStateData& state)
    : data_(economicData.customerSatisfactionData), state_(state) {}

float CustomerSatisfactionAccessor::RateOfChange() const {
  return data_.rateOfChange;
}
float CustomerSatisfactionAccessor::InitialSatisfaction() const {
  return data_.initialSatisfaction;
}
const zeph::SerializableDictionary<float, float>& CustomerSatisfactionAccessor::CustomerSpawnSpeedCoefficients() const {
  return data_.customerSpawnSpeedCoefficients;
}
bool CustomerSatisfactionAccessor::Initialized() const {
  return state_.persistentCustomerSatisfactionData.initialized;
}
float CustomerSatisfactionAccessor::Satisfaction() const {
  return state_.persistentCustomerSatisfactionData.satisfaction;
}

CashierAccessor::CashierAccessor(const EconomicData& economicData) : data_(economicData.tipBoxData) {}

int CashierAccessor::TipPercentage() const {
  return data_.tipPercentage;
}
// The amount means nothing without its currency, which MaxTipIdentifier gives from the same
// maxTip.
zeph::BigNum CashierAccessor::MaxTipAmount() const {
  return data_.maxTip.Amount();
}
const std::string& CashierAccessor::MaxTipIdentifier() const {
  return data_.maxTip.Identifier();
}

// The address is copied once here, whereas CustomerAccessor asks the visuals anew on each call; a
// later change of the car's visual data does not reach this object.
CarAccessor::CarAccessor(const EconomicData& economicData, const IVisualAccessor& visuals)
    : data_(economicData.casualCarData), address_(visuals.GetCasualCarVisualData().prefabAddress) {}

int CarAccessor::CarAmountPerSpawn() const {
  return data_.carAmountEachSpawn;
}
const Vector2& CarAccessor::DelayPerSpawn() const {
  return data_.delayBetweenEachSpawn;
}
const Vector2& CarAccessor::DelayPerCar() const {
  return data_.delayBetweenEachCar;
}

}  // namespace ladle::world
