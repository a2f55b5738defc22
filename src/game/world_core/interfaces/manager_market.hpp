#pragma once

namespace ladle::world {

/// Where managers come from. Nobody binds it in a world without a shop.
class IManagerMarket {
 public:
  virtual ~IManagerMarket() = default;
  /// For this restaurant, at one time or another.
  virtual bool SellsManagers() const = 0;
};

}  // namespace ladle::world
