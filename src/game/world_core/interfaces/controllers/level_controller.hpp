#pragma once
#include <string>

namespace ladle::world::inline controllers {

/// Raises the restaurant's level when there is enough experience. It never falls.
class ILevelController {
 public:
  virtual ~ILevelController() = default;
  virtual void RecalculateLevel() = 0;
  virtual int CalculateTargetLevel(int experienceAmount) const = 0;
  virtual const std::string& GetIdentifierForLevelCurrency() const = 0;
};

/// The same for stars.
class IStarController {
 public:
  virtual ~IStarController() = default;
  virtual void RecalculateLevel() = 0;
  virtual int CalculateTargetStarLevel(int experienceAmount) const = 0;
  virtual const std::string& GetIdentifierForStarLevelCurrency() const = 0;
};

}  // namespace ladle::world::inline controllers
