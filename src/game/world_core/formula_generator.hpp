#pragma once
#include <span>

#include "foundation/numbers/big_num.hpp"
#include "game/data/forward.hpp"

namespace ladle::world::inline utility {

/// coefficient * variable^exponent; the power has the precision of a float, and prices rely on it.
struct PolinomialTerm {
  float Exponent;
  zeph::BigNum Coefficient;
  float Variable;
};

/// The curves of prices and revenues.
namespace FormulaGenerator {

zeph::BigNum CalculateTerm(const PolinomialTerm& term);
zeph::BigNum CalculatePolinomial(std::span<const PolinomialTerm> terms);
/// What the step from this level costs.
zeph::BigNum CalculateGenericUpdateCost(const ExponentialFunction& function, float level);

}  // namespace FormulaGenerator

}  // namespace ladle::world::inline utility
