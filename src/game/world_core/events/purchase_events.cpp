/*
 * Lists the fields of the events for unlocking, buying and upgrading. PurchasedEvent names the
 * three fields it inherits from IPurchaseEvent, and the seven purchase events derived from it add
 * none of their own, so they refer to its list with FIELDS_OF.
 */
#include "game/world_core/events/purchase_events.hpp"

namespace ladle::world {

// A field added to PurchasedEvent belongs in its one list; a field added to a derived event would
// need a list beyond FIELDS_OF.
FIELDS(ProductLineUnlockedEvent, Identifier)
FIELDS(ProductUnlockedEvent, ProductIdentifier)
FIELDS(RecipeUnlockedEvent, RecipeIdentifier)
FIELDS(TableUnlockedEvent, TableId)
FIELDS(WaiterUnlockedEvent, PreviousOwnedAmount, CurrentOwnedAmount)
FIELDS(CookUnlockedEvent, PreviousOwnedAmount, CurrentOwnedAmount)
FIELDS(PurchasedEvent, TimelineEventIdentifier, Identifier, Type)
FIELDS_OF(ProductLinePurchasedEvent, PurchasedEvent)
FIELDS_OF(ProductPurchasedEvent, PurchasedEvent)
FIELDS_OF(RecipePurchasedEvent, PurchasedEvent)
FIELDS_OF(TablePurchasedEvent, PurchasedEvent)
FIELDS_OF(VIPBoostPurchasedEvent, PurchasedEvent)
FIELDS_OF(WaiterPurchasedEvent, PurchasedEvent)
FIELDS_OF(CookPurchasedEvent, PurchasedEvent)
FIELDS(ProductUpgradeEvent, ProductIdentifier, PreviousUpgradeLevel, NewUpgradeLevel)
FIELDS(RecipeUpgradeEvent, RecipeIdentifier, PreviousUpgradeLevel, NewUpgradeLevel, UpgradeAmount)
FIELDS(RecipeThresholdRewardEarnedEvent, RecipeIdentifier, RewardAmount)
FIELDS(ReadyToUnlockChangedEvent, HashedIdentifier)
FIELDS(InspectorDecorationUnlock, SkinID)
FIELDS(WorldUnlockedEvent, Identifier)

}  // namespace ladle::world
