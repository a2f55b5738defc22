/*
 * Lists which members of each record in the save shared by all worlds are described by name, from
 * advertisements and purchases to event worlds and the leaderboard. PersistentUniverseStateData is
 * put together from the records above it, and its list also names the four members that it
 * inherits from IPersistentData.
 */
#include "game/data/persistent_universe_state_data.hpp"

namespace ladle::inline data {

// A new member needs a place in its list as well as in the struct, and a default that makes sense
// for saves written before it: missionsReached stays 0 when the text does not have it.
// PersistentPendingRewardData names Reward as its base, so only its own two members are listed.
FIELDS(PersistentAdsData, amount, timeStamp)
FIELDS(PersistentUserReviewData, promptedCount, lastPromptedTime)
FIELDS(PersistentFreeShopItemsData, freeShopItemClaimTime, freeHcActiveIndex, freeDtActiveIndex, scRewardClaimed)
FIELDS(PersistentPendingPurchaseData, identifier, lastTransactionID, offerID, isOffer, purchaseType, contents,
       offerActivationDuration, worldIdentifier, wasClaimed, paidPrice, paidCurrency, isDiscounted, isFromPopup)
FIELDS_OF(PersistentPendingRewardData, Reward, worldIdentifier, level)
FIELDS(PersistentLeaderboardData, name, score, badges, worldId, picture, flag)
FIELDS(PersistentDecorationPrefsData, clusterID, skinIndex)
FIELDS(PersistentEventWorldPassThresholdData, threshold, freeRewardIsClaimed, passRewardIsClaimed, thresholdSurpassed)
FIELDS(PersistentEventWorldData, worldIdentifier, passIsPurchased, isEventVisited, state, triggerId, thresholds,
       missionsReached, missionPrizes)
FIELDS(PersistentWeeklyEventData, eventId, started, isAttended, score, rewardStates, shouldClaim, eventComplete,
       allRewardsClaimed)
FIELDS(EventThreshold, goalValue, reward)

FIELDS(PersistentUniverseStateData, appOpenedBefore, followUsRewardClaimed, groupFlagGiven, persistentAdsData,
       persistentUserReviewData, persistentEventTimerData, persistentCurrencyData, stateTimeStamp, progressionCounter,
       pendingRewards, score, totalCustomerServedCount, stateDataVersion, unlockedWorlds, latestWorld,
       persistentShopOfferData, persistentUnlockTimeData, dailyRewardsClaimed, lastRewardClaimed,
       persistentFreeShopItemsData, flowGraphDictionary, persistentDecorationUnlockData,
       persistentDecorationSpotUnlockData, persistentDecorationPrefsData, pendingPurchasedItemsData,
       persistentEventWorldData, persistentWeeklyEventData, leaderboardData, initialVersion,
       shouldTriggerInitialEventDueToGameUpdate, eventWorldTriggerStartedBefore, isUserPayer, storePurchasesData,
       savedTogether)

}  // namespace ladle::inline data
