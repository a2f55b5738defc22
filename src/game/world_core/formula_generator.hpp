#pragma once
#include "foundation/numbers/big_num.hpp"
#include "game/data/forward.hpp"

namespace ladle::world::inline utility {

/// The curves of prices and revenues.
namespace FormulaGenerator {

/// What the step from this level costs. The power has the precision of a float, and prices rely on it.
zeph::BigNum CalculateGenericUpdateCost(const ExponentialFunction& function, float level);

}  // namespace FormulaGenerator

}  // namespace ladle::world::inline utility
