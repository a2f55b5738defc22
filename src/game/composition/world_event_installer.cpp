/*
 * Declares on the container's SignalBus the types of events that travel within a world. It
 * attaches no handlers and fires nothing; the senders and listeners do that elsewhere, and the
 * event's type is what they have in common. Each declaration either passes Audience::Optional or
 * leaves the audience to the default of declare, and related events may differ in this. The part
 * above the blank line mixes both forms, the part below it is Optional throughout.
 */
#include "game/composition/world_installers.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

// No fields are listed, so the installer has no settings and declares the same signals wherever it
// is used.
FIELDS(WorldEventInstaller)

void WorldEventInstaller::Install(Container& container) {
  // The bus belongs to the container being filled, so the declarations hold for that one.
  SignalBus& bus = container.signals();
  // Stands alone with its argument: the lines after it, down to CookUnlockedEvent, leave the
  // audience to the default.
  bus.declare<ProductlineUIOpenedEvent>(Audience::Optional);
  bus.declare<UnlockPopupOpenedEvent>();
  bus.declare<UnlockPopupClosedEvent>();
  bus.declare<NoInternetPromptRequiredEvent>();
  bus.declare<HapticPrefEvent>();
  bus.declare<RecipeToDeckRequested>();
  // Analytics events are types of their own beside the game's events.
  // UnlockHappenedAnalyticsEvent, for one, does not replace RecipeUnlockedEvent; both have a line.
  bus.declare<UpgradeHappenedAnalyticsEvent>();
  bus.declare<UnlockHappenedAnalyticsEvent>();
  bus.declare<BoostStateChangeAnalyticsEvent>();
  bus.declare<TimerIncreasedAnalyticsEvent>();
  bus.declare<UnlockRealizeAnalyticEvent>();
  bus.declare<DeckInteractionAnalyticEvent>();
  bus.declare<OfflineEarningInfoAnalyticsEvent>();
  bus.declare<MissionInfoAnalyticsEvent>();
  bus.declare<UIOpenAnalyticsEvent>();
  bus.declare<ManagerActivatedEvent>();
  bus.declare<UICloseAnalyticsEvent>();
  bus.declare<UIClickAnalyticsEvent>();
  bus.declare<DecorationUsageEvent>();
  // A different type from ShopPurchaseEvent near the end of the list, and the two differ in
  // audience: this one has the default, that one is Optional.
  bus.declare<ShopPurchaseHappenedEvent>();
  bus.declare<LevelRewardCollected>();
  bus.declare<DailyLoginEvent>();
  bus.declare<LiveOpsAnalyticsEvent>();
  bus.declare<LiveOpsRewardAnalyticsEvent>();
  bus.declare<ShopFreeItemClaimedAnalyticsEvent>();
  bus.declare<UserDataDeleteAnalyticsEvent>();
  bus.declare<ShopOfferProgressionEvent>();
  bus.declare<RatCatchEvent>();
  bus.declare<RestaurantInspectorAnalyticsEvent>();
  bus.declare<SocialMediaFollowAnalyticEvent>();
  // Seven kinds of things have an unlock signal here, and the same seven have a purchase signal
  // right below, in the same order. A kind added to one group needs its partner in the other if
  // they are to stay matched.
  bus.declare<ProductLineUnlockedEvent>();
  bus.declare<ProductUnlockedEvent>();
  bus.declare<RecipeUnlockedEvent>();
  bus.declare<TableUnlockedEvent>();
  bus.declare<VIPBoostUnlockedEvent>();
  bus.declare<WaiterUnlockedEvent>();
  bus.declare<CookUnlockedEvent>();
  // Unlike the unlock signals above, the seven purchase signals are Optional: RecipeUnlockedEvent
  // has the default audience, RecipePurchasedEvent has not.
  bus.declare<ProductLinePurchasedEvent>(Audience::Optional);
  bus.declare<ProductPurchasedEvent>(Audience::Optional);
  bus.declare<RecipePurchasedEvent>(Audience::Optional);
  bus.declare<TablePurchasedEvent>(Audience::Optional);
  bus.declare<VIPBoostPurchasedEvent>(Audience::Optional);
  bus.declare<WaiterPurchasedEvent>(Audience::Optional);
  bus.declare<CookPurchasedEvent>(Audience::Optional);
  // Of the seven kinds above, only products and recipes have an upgrade signal of their own in
  // this list.
  bus.declare<ProductUpgradeEvent>();
  bus.declare<RecipeUpgradeEvent>();
  bus.declare<RecipeThresholdRewardEarnedEvent>();
  bus.declare<ReadyToUnlockChangedEvent>(Audience::Optional);
  bus.declare<InspectorDecorationUnlock>(Audience::Optional);
  bus.declare<WorldUnlockedEvent>();
  bus.declare<MenuDeckChangedEvent>();
  // From here the audience changes every few lines, so a line that is moved or copied must take
  // its argument along: this one is Optional, CurrencyChangedEvent after it is not.
  bus.declare<BoostGenerationEnabledEvent>(Audience::Optional);
  bus.declare<CurrencyChangedEvent>();
  bus.declare<AccumulatedTruckIncomeChangedEvent>();
  bus.declare<StockChangedEvent>();
  bus.declare<BoostedStockChangedEvent>();
  bus.declare<LevelUpEvent>();
  bus.declare<LevelUpClaimEvent>();
  bus.declare<StarLevelUpEvent>();
  bus.declare<RevenueBoostDurationIncreasedEvent>();
  bus.declare<RewardedAdWatchedEvent>(Audience::Optional);
  bus.declare<CustomerSpawnRequestEvent>();
  bus.declare<CustomerSpawnerInitializedEvent>();
  bus.declare<RecipeCookedEvent>(Audience::Optional);
  bus.declare<DeliveryFoodServedEvent>();
  bus.declare<CustomerServedEvent>();
  bus.declare<TableServedEvent>(Audience::Optional);
  // The signal is the type nested in ScoreEvents, not ScoreEvents itself, hence the qualified
  // name.
  bus.declare<ScoreEvents::ScoreDataChangeSignal>(Audience::Optional);
  bus.declare<CutterLeaveEvent>(Audience::Optional);
  bus.declare<CutterReturnEvent>(Audience::Optional);
  // The offer is Optional while its acceptance on the next line is not. The other gourmet signals
  // stand further down and are Optional as well.
  bus.declare<GourmetOfferedEvent>(Audience::Optional);
  bus.declare<GourmetOfferAcceptedEvent>();
  bus.declare<TutorialAboutToStartEvent>();
  bus.declare<TutorialCompleteEvent>();
  // Enabling the inspector is Optional, but the start, time update and end of an inspection, which
  // follow, have the default audience.
  bus.declare<EnableInspectorEvent>(Audience::Optional);
  bus.declare<InspectionStartedEvent>();
  bus.declare<InspectionTimeUpdateEvent>();
  bus.declare<InspectionEndedEvent>();
  bus.declare<EnableMouseEvent>(Audience::Optional);
  bus.declare<MissionSystemEnabled>(Audience::Optional);
  bus.declare<EventPassPurchasedEvent>();
  bus.declare<EventPassThresholdSurpassedEvent>();
  bus.declare<EventPassRewardClaimedEvent>();
  bus.declare<EventWorldStateChangedEvent>();
  // The last two before the blank line are Optional, in contrast to EventWorldStateChangedEvent
  // just above.
  bus.declare<EventWorldEventOverEvent>(Audience::Optional);
  bus.declare<TriggerEventWorldDueToAppUpdateEvent>(Audience::Optional);

  // From here to the end each line passes Audience::Optional. One added without the argument would
  // get the default and be the exception in this block.
  bus.declare<OnUIScreenOpened>(Audience::Optional);
  bus.declare<OnUIScreenClosed>(Audience::Optional);
  bus.declare<DTAreaCalled>(Audience::Optional);
  bus.declare<FocusForceClose>(Audience::Optional);
  bus.declare<SuccessfulProductUnlockClosed>(Audience::Optional);
  bus.declare<ShopUIOpenedEvent>(Audience::Optional);
  bus.declare<ShopUIClosedEvent>(Audience::Optional);
  bus.declare<ShopPurchasedItemsUIClosedEvent>(Audience::Optional);
  bus.declare<RevenueBoostRemainingTimeChangedEvent>(Audience::Optional);
  bus.declare<CustomerOnTableEvent>(Audience::Optional);
  bus.declare<CustomerReactionEvent>(Audience::Optional);
  bus.declare<TableEmptiedEvent>(Audience::Optional);
  bus.declare<OrderUpdateEvent>(Audience::Optional);
  bus.declare<ProductUsedEvent>(Audience::Optional);
  bus.declare<NotEnoughIngredientEvent>(Audience::Optional);
  bus.declare<ProductCutSignal>(Audience::Optional);
  bus.declare<GourmetIsComingEvent>(Audience::Optional);
  bus.declare<GourmetUnsuccessfulEvent>(Audience::Optional);
  bus.declare<GourmetUIOpennedEvent>(Audience::Optional);
  // Missions, mission groups and mission skeletons each have their own set of signals.
  // MissionCompleted, MissionGroupCompleted and MissionSkeletonCompleted are three types, so a
  // listener has to choose the level it cares about.
  bus.declare<NewMissionAdded>(Audience::Optional);
  bus.declare<MissionRegistered>(Audience::Optional);
  bus.declare<MissionGoalReached>(Audience::Optional);
  bus.declare<MissionCompleted>(Audience::Optional);
  bus.declare<MissionRemoved>(Audience::Optional);
  bus.declare<MissionProgressChanged>(Audience::Optional);
  bus.declare<MissionGroupCreated>(Audience::Optional);
  bus.declare<MissionGroupRemoved>(Audience::Optional);
  bus.declare<MissionGroupCompleted>(Audience::Optional);
  bus.declare<MissionGroupRewardStateChanged>(Audience::Optional);
  bus.declare<ActiveMissionGroupChanged>(Audience::Optional);
  bus.declare<MissionSkeletonCreated>(Audience::Optional);
  bus.declare<MissionSkeletonLinked>(Audience::Optional);
  bus.declare<MissionSkeletonUnlinked>(Audience::Optional);
  bus.declare<MissionSkeletonCompleted>(Audience::Optional);
  bus.declare<MissionSkeletonRemoved>(Audience::Optional);
  bus.declare<MissionAddressChanged>(Audience::Optional);
  // The outcome of a regeneration is told by the type: one signal for success and another for
  // failure. A completion without regeneration has its own type too, apart from MissionCompleted.
  bus.declare<MissionRegenerated>(Audience::Optional);
  bus.declare<MissionFailedToRegenerate>(Audience::Optional);
  bus.declare<MissionGeneratedAndAppended>(Audience::Optional);
  bus.declare<MissionCompletedWithoutRegeneration>(Audience::Optional);
  bus.declare<LastMissionComplete>(Audience::Optional);
  bus.declare<WorldCompleteRewardClaimed>(Audience::Optional);
  bus.declare<WorldUnlockMissionCompleted>(Audience::Optional);
  bus.declare<SagaMapOpeningAnimationCompletedEvent>(Audience::Optional);
  // Three types for a click on a world: the plain one, one for a finished world and one for a
  // locked world. The case lies in the type, so a listener to one of them need not sort out the
  // others.
  bus.declare<SagaMapWorldClickedEvent>(Audience::Optional);
  bus.declare<SagaMapFinishedWorldClickedEvent>(Audience::Optional);
  bus.declare<SagaMapLockedWorldClickedEvent>(Audience::Optional);
  bus.declare<SagaMapCloseClickedEvent>(Audience::Optional);
  bus.declare<SagaMapWorldUnlockAnimationCompletedEvent>(Audience::Optional);
  bus.declare<SagaMapWorldFinishAnimationCompletedEvent>(Audience::Optional);
  bus.declare<DecorationSwitching>(Audience::Optional);
  bus.declare<DecorationStatusEvent>(Audience::Optional);
  bus.declare<ShopOfferStateChangedEvent>(Audience::Optional);
  bus.declare<ShopPurchaseEvent>(Audience::Optional);
  bus.declare<ShopOfferRealizedEvent>(Audience::Optional);
}

}  // namespace ladle::world
