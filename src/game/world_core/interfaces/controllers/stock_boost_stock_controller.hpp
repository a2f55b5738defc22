#pragma once
#include <stdexcept>
#include <string>

namespace ladle::world::inline controllers {

struct StockBoostStockExistingProductIdentifierException : std::invalid_argument {
  explicit StockBoostStockExistingProductIdentifierException(const std::string& identifier)
      : invalid_argument("Given identifier: " + identifier + " already exists in active boost identifiers.") {}
};
struct StockBoostStockNonExistingProductIdentifierException : std::invalid_argument {
  explicit StockBoostStockNonExistingProductIdentifierException(const std::string& identifier)
      : invalid_argument("Given identifier: " + identifier + " is not in active boosts identifier.") {}
};

/// Keeps the stock that boosts bring, beside the shelves and without a limit. It is there until it has been used up.
class IStockBoostStockController {
 public:
  virtual ~IStockBoostStockController() = default;
  /// Throws when the product still has some.
  virtual void BoostStarted(const std::string& productIdentifier, int amount) = 0;
  // These throw when the product has none.
  virtual bool CanAfford(const std::string& productIdentifier, int amount) const = 0;
  /// Also throws when there is less; nothing changes then.
  virtual void RemoveStock(const std::string& productIdentifier, int amount) = 0;
};

}  // namespace ladle::world::inline controllers
