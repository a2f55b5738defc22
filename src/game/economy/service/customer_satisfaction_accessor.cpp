/*
 * Reads guest satisfaction from two sources: the tuning values come from the economic data, and
 * the current value with its flag from the saved state.
 */
#include "game/economy/service/customer_satisfaction_accessor.hpp"

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"

namespace ladle::world {

// Both sources are kept by reference, so later writes to the state show up in the next read.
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
  // Ask this before Satisfaction(): while it is false, CustomerSatisfactionSystem starts from
  // InitialSatisfaction() instead.
  return state_.persistentCustomerSatisfactionData.initialized;
}
float CustomerSatisfactionAccessor::Satisfaction() const {
  return state_.persistentCustomerSatisfactionData.satisfaction;
}

}  // namespace ladle::world
