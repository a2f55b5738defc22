#pragma once
#include <string>

#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// Cars that only pass by.
class CarAccessor final {
 public:
  INJECTED(CarAccessor, (const EconomicData& economicData, const IVisualAccessor& visuals));
  const std::string& CarPrefabAddress() const { return address_; }
  int CarAmountPerSpawn() const;
  // Between the least and the most seconds
  const Vector2& DelayPerSpawn() const;
  const Vector2& DelayPerCar() const;

 private:
  const CasualCarData& data_;
  std::string address_;
};

}  // namespace ladle::world::inline accessors
