/*
 * Computes a price that grows by powers: baseValue 10 and exponentialFactor 2 give 10 * 8 = 80 at
 * level 3.
 */
#include "game/world_core/formula_generator.hpp"

#include <cmath>

#include "game/data/economic_data.hpp"

namespace ladle::world::inline utility {

zeph::BigNum FormulaGenerator::CalculateGenericUpdateCost(const ExponentialFunction& function, float level) {
  return zeph::BigNum(function.baseValue) * double(std::pow(function.exponentialFactor, level));
}

}  // namespace ladle::world::inline utility
