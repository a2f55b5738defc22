/*
 * Writes guest satisfaction and its flag into the saved state.
 */
#include "game/economy/service/customer_satisfaction_controller.hpp"

#include "game/data/persistent_state_data.hpp"

namespace ladle::world {

CustomerSatisfactionController::CustomerSatisfactionController(PersistentStateData& state) : state_(state) {}

// Stores the value as it comes; CustomerSatisfactionSystem keeps it between 0 and 1 beforehand.
void CustomerSatisfactionController::SetSatisfaction(float satisfaction) {
  state_.persistentCustomerSatisfactionData.satisfaction = satisfaction;
}
void CustomerSatisfactionController::SetInitialized() {
  state_.persistentCustomerSatisfactionData.initialized = true;
}

}  // namespace ladle::world
