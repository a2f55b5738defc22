#pragma once
#include <chrono>

#include "game/world_core/events/markers.hpp"
#include "kernel/describe.hpp"
#include "kernel/type_key.hpp"

/// What the player has: balances, stock, levels and boosts.
namespace ladle::world::inline events {

struct CurrencyChangedEvent {
  using Markers = Types<ISmallerChangeSignal>;
  std::string CurrencyIdentifier;
  zeph::BigNum PreviousAmount, CurrentAmount;
  operator ISmallerChangeSignal() const { return {CurrentAmount - PreviousAmount}; }
  DESCRIBED(CurrencyChangedEvent);
};
struct AccumulatedTruckIncomeChangedEvent {
  using Markers = Types<IDataChangeSignal>;
  zeph::BigNum PreviousAmount, CurrentAmount;
  DESCRIBED(AccumulatedTruckIncomeChangedEvent);
};

struct StockChangedEvent {
  std::string ProductIdentifier;
  int PreviousAmount = 0, CurrentAmount = 0;
  DESCRIBED(StockChangedEvent);
};
/// The same for what a boost holds beyond the shelf.
struct BoostedStockChangedEvent {
  std::string ProductIdentifier;
  int PreviousAmount = 0, CurrentAmount = 0;
  DESCRIBED(BoostedStockChangedEvent);
};

/// Told for each single level.
struct LevelUpEvent {
  using Markers = Types<IDataChangeSignal>;
  int PreviousLevel = 0, CurrentLevel = 0;
  DESCRIBED(LevelUpEvent);
};
/// The player has taken the level's reward.
struct LevelUpClaimEvent {
  using Markers = Types<IDataChangeSignal>;
  int PreviousLevel = 0, CurrentLevel = 0;
  DESCRIBED(LevelUpClaimEvent);
};
struct StarLevelUpEvent {
  using Markers = Types<IDataChangeSignal>;
  int PreviousLevel = 0, CurrentLevel = 0;
  DESCRIBED(StarLevelUpEvent);
};

struct RevenueBoostDurationIncreasedEvent {
  using Markers = Types<IDataChangeSignal>;
};
struct RevenueBoostRemainingTimeChangedEvent {
  explicit RevenueBoostRemainingTimeChangedEvent(std::chrono::seconds remaining)
      : RemainingTime(int(remaining.count() % 60)) {}
  int RemainingTime;  // the seconds beyond whole minutes
  DESCRIBED(RevenueBoostRemainingTimeChangedEvent);
};
struct RewardedAdWatchedEvent {};

}  // namespace ladle::world::inline events
