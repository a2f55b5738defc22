/*
 * Answers questions about looks straight from the visual data, handing out references into it
 * rather than copies.
 */
#include "world_core/visual_accessor.hpp"

#include "data/records.hpp"
#include "data/visual_data.hpp"
#include "world_core/exceptions.hpp"

namespace ladle::world {

VisualAccessor::VisualAccessor(const VisualData& visualData) : visualData_(visualData) {}

const CurrencyVisualData& VisualAccessor::GetCurrencyVisualData(const std::string& identifier) const {
  // Find gives null for an unknown identifier, which becomes an exception that names the currency,
  // so callers never get a null.
  if (auto* found = Find(visualData_.currencyVisualData, identifier)) return *found;
  throw AccessorException(*this, "The currency \"" + identifier + "\" has no visual data");
}
const CustomerVisualData& VisualAccessor::GetCustomerVisualData() const {
  return visualData_.customerVisualData;
}
const CasualCarVisualData& VisualAccessor::GetCasualCarVisualData() const {
  return visualData_.casualCarVisualData;
}

}  // namespace ladle::world
