#pragma once
#include "foundation/numbers/big_num.hpp"
#include "game/data/mission_data.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// The amount that the world's content gives each kind of mission as the measure of its goals. One that is no number
/// reads as zero.
class MissionGeneratorParametersAccessor final {
 public:
  INJECTED(MissionGeneratorParametersAccessor, (const MissionData& missionData))
      : parameters_(missionData.missionGeneratorParameters) {}

  int ServeTableBaseAmount() const { return parameters_.serveTableBaseAmount; }
  int ServeCustomerBaseAmount() const { return parameters_.serveCustomerBaseAmount; }
  int UseProductBaseAmount() const { return parameters_.useProductBaseAmount; }
  int CookRecipeBaseAmount() const { return parameters_.cookRecipeBaseAmount; }
  int CookCategoryBaseAmount() const { return parameters_.cookCategoryBaseAmount; }

  zeph::BigNum ServeFoodValueBaseAmount() const { return zeph::BigNum(parameters_.serveFoodValueBaseAmount); }
  zeph::BigNum CookRecipeValueBaseAmount() const { return zeph::BigNum(parameters_.cookRecipeValueBaseAmount); }
  zeph::BigNum CookCategoryValueBaseAmount() const { return zeph::BigNum(parameters_.cookCategoryValueBaseAmount); }

 private:
  const MissionGeneratorParameters& parameters_;
};

}  // namespace ladle::world::inline accessors
