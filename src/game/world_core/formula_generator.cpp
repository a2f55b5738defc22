#include "game/world_core/formula_generator.hpp"

#include <cmath>

#include "game/data/economic_data.hpp"

namespace ladle::world::inline utility {

zeph::BigNum FormulaGenerator::CalculateTerm(const PolinomialTerm& term) {
  return term.Coefficient * double(std::pow(term.Variable, term.Exponent));
}

zeph::BigNum FormulaGenerator::CalculatePolinomial(std::span<const PolinomialTerm> terms) {
  zeph::BigNum sum;
  for (auto& term : terms) sum += CalculateTerm(term);
  return sum;
}

zeph::BigNum FormulaGenerator::CalculateGenericUpdateCost(const ExponentialFunction& function, float level) {
  return CalculateTerm({level, zeph::BigNum(function.baseValue), function.exponentialFactor});
}

}  // namespace ladle::world::inline utility
