/*
 * Lets the rest of the game ask about products without touching content or save directly.
 * ProductContextAccessor owns one ProductAccessor for each product in use and makes it on first
 * request. Callers take a reference from it, read values, and register to hear when these have
 * changed.
 */
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "economy/accessors/item_accessors.hpp"
#include "kernel/event.hpp"
#include "kernel/injected.hpp"

namespace ladle {
// Names are enough here, since the members hold these types only by reference or shared pointer.
// The headers are needed only where the members are used.
class SignalBus;
namespace zeph::inline logging {
class IZephLogger;
}
inline namespace data {
struct EconomicData;
struct PersistentProductData;
struct PersistentStateData;
struct ProductEconomicData;
}  // namespace data
}  // namespace ladle

namespace ladle::world {

inline namespace controllers {
class IStockController;
}

inline namespace accessors {

/// One product: what lines make and cooks use up.
class ProductAccessor final {
 public:
  using Callback = std::function<void(const std::string& identifier)>;

  INJECTED(ProductAccessor, (std::string identifier, const EconomicData& economicData, const PersistentStateData& state,
                             IStockController& stock, SignalBus& signals, zeph::IZephLogger& logger));

  const std::string& Identifier() const;
  bool IsUnlocked() const;
  int CurrentLevelState() const;
  int OwnedAmount() const;

  // At the present level, and a minute's worth at the next one
  int GetCurrentMaxStock() const;
  float GetCurrentProduction() const;
  float GetNextProduction() const;

  // Both leave the record alone and pass the amount to the stock controller. SpendIngredient first
  // makes sure that there is enough.
  void AddStock(int amount);
  void SpendIngredient(int amount);

  /// Also when an upgrade has made room for more.
  Subscription RegisterToStockChange(Callback callback) { return stockChanged_.add(std::move(callback)); }
  // Called after an unlock, an upgrade or a change of stock, thus more often than the stock
  // callback, which an unlock leaves out.
  Subscription RegisterToDataChange(Callback callback) { return dataChanged_.add(std::move(callback)); }

 private:
  int ActiveThresholdState() const;

  const ProductEconomicData& data_;
  // Shared with the save and const: the accessor sees each change there but cannot make one.
  std::shared_ptr<const PersistentProductData> record_;
  IStockController& stock_;
  zeph::IZephLogger& logger_;
  Event<const std::string&> dataChanged_, stockChanged_;
  // Its handlers capture this and raise the events above. As the last member it is destroyed
  // first, while those events still exist.
  Subscriptions listening_;
};

class ProductContextAccessor final {
 public:
  INJECTED(ProductContextAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                                    Factory<ProductAccessor, std::string> make, zeph::IZephLogger& logger));

  const std::vector<std::string>& GetAllProductIdentifiers() const { return products_.Identifiers(); }
  // Tells whether both content and save knew the product when this object was built. Asking does
  // not make an accessor.
  bool IsProductIdentifierValid(const std::string& identifier) const { return products_.Has(identifier); }
  /// Throws when there is no such product.
  ProductAccessor& Get(const std::string& productIdentifier);
  void ForAllProductAccessors(const std::function<void(ProductAccessor&)>& action);

 private:
  ItemAccessors<ProductAccessor> products_;
  zeph::IZephLogger& logger_;
};

}  // namespace accessors

}  // namespace ladle::world
