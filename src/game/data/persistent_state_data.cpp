/*
 * Lists, for the save of one world, which members of each record are described by name, and gives
 * a new save its time stamp. The small records come first and PersistentStateData, which is made
 * of them, comes last. Its list also names the four members inherited from IPersistentData,
 * because that base has no description of its own.
 */
#include "game/data/persistent_state_data.hpp"

namespace ladle::inline data {

// These names are also the keys in the JSON of saves. After a rename, the value under the old key
// no longer reaches the member, which then keeps its default.
FIELDS(PersistentProductLineData, identifier, isUnlocked)
FIELDS(PersistentProductData, identifier, isUnlocked, currentLevelState, ownedAmount)
FIELDS(PersistentRecipeData, identifier, isUnlocked, currentLevelState)
FIELDS(PersistentTutorialData, address, complete, attempted)
FIELDS(PersistentTablesData, isUnlocked)
FIELDS(PersistentCooksData, ownedAmount)
FIELDS(PersistentWaitersData, ownedAmount)
FIELDS(PersistentOfflineEarningTruckData, level, accumulatedIncome, earnedExtraHours, managerExtraHours)
FIELDS(PersistentBoostData, boostGenerationIsEnabled, cookBoostUsed, jukeboxBoostUsed, cutterBoostUsed,
       gourmetBoostUsed, vipBoostUsed, stockBoostUsed)
FIELDS(PersistentVIPBoostData, isUnlocked)
FIELDS(PersistentBoostedStockData, identifier, amount)
FIELDS(PersistentCustomerSatisfactionData, initialized, satisfaction)
FIELDS(PersistentInspectorData, inspecting, fine)

FIELDS(PersistentStateData, stateDataVersion, stateTimeStamp, progressionCounter, level, starLevel,
       persistentProductLineData, persistentProductData, persistentCurrencyData, persistentRecipeData, recipesAtDeck,
       persistentTutorialData, persistentTablesData, persistentCooksData, persistentWaitersData,
       persistentOfflineEarningTruckData, persistentBoostData, persistentMissionData, persistentVIPBoostData,
       persistentUnlockTimeData, persistentBoostedStockData, readyToUnlockHashedIdentifiers,
       persistentMissionVersionData, persistentCustomerSatisfactionData, worldOpenedBefore, lastClaimableLevel,
       worldCompleteRewardClaimed, offlineEarningMultiplier, offlineManagerHours, persistentTutorialTriggerData,
       persistentInspectorData, customerServedCount, score, decorationProgressRewardClaimed,
       firstInspectorPopupHappened, persistentShopOfferData, flowGraphDictionary, persistentDecorationSpotSheenData,
       tipJar, boughtBeyondLimits)

PersistentStateData::PersistentStateData() {
  // The member belongs to the base, so it is assigned here and cannot stand in an initializer
  // list. Reading a save replaces it, unless the text lacks the field.
  stateTimeStamp = TimeStamp().DateTime();
}

}  // namespace ladle::inline data
