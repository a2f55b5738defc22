/*
 * Writes the player's score and country to the user document and gives the served totals as text.
 * The totals are only read here, from the world's state and the universe's state.
 */
#include "game/economy/service/customer_controller.hpp"

#include "foundation/region/region_provider.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/user_document.hpp"

namespace ladle::world {

CustomerController::CustomerController(const PersistentStateData& state,
                                       const PersistentUniverseStateData& universeState, IUserDataAccess& document,
                                       zeph::ZephRegionProvider* region)
    : state_(state), universeState_(universeState), document_(document), region_(region) {}

void CustomerController::Initialize() {
  // Sends the score once at the start, before any guest is served.
  IncreaseServedCustomerCount(0);
  // The region provider may be null; then the country is not sent.
  if (!region_) return;
  // The answer may come after this controller is gone, so self is tested before the document is
  // touched.
  auto publish = [self = Ref(this)](const std::string& country) {
    if (self) self->document_.UpdateField("Country", country).forget();
  };
  region_->GetAsync(publish).forget();
}

void CustomerController::IncreaseServedCustomerCount(int) {
  // Sends the whole total as it stands now, so the count must be raised before the call.
  document_.UpdateField("Score", universeState_.totalCustomerServedCount.Amount().ToInt()).forget();
}
std::string CustomerController::GetUniverseTotalServedCustomerCount() const {
  return universeState_.totalCustomerServedCount.Amount().GetReadableName();
}
std::string CustomerController::GetWorldTotalServedCustomerCount() const {
  return state_.customerServedCount.Amount().GetReadableName();
}

}  // namespace ladle::world
