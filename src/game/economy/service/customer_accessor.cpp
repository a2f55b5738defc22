/*
 * Answers questions about guests from the economic data, the visual data and the restaurant's
 * level.
 */
#include "game/economy/service/customer_accessor.hpp"

#include <algorithm>

#include "game/data/economic_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "game/world_core/level_accessor.hpp"

namespace ladle::world {

// data_ refers into economicData, which therefore has to outlive this object.
CustomerAccessor::CustomerAccessor(const EconomicData& economicData, const IVisualAccessor& visuals,
                                   const LevelAccessor& level, CustomerController& controller)
    : data_(economicData.customers), visuals_(visuals), level_(level), controller_(controller) {}

const std::string& CustomerAccessor::CustomerAddress() const {
  return visuals_.GetCustomerVisualData().prefabAddress;
}
float CustomerAccessor::MovementSpeed() const {
  return data_.customerMovementSpeed;
}
int CustomerAccessor::CustomerMinimumSpawnPerMin() const {
  return data_.spawnPerMinByLevel.front();
}
int CustomerAccessor::CurrentSpawnPerMin() const {
  auto& byLevel = data_.spawnPerMinByLevel;
  // Level 1 reads entry 0, and levels past the end keep the last pace: with five entries, level 9
  // reads entry 4. The list needs at least one entry.
  return byLevel[std::size_t(std::clamp(level_.Level() - 1, 0, int(byLevel.size()) - 1))];
}

}  // namespace ladle::world
