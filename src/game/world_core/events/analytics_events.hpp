/*
 * Plain records that carry to analytics what happened in the game, on its screens and in its shop.
 * All but the shop offer's event are simply filled field by field: numbers left unset are 0 and
 * texts are empty. Costs are texts throughout, so whoever fills them in has to format the amount
 * first.
 */
#pragma once
#include <string>

#include "kernel/describe.hpp"

/// What analytics is told. Each becomes one of its events; texts and amounts are written as they go there.
namespace ladle::world::inline events {

// The game's course

struct UpgradeHappenedAnalyticsEvent {
  std::string EventName, ProgressionID, Cost;
  int UpgradeLevel = 0, ScreenSequenceID = 0;
  DESCRIBED(UpgradeHappenedAnalyticsEvent);
};
struct UnlockHappenedAnalyticsEvent {
  std::string EventName, ProgressionID, Cost;
  int ScreenSequenceID = 0;
  DESCRIBED(UnlockHappenedAnalyticsEvent);
};
struct UnlockRealizeAnalyticEvent {
  // The last name is ProgressionId here but ProgressionID in the two events above. The field lists
  // use the members' names, so a change of spelling has to be made there too.
  std::string EventName, ProgressionId;
  DESCRIBED(UnlockRealizeAnalyticEvent);
};
struct TimerIncreasedAnalyticsEvent {
  std::string ProgressionId, Cost;
  int TotalTime = 0, RemainingTime = 0;
  // The event's name comes last here, not first as in the events above, which matters wherever
  // values are given by position.
  std::string EventName;
  DESCRIBED(TimerIncreasedAnalyticsEvent);
};
struct BoostStateChangeAnalyticsEvent {
  std::string EventName;
  int ID = 0;
  std::string Cost, Content;
  int State = 0, ScreenSequenceID = 0, TotalBoostCount = 0;
  DESCRIBED(BoostStateChangeAnalyticsEvent);
};
struct DeckInteractionAnalyticEvent {
  int State = 0;
  std::string Content;
  int ScreenSequenceID = 0;
  std::string EventName;
  DESCRIBED(DeckInteractionAnalyticEvent);
};
struct OfflineEarningInfoAnalyticsEvent {
  std::string EventName;
  int State = 0;
  std::string Amount;
  int Time = 0;
  DESCRIBED(OfflineEarningInfoAnalyticsEvent);
};
struct ManagerActivatedEvent {
  std::string Content;
  DESCRIBED(ManagerActivatedEvent);
};
struct MissionInfoAnalyticsEvent {
  std::string EventName, ProgressionID;
  int State = 0, GroupId = 0, ScreenSequenceID = 0;
  std::string PrestigePoint;
  DESCRIBED(MissionInfoAnalyticsEvent);
};
struct LevelRewardCollected {
  std::string EventName, Value;
  int Type = 0;
  DESCRIBED(LevelRewardCollected);
};
struct DailyLoginEvent {
  std::string Content;
  DESCRIBED(DailyLoginEvent);
};
struct LiveOpsAnalyticsEvent {
  // State is a text here, while the other events that have a State keep it as an int.
  std::string State, Content;
  DESCRIBED(LiveOpsAnalyticsEvent);
};
struct LiveOpsRewardAnalyticsEvent {
  std::string Threshold, Content;
  DESCRIBED(LiveOpsRewardAnalyticsEvent);
};
struct RatCatchEvent {
  int Multiplier = 0, State = 0;
  std::string RewardAmount;
  DESCRIBED(RatCatchEvent);
};
struct RestaurantInspectorAnalyticsEvent {
  int State = 0;
  std::string Cost;
  DESCRIBED(RestaurantInspectorAnalyticsEvent);
};
struct DecorationUsageEvent {
  int State = 0;
  std::string Content, Cost;
  int ScreenSequenceID = 0;
  DESCRIBED(DecorationUsageEvent);
};

// Screens

struct UIOpenAnalyticsEvent {
  std::string EventName, OpenType, Content;
  int ScreenSequenceID = 0;
  DESCRIBED(UIOpenAnalyticsEvent);
};
struct UICloseAnalyticsEvent {
  std::string EventName, CloseType, Content;
  int ScreenSequenceID = 0, ScreenOpenTimeInterval = 0;
  DESCRIBED(UICloseAnalyticsEvent);
};
struct UIClickAnalyticsEvent {
  std::string EventName, Content;
  int ScreenSequenceID = 0;
  DESCRIBED(UIClickAnalyticsEvent);
};
struct SocialMediaFollowAnalyticEvent {
  std::string Content;
  DESCRIBED(SocialMediaFollowAnalyticEvent);
};
// It tells nothing but that it happened. Without fields it needs no DESCRIBED and no field list.
struct UserDataDeleteAnalyticsEvent {};

// The shop

struct ShopPurchaseHappenedEvent {
  std::string Content, Cost;
  int PurchaseType = 0;
  DESCRIBED(ShopPurchaseHappenedEvent);
};
struct ShopFreeItemClaimedAnalyticsEvent {
  std::string Content;
  int State = 0, Index = 0;
  std::string GetAmount, PaidAmount;
  DESCRIBED(ShopFreeItemClaimedAnalyticsEvent);
};

// The order counts, because State carries these as numbers, from Creation = 0 to PurchaseClicked =
// 4. A value put in between would renumber those after it, so a new one belongs at the end, and in
// the ENUM list below as well.
enum class ShopOfferAnalyticsProgressionState { Creation, Showed, Click, Purchase, PurchaseClicked };
ENUM(ShopOfferAnalyticsProgressionState, Creation, Showed, Click, Purchase, PurchaseClicked)
struct ShopOfferProgressionEvent {
  // Takes the stage once and sets both State and StateEnum from it, so that they agree: Click
  // gives 2 in the one and Click in the other. No field has a default value, which is why all of
  // them are asked for here.
  ShopOfferProgressionEvent(std::string identifier, ShopOfferAnalyticsProgressionState state, int offerType,
                            bool isDiscounted, std::string cost, int purchaseType)
      : Identifier(std::move(identifier)),
        State(int(state)),
        StateEnum(state),
        OfferType(offerType),
        IsDiscounted(isDiscounted),
        Cost(std::move(cost)),
        PurchaseType(purchaseType) {}
  std::string Identifier;
  // Only the constructor matches this with StateEnum. Both can be written freely afterwards, so
  // whoever changes one must change the other.
  int State;  // the same stage as a number
  ShopOfferAnalyticsProgressionState StateEnum;
  int OfferType;
  bool IsDiscounted;
  std::string Cost;
  int PurchaseType;
  DESCRIBED(ShopOfferProgressionEvent);
};

}  // namespace ladle::world::inline events
