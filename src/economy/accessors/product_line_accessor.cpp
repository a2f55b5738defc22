/*
 * Reads a production line from two sources, its products from the content and its unlocking from
 * the save. The context accessor makes such objects on demand and walks through them in the order
 * of the save.
 */
#include "economy/accessors/product_line_accessor.hpp"

#include "data/economic_data.hpp"
#include "data/persistent_state_data.hpp"

namespace ladle::world {

// Both lookups use the same identifier, so a line needs an entry in the content and one in the
// save.
ProductLineAccessor::ProductLineAccessor(std::string identifier, const EconomicData& economicData,
                                         const PersistentStateData& state)
    : data_(Require(economicData.productLines, identifier)),
      record_(state.persistentProductLineData.Require(identifier)) {}

const std::string& ProductLineAccessor::Identifier() const {
  return record_->identifier;
}
bool ProductLineAccessor::IsUnlocked() const {
  return record_->isUnlocked;
}
const std::vector<std::string>& ProductLineAccessor::ProducedProducts() const {
  return data_.producedProducts;
}

ProductLineContextAccessor::ProductLineContextAccessor(const EconomicData& economicData,
                                                       const PersistentStateData& state,
                                                       Factory<ProductLineAccessor, std::string> make)
    : lines_(economicData.productLines, state.persistentProductLineData, make) {}

// A line that was not asked for before is made here, just before the action gets it.
void ProductLineContextAccessor::ForAllProductLineAccessors(const std::function<void(ProductLineAccessor&)>& action) {
  for (auto& identifier : GetAllProductLineIdentifiers()) action(lines_.Get(identifier));
}

}  // namespace ladle::world
