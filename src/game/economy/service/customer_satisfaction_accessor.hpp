#pragma once

#include "foundation/collections/serializable_dictionary.hpp"
#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

class CustomerSatisfactionAccessor final {
 public:
  INJECTED(CustomerSatisfactionAccessor, (const EconomicData& economicData, const PersistentStateData& state));

  float RateOfChange() const;
  float InitialSatisfaction() const;
  /// How much faster or slower guests come, by the satisfaction up to which it is so.
  const zeph::SerializableDictionary<float, float>& CustomerSpawnSpeedCoefficients() const;
  bool Initialized() const;
  float Satisfaction() const;

 private:
  const CustomerSatisfactionData& data_;
  const PersistentStateData& state_;
};

}  // namespace ladle::world::inline accessors
