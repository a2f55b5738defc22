#pragma once
#include <map>
#include <string>

#include "game/data/forward.hpp"
#include "kernel/forward.hpp"

namespace ladle {

class Driver;

/// What the purchase gives of them.
long gemsIn(Container& world, const PersistentPendingPurchaseData& purchase);
/// All that the player has, also in what waits for him to take it.
long gemsIn(Container& world, const PersistentUniverseStateData& state);

/// What a player has, but for what time alone brings him. What he pays and what he gets for it must change together.
struct Belongings {
  std::string player, world;  // whose they are, and in which restaurant he is
  std::string everywhere;     // his gems, and what all worlds share
  std::string here;
  std::map<std::string, std::string> inOthers;  // that are alive: one that is being left may still get something

  bool operator==(const Belongings&) const = default;
};

/// All gems that were ever paid for in the store, and whose they are. It outlives the game, as the store does.
struct Payments {
  struct Payment {
    char player[64] = "";
    long gems = 0;
  };
  static constexpr int room = 4096;

  void note(int receipt, const std::string& player, long gems);
  long gemsOf(const std::string& player) const;

  int count = 0;
  Payment all[room];
};

/// Empty while the player is in no world, or only sees that of the account that he has left. Notes the receipts that
/// are new, those that another account has left undelivered, and what he has brought along from one that he has left
/// for good. Gems that are paid for count from the moment in which the store approves, and are then taken off again: so
/// it does not matter how far they have come.
Belongings belongingsOf(Driver& driver, Payments& payments);

}  // namespace ladle
