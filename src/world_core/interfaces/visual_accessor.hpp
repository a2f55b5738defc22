#pragma once
#include <string>

namespace ladle::inline data {
struct CasualCarVisualData;
struct CurrencyVisualData;
struct CustomerVisualData;
}  // namespace ladle::inline data

namespace ladle::world::inline accessors {

/// Tells what things look like. Who implements this gets the world's visual data.
class IVisualAccessor {
 public:
  virtual ~IVisualAccessor() = default;
  /// Throws AccessorException when there is none of this identifier.
  virtual const CurrencyVisualData& GetCurrencyVisualData(const std::string& identifier) const = 0;
  virtual const CustomerVisualData& GetCustomerVisualData() const = 0;
  virtual const CasualCarVisualData& GetCasualCarVisualData() const = 0;
};

}  // namespace ladle::world::inline accessors
