/*
 * Lists the fields of the screen, shop, world map and event pass events. HapticPrefEvent is also
 * given a full class name of its own with CLASS_NAME, which must stay as it is wherever that name
 * is used.
 */
#include "game/world_core/events/screen_events.hpp"

#include "kernel/class.hpp"

namespace ladle::world {

// The order follows the header's members, so opening has Identifier first and closing has Type
// first. TriggerEventWorldDueToAppUpdateEvent is DESCRIBED without members, hence its empty list.
FIELDS(OnUIScreenOpened, Identifier, Type)
FIELDS(OnUIScreenClosed, Type, Identifier)
FIELDS(UnlockPopupOpenedEvent, UnlockableType)
FIELDS(UnlockPopupClosedEvent, UnlockableType)
FIELDS(ShopUIOpenedEvent, OpenTrigger)
FIELDS(ShopUIClosedEvent, OpenTrigger)
CLASS_NAME(HapticPrefEvent, "ZephPlugins.ZephInterfaceUtility.Scripts.HapticPrefEvent")
FIELDS(HapticPrefEvent, Enabled)
FIELDS(RecipeToDeckRequested, RecipeIdentifier)
FIELDS(DTAreaCalled, CurrencyValue, RectTransform)
FIELDS(DecorationSwitching, Open)
FIELDS(DecorationStatusEvent, IsOpen)
FIELDS(ShopOfferStateChangedEvent, Identifier, OldState, NewState)
FIELDS(ShopOfferRealizedEvent, Identifier)
FIELDS(ShopPurchaseEvent, Identifier, IsDiscounted, Price, Currency, ShopItemType)
FIELDS(SagaMapWorldClickedEvent, worldIdentifier, WorldInfoUI)
FIELDS(SagaMapFinishedWorldClickedEvent, Position)
FIELDS(SagaMapLockedWorldClickedEvent, Position, worldIdentifier)
FIELDS(EventPassPurchasedEvent, WorldId)
FIELDS(EventPassThresholdSurpassedEvent, WorldId, Idx, Threshold)
FIELDS(EventPassRewardClaimedEvent, WorldId, Idx, Threshold, RewardGroup)
FIELDS(EventWorldStateChangedEvent, WorldId, State, TriggerId)
FIELDS(EventWorldEventOverEvent, WorldId)
FIELDS(TriggerEventWorldDueToAppUpdateEvent)

}  // namespace ladle::world
