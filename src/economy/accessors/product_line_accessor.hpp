/*
 * Offers the production lines for reading only: which there are, which are unlocked and what each
 * makes. Unlike products, they raise no events, so callers have to ask again to notice an unlock.
 */
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "economy/accessors/item_accessors.hpp"
#include "kernel/injected.hpp"

namespace ladle::inline data {
struct EconomicData;
struct PersistentProductLineData;
struct PersistentStateData;
struct ProductLineEconomicData;
}  // namespace ladle::inline data

namespace ladle::world::inline accessors {

/// One line, on which one or more products are made.
class ProductLineAccessor final {
 public:
  INJECTED(ProductLineAccessor,
           (std::string identifier, const EconomicData& economicData, const PersistentStateData& state));

  const std::string& Identifier() const;
  bool IsUnlocked() const;
  // A reference into the content, not a copy, so it is valid as long as the content is.
  const std::vector<std::string>& ProducedProducts() const;

 private:
  const ProductLineEconomicData& data_;
  // Points to the saved record itself, so IsUnlocked follows the save without any refresh.
  std::shared_ptr<const PersistentProductLineData> record_;
};

class ProductLineContextAccessor final {
 public:
  INJECTED(ProductLineContextAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                                        Factory<ProductLineAccessor, std::string> make));

  // Leaves out lines that only the content or only the save knows.
  const std::vector<std::string>& GetAllProductLineIdentifiers() const { return lines_.Identifiers(); }
  void ForAllProductLineAccessors(const std::function<void(ProductLineAccessor&)>& action);

 private:
  ItemAccessors<ProductLineAccessor> lines_;
};

}  // namespace ladle::world::inline accessors
