#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/data/currency_value.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"

namespace ladle::rehearsal {

/// Plays a world's economy: buys whatever pays for itself first, saving up for it if need be, and writes down when. He
/// opens what waits for his tap, puts the dishes that earn most on the menu, and takes the rewards of new levels. He
/// never spends hard currency.
class ThriftyPlayer {
 public:
  struct Purchase {
    double time = 0;  // seconds since he began
    std::string what;
    CurrencyValue price;
    int level = 0;  // of the restaurant
  };

  /// The world must last longer.
  explicit ThriftyPlayer(Container& world);
  /// Once a second is enough.
  void Look();
  const std::vector<Purchase>& Purchases() const { return purchases_; }

 private:
  /// What a restaurant would earn, as far as one can tell from its size.
  struct Guess;
  /// Something that would bring more money, and the first thing to buy for it.
  struct Wish {
    std::string what;
    CurrencyValue price;
    std::function<void()> buy;
    double cost = 0, income = 0;  // of all that it takes, and what the restaurant would earn a minute then
  };

  /// Whether there was money for it, so that there may be for something else.
  bool BuyTheBest();
  Guess Present();
  std::vector<Wish> Wishes();
  void AddStaffAndTables(std::vector<Wish>& wishes);
  void AddUpgrades(std::vector<Wish>& wishes);
  void AddRecipes(std::vector<Wish>& wishes);
  bool IsOnItsWay(world::UnlockType type, const std::string& identifier) const;
  void OpenWhatIsReady();
  void ChooseMenu();

  Container& world_;
  const Clock& clock_;
  const double begin_;
  std::vector<Purchase> purchases_;
};

}  // namespace ladle::rehearsal
