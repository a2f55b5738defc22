#pragma once
#include "game/data/values/currency_value.hpp"
#include "game/world_core/events/markers.hpp"
#include "kernel/type_key.hpp"

/// What the player buys, unlocks and upgrades.
namespace ladle::world::inline events {

// Unlocked: it can be used from now on

struct ProductLineUnlockedEvent {
  using Markers = Types<IDataChangeSignal>;
  std::string Identifier;
  DESCRIBED(ProductLineUnlockedEvent);
};
struct ProductUnlockedEvent {
  using Markers = Types<IDataChangeSignal>;
  std::string ProductIdentifier;
  DESCRIBED(ProductUnlockedEvent);
};
struct RecipeUnlockedEvent {
  using Markers = Types<IDataChangeSignal>;
  std::string RecipeIdentifier;
  DESCRIBED(RecipeUnlockedEvent);
};
struct TableUnlockedEvent {
  using Markers = Types<IDataChangeSignal>;
  int TableId = 0;
  DESCRIBED(TableUnlockedEvent);
};
struct VIPBoostUnlockedEvent {
  using Markers = Types<IDataChangeSignal>;
};
struct WaiterUnlockedEvent {
  using Markers = Types<IDataChangeSignal>;
  int PreviousOwnedAmount = 0, CurrentOwnedAmount = 0;
  DESCRIBED(WaiterUnlockedEvent);
};
struct CookUnlockedEvent {
  using Markers = Types<IDataChangeSignal>;
  int PreviousOwnedAmount = 0, CurrentOwnedAmount = 0;
  DESCRIBED(CookUnlockedEvent);
};

// Purchased: a timer runs until then

struct PurchasedEvent : IPurchaseEvent {
  using Markers = Types<IDataChangeSignal, IPurchaseEvent>;
  DESCRIBED(PurchasedEvent);
};
struct ProductLinePurchasedEvent : PurchasedEvent {
  DESCRIBED(ProductLinePurchasedEvent);
};
struct ProductPurchasedEvent : PurchasedEvent {
  DESCRIBED(ProductPurchasedEvent);
};
struct RecipePurchasedEvent : PurchasedEvent {
  DESCRIBED(RecipePurchasedEvent);
};
struct TablePurchasedEvent : PurchasedEvent {
  DESCRIBED(TablePurchasedEvent);
};
struct VIPBoostPurchasedEvent : PurchasedEvent {
  DESCRIBED(VIPBoostPurchasedEvent);
};
struct WaiterPurchasedEvent : PurchasedEvent {
  DESCRIBED(WaiterPurchasedEvent);
};
struct CookPurchasedEvent : PurchasedEvent {
  DESCRIBED(CookPurchasedEvent);
};

// Upgraded

struct ProductUpgradeEvent {
  using Markers = Types<IDataChangeSignal>;
  std::string ProductIdentifier;
  int PreviousUpgradeLevel = 0, NewUpgradeLevel = 0;
  DESCRIBED(ProductUpgradeEvent);
};
struct RecipeUpgradeEvent {
  using Markers = Types<IDataChangeSignal>;
  std::string RecipeIdentifier;
  int PreviousUpgradeLevel = 0, NewUpgradeLevel = 0, UpgradeAmount = 0;  // the last one is how many were bought at once
  DESCRIBED(RecipeUpgradeEvent);
};
/// A recipe has reached a level that pays.
struct RecipeThresholdRewardEarnedEvent {
  std::string RecipeIdentifier;
  CurrencyValue RewardAmount;
  DESCRIBED(RecipeThresholdRewardEarnedEvent);
};

// Other changes of what the player has

/// Something has come to wait for the player's tap, or waits no more.
struct ReadyToUnlockChangedEvent {
  using Markers = Types<IDataChangeSignal>;
  std::string HashedIdentifier;
  DESCRIBED(ReadyToUnlockChangedEvent);
};
struct InspectorDecorationUnlock {
  std::string SkinID;
  DESCRIBED(InspectorDecorationUnlock);
};
struct WorldUnlockedEvent {
  std::string Identifier;
  DESCRIBED(WorldUnlockedEvent);
};
struct MenuDeckChangedEvent {};
struct BoostGenerationEnabledEvent {};

}  // namespace ladle::world::inline events
