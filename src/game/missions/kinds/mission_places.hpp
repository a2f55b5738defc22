#pragma once
#include <string>

/// Where a mission is done. A kind has those of these that say so, and its "Go" leads there.
namespace ladle::world::inline missions {

struct IGoToMission {
  virtual ~IGoToMission() = default;
};

struct IRecipeMission : virtual IGoToMission {
  /// Empty for the menu as a whole.
  virtual std::string RecipeIdentifier() const = 0;
};

struct IProductMission : virtual IGoToMission {
  virtual std::string ProductIdentifier() const = 0;
};

struct IWorldPositionMission : virtual IGoToMission {
  virtual std::string RegistratorKey() const = 0;
};

/// Money is spent in many places, so this has no "Go".
struct ISpendingMission {
  virtual ~ISpendingMission() = default;
  virtual std::string CurrencyIdentifier() const = 0;
};

}  // namespace ladle::world::inline missions
