/*
 * Lists an ingredient's fields for its description and writes it as amount and product.
 */
#include "game/data/values/ingredient.hpp"

#include "kernel/text.hpp"

namespace ladle::inline data {

FIELDS(Ingredient, productIdentifier, amount)

std::string Ingredient::ToString() const {
  return toText(amount) + " " + productIdentifier;
}

}  // namespace ladle::inline data
