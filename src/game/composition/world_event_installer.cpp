#include "game/composition/world_installers.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

FIELDS(WorldEventInstaller)

void WorldEventInstaller::Install(Container& container) {
  SignalBus& bus = container.signals();
  bus.declare<
      ProductlineUIOpenedEvent, UnlockPopupOpenedEvent, UnlockPopupClosedEvent, NoInternetPromptRequiredEvent,
      HapticPrefEvent, RecipeToDeckRequested, UpgradeHappenedAnalyticsEvent, UnlockHappenedAnalyticsEvent,
      BoostStateChangeAnalyticsEvent, StaticBoostUsedAnalyticsEvent, TimerIncreasedAnalyticsEvent,
      UnlockRealizeAnalyticEvent, DeckInteractionAnalyticEvent, OfflineEarningInfoAnalyticsEvent,
      MissionInfoAnalyticsEvent, UIOpenAnalyticsEvent, ManagerActivatedEvent, UICloseAnalyticsEvent,
      UIClickAnalyticsEvent, UIScrollAnalyticsEvent, DecorationUsageEvent, ShopPurchaseHappenedEvent,
      LevelRewardCollected, DailyLoginEvent, LiveOpsAnalyticsEvent, LiveOpsRewardAnalyticsEvent,
      ShopFreeItemClaimedAnalyticsEvent, UserDataDeleteAnalyticsEvent, ShopOfferProgressionEvent, RatCatchEvent,
      RestaurantInspectorAnalyticsEvent, SocialMediaFollowAnalyticEvent, ProductLineUnlockedEvent, ProductUnlockedEvent,
      RecipeUnlockedEvent, TableUnlockedEvent, VIPBoostUnlockedEvent, WaiterUnlockedEvent, CookUnlockedEvent,
      ProductLinePurchasedEvent, ProductPurchasedEvent, RecipePurchasedEvent, TablePurchasedEvent,
      VIPBoostPurchasedEvent, WaiterPurchasedEvent, CookPurchasedEvent, ProductUpgradeEvent, RecipeUpgradeEvent,
      TruckUpgradeEvent, RecipeThresholdRewardEarnedEvent, ReadyToUnlockChangedEvent, InspectorDecorationUnlock,
      WorldUnlockedEvent, MenuDeckChangedEvent, BoostGenerationEnabledEvent, CurrencyChangedEvent,
      AccumulatedTruckIncomeChangedEvent, StockChangedEvent, BoostedStockChangedEvent, LevelUpEvent, LevelUpClaimEvent,
      StarLevelUpEvent, RevenueBoostDurationIncreasedEvent, RewardedAdWatchedEvent, CustomerSpawnRequestEvent,
      CustomerSpawnerInitializedEvent, RecipeCookedEvent, DeliveryFoodServedEvent, CustomerServedEvent,
      TableServedEvent, ScoreEvents::ScoreDataChangeSignal, CutterLeaveEvent, CutterReturnEvent, GourmetOfferedEvent,
      GourmetOfferAcceptedEvent, TutorialAboutToStartEvent, TutorialCompleteEvent, EnableInspectorEvent,
      InspectionStartedEvent, InspectionTimeUpdateEvent, InspectionEndedEvent, EnableMouseEvent, MissionSystemEnabled,
      EventPassPurchasedEvent, EventPassThresholdSurpassedEvent, EventPassRewardClaimedEvent,
      EventWorldStateChangedEvent, EventWorldEventOverEvent, TriggerEventWorldDueToAppUpdateEvent>();
  bus.declare<OnUIScreenOpened, OnUIScreenClosed, DTAreaCalled, FocusForceClose, SuccessfulProductUnlockClosed,
              ShopUIOpenedEvent, ShopUIClosedEvent, ShopPurchasedItemsUIClosedEvent,
              RevenueBoostRemainingTimeChangedEvent, CustomerOnTableEvent, CustomerReactionEvent, TableEmptiedEvent,
              OrderUpdateEvent, ProductUsedEvent, NotEnoughIngredientEvent, ProductCutSignal, GourmetIsComingEvent,
              GourmetUnsuccessfulEvent, GourmetUIOpennedEvent, NewMissionAdded, MissionRegistered, MissionGoalReached,
              MissionCompleted, MissionRemoved, MissionProgressChanged, MissionGroupCreated, MissionGroupRemoved,
              MissionGroupCompleted, MissionGroupRewardStateChanged, ActiveMissionGroupChanged, MissionSkeletonCreated,
              MissionSkeletonLinked, MissionSkeletonUnlinked, MissionSkeletonCompleted, MissionSkeletonRemoved,
              MissionAddressChanged, MissionRegenerated, MissionFailedToRegenerate, MissionGeneratedAndAppended,
              MissionCompletedWithoutRegeneration, LastMissionComplete, WorldUnlockMissionCompleted,
              SagaMapOpeningAnimationCompletedEvent, SagaMapWorldClickedEvent, SagaMapFinishedWorldClickedEvent,
              SagaMapLockedWorldClickedEvent, SagaMapCloseClickedEvent, SagaMapWorldUnlockAnimationCompletedEvent,
              SagaMapWorldFinishAnimationCompletedEvent, DecorationSwitching, DecorationStatusEvent,
              ShopOfferStateChangedEvent, ShopPurchaseEvent, ShopOfferRealizedEvent>(Audience::Optional);
}

}  // namespace ladle::world
