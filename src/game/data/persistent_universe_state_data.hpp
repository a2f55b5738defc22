#pragma once
#include <stdexcept>

#include "game/data/persistent_data.hpp"
#include "game/data/values/reward.hpp"

namespace ladle::inline data {

struct PersistentAdsData {
  int amount = 0;
  TimeStamp timeStamp;
  DESCRIBED(PersistentAdsData);
};

struct PersistentUserReviewData {
  int promptedCount = 0;
  TimeStamp lastPromptedTime;
  DESCRIBED(PersistentUserReviewData);
};

struct PersistentFreeShopItemsData {
  TimeStamp freeShopItemClaimTime;
  int freeHcActiveIndex = 0, freeDtActiveIndex = 0;
  bool scRewardClaimed = false;
  DESCRIBED(PersistentFreeShopItemsData);
};

/// Something paid for whose contents are still to be handed out.
struct PersistentPendingPurchaseData {
  std::string identifier, lastTransactionID, offerID;
  bool isOffer = false;
  std::string purchaseType;
  // What he has paid for, in case that it is no longer on sale when he claims it; empty in old saves
  std::vector<OfferContentData> contents{};
  float offerActivationDuration = 0;  // hours
  std::string worldIdentifier{};      // gives the contents, if he can go there; empty when any can
  bool wasClaimed = false;            // in part, or in another copy of the save: its money has been told of
  // For those who count that money; empty in old saves
  float paidPrice = 0;
  std::string paidCurrency{};
  bool isDiscounted = false, isFromPopup = false;
  DESCRIBED(PersistentPendingPurchaseData);
};

/// Won, and not paid yet. Its coins belong into the restaurant where they were won.
struct PersistentPendingRewardData : Reward {
  std::string worldIdentifier{};  // empty in old saves
  int level = 0;                  // that he has reached; 0 when it has no popup
  DESCRIBED(PersistentPendingRewardData);
};

struct PersistentLeaderboardData {
  std::string name;
  int score = 0;
  std::vector<int> badges;
  std::string worldId, picture;
  int flag = 0;
  DESCRIBED(PersistentLeaderboardData);
};

struct PersistentDecorationPrefsData {
  std::string clusterID;
  int skinIndex = 0;
  DESCRIBED(PersistentDecorationPrefsData);
};

enum class EventWorldState { Idle = 0, SilentTimer = 10, VisibleTimer = 20, Active = 30, CollectRewards = 40 };
ENUM(EventWorldState, Idle, SilentTimer, VisibleTimer, Active, CollectRewards)

struct PersistentEventWorldPassThresholdData {
  int threshold = 0;
  bool freeRewardIsClaimed = false, passRewardIsClaimed = false, thresholdSurpassed = false;
  DESCRIBED(PersistentEventWorldPassThresholdData);
};

struct PersistentEventWorldData {
  std::string worldIdentifier;
  bool passIsPurchased = false, isEventVisited = false;
  EventWorldState state = EventWorldState::Idle;
  std::string triggerId;
  CommonRecords<PersistentEventWorldPassThresholdData> thresholds;
  // What the world's own save has, for those who are elsewhere when the event ends; old saves don't know
  int missionsReached = 0;                   // also those that he has yet to claim
  std::vector<CurrencyValue> missionPrizes;  // that wait for him there

  const std::string& Identifier() const { return worldIdentifier; }
  DESCRIBED(PersistentEventWorldData);
};

enum class WeeklyEventType { CustomerRush, CutRush, CookRush, WeekendOffer };
ENUM(WeeklyEventType, CustomerRush, CutRush, CookRush, WeekendOffer)
enum class EventGoalType { CustomerServe = 1, ProductCut = 2, RecipeCook = 4 };
ENUM(EventGoalType, CustomerServe, ProductCut, RecipeCook)

struct PersistentWeeklyEventData {
  WeeklyEventType eventId = WeeklyEventType::CustomerRush;
  bool started = false, isAttended = false;
  int score = 0;
  std::vector<int> rewardStates;
  bool shouldClaim = false, eventComplete = false, allRewardsClaimed = false;

  WeeklyEventType Identifier() const { return eventId; }
  DESCRIBED(PersistentWeeklyEventData);
};

/// A step of a weekly event.
struct EventThreshold {
  int goalValue = 0;
  std::vector<CurrencyValue> reward;
  DESCRIBED(EventThreshold);
};

/// For the log: a screen was opened in a state that it does not serve.
class InvalidEventWorldStateException : public std::logic_error {
 public:
  explicit InvalidEventWorldStateException(const std::string& text)
      : std::logic_error("<b>Invalid EventWorldState: </b> " + text) {}
};

/// The save of what a player has across all worlds. All loaded worlds share the one object.
struct PersistentUniverseStateData : IPersistentData {
  bool appOpenedBefore = false, followUsRewardClaimed = false, groupFlagGiven = false;
  PersistentAdsData persistentAdsData;
  PersistentUserReviewData persistentUserReviewData;
  std::string persistentEventTimerData;
  Records<PersistentCurrencyData> persistentCurrencyData;
  Records<PersistentPendingRewardData> pendingRewards;
  int score = 0;
  CurrencyValue totalCustomerServedCount;
  std::vector<std::string> unlockedWorlds;
  std::string latestWorld;
  Records<PersistentShopOfferData> persistentShopOfferData;
  std::vector<UnlockTimeData> persistentUnlockTimeData;
  int dailyRewardsClaimed = 0;
  TimeStamp lastRewardClaimed;
  PersistentFreeShopItemsData persistentFreeShopItemsData;
  std::vector<std::string> persistentDecorationUnlockData, persistentDecorationSpotUnlockData;
  Records<PersistentDecorationPrefsData> persistentDecorationPrefsData;
  Records<PersistentPendingPurchaseData> pendingPurchasedItemsData;
  CommonRecords<PersistentEventWorldData> persistentEventWorldData;
  CommonRecords<PersistentWeeklyEventData> persistentWeeklyEventData;
  PersistentLeaderboardData leaderboardData;
  std::string initialVersion;  // of the game that the player started with
  bool shouldTriggerInitialEventDueToGameUpdate = false, eventWorldTriggerStartedBefore = false;
  bool isUserPayer = false;                                   // no more advertisements then
  Records<PersistentPendingPurchaseData> storePurchasesData;  // all that the store has given this save, claimed or not
  std::vector<std::string> savedTogether;  // the saves that belong to this one, itself too; old ones don't know

  DESCRIBED(PersistentUniverseStateData);
};

/// What controllers ask for to change the save, and everybody else to read it.
using IPersistentUniverseStateData = PersistentUniverseStateData;
using IReadonlyPersistentUniverseStateData = const PersistentUniverseStateData;

}  // namespace ladle::inline data
