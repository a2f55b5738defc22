/*
 * Lists the fields of each described analytics event by name, in the order in which the structs
 * declare them. The structs themselves hold the values, and there is no other logic here.
 * UserDataDeleteAnalyticsEvent has no entry, since it has no fields and is not described.
 */
#include "game/world_core/events/analytics_events.hpp"

namespace ladle::world {

// The names must be spelled exactly like the members, and these differ between events: some have
// ProgressionID, others ProgressionId. When a member is renamed, its entry here has to follow.
FIELDS(UpgradeHappenedAnalyticsEvent, EventName, ProgressionID, Cost, UpgradeLevel, ScreenSequenceID)
FIELDS(UnlockHappenedAnalyticsEvent, EventName, ProgressionID, Cost, ScreenSequenceID)
FIELDS(UnlockRealizeAnalyticEvent, EventName, ProgressionId)
FIELDS(TimerIncreasedAnalyticsEvent, ProgressionId, Cost, TotalTime, RemainingTime, EventName)
FIELDS(BoostStateChangeAnalyticsEvent, EventName, ID, Cost, Content, State, ScreenSequenceID, TotalBoostCount)
FIELDS(DeckInteractionAnalyticEvent, State, Content, ScreenSequenceID, EventName)
FIELDS(OfflineEarningInfoAnalyticsEvent, EventName, State, Amount, Time)
FIELDS(ManagerActivatedEvent, Content)
FIELDS(MissionInfoAnalyticsEvent, EventName, ProgressionID, State, GroupId, ScreenSequenceID, PrestigePoint)
FIELDS(LevelRewardCollected, EventName, Value, Type)
FIELDS(DailyLoginEvent, Content)
FIELDS(LiveOpsAnalyticsEvent, State, Content)
FIELDS(LiveOpsRewardAnalyticsEvent, Threshold, Content)
FIELDS(RatCatchEvent, Multiplier, State, RewardAmount)
FIELDS(RestaurantInspectorAnalyticsEvent, State, Cost)
FIELDS(DecorationUsageEvent, State, Content, Cost, ScreenSequenceID)
FIELDS(UIOpenAnalyticsEvent, EventName, OpenType, Content, ScreenSequenceID)
FIELDS(UICloseAnalyticsEvent, EventName, CloseType, Content, ScreenSequenceID, ScreenOpenTimeInterval)
FIELDS(UIClickAnalyticsEvent, EventName, Content, ScreenSequenceID)
FIELDS(SocialMediaFollowAnalyticEvent, Content)
FIELDS(ShopPurchaseHappenedEvent, Content, Cost, PurchaseType)
FIELDS(ShopFreeItemClaimedAnalyticsEvent, Content, State, Index, GetAmount, PaidAmount)
FIELDS(ShopOfferProgressionEvent, Identifier, State, StateEnum, OfferType, IsDiscounted, Cost, PurchaseType)

}  // namespace ladle::world
