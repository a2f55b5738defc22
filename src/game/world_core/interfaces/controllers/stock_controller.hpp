#pragma once
#include <string>

namespace ladle::world::inline controllers {

/// Changes how much of a product is in stock, which is never more than its level allows. Signs of amounts don't count.
class IStockController {
 public:
  virtual ~IStockController() = default;
  virtual void AddStock(const std::string& productIdentifier, int amount) = 0;
  virtual bool CanAffordToLose(const std::string& productIdentifier, int amount) const = 0;
  virtual void RemoveStock(const std::string& productIdentifier, int amount) = 0;
};

}  // namespace ladle::world::inline controllers
