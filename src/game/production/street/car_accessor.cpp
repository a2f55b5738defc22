#include "game/production/street/car_accessor.hpp"

#include "game/data/economic_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"

namespace ladle::world {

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
