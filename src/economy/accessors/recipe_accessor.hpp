#pragma once
#include <functional>
#include <memory>
#include <string>

#include "data/currency_value.hpp"
#include "economy/accessors/item_accessors.hpp"
#include "kernel/event.hpp"
#include "kernel/injected.hpp"

namespace ladle {
class SignalBus;
namespace zeph::inline logging {
class IZephLogger;
}
inline namespace data {
struct EconomicData;
struct PersistentRecipeData;
struct PersistentStateData;
struct RecipeEconomicData;
}  // namespace data
}  // namespace ladle

namespace ladle::world::inline accessors {

/// One dish, and what guests pay for it.
class RecipeAccessor final {
 public:
  using Callback = std::function<void(const std::string& identifier)>;

  INJECTED(RecipeAccessor, (std::string identifier, const EconomicData& economicData, const PersistentStateData& state,
                            SignalBus& signals));

  const std::string& Identifier() const;
  bool IsUnlocked() const;
  int CurrentLevelState() const;

  /// The number of the last threshold that the level has reached, or -1. At a threshold the price leaps, and the player
  /// gets a reward.
  int ActiveThresholdState() const;
  const CurrencyValue& GetCurrentThresholdCurrencyReward() const;
  /// Without boosts.
  CurrencyValue GetCurrentFinalOrderPrice() const;

  Subscription RegisterToDataChange(Callback callback) { return dataChanged_.add(std::move(callback)); }
  Subscription RegisterToUnlockHappened(Callback callback) { return unlocked_.add(std::move(callback)); }

 private:
  const RecipeEconomicData& data_;
  const std::string& softCurrency_;
  std::shared_ptr<const PersistentRecipeData> record_;
  Event<const std::string&> dataChanged_, unlocked_;
  Subscriptions listening_;
};

class RecipeContextAccessor final {
 public:
  INJECTED(RecipeContextAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                                   Factory<RecipeAccessor, std::string> make, zeph::IZephLogger& logger));

  const std::vector<std::string>& GetAllRecipeIdentifiers() const { return recipes_.Identifiers(); }
  bool IsRecipeIdentifierValid(const std::string& identifier) const { return recipes_.Has(identifier); }
  /// Throws when there is no such recipe.
  RecipeAccessor& Get(const std::string& recipeIdentifier);

 private:
  ItemAccessors<RecipeAccessor> recipes_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline accessors
