#pragma once
#include "game/data/persistent_data.hpp"
#include "game/data/persistent_mission_data.hpp"

namespace ladle::inline data {

struct PersistentProductLineData {
  std::string identifier;
  bool isUnlocked = false;
  DESCRIBED(PersistentProductLineData);
};

struct PersistentProductData {
  std::string identifier;
  bool isUnlocked = false;
  int currentLevelState = 1;
  int ownedAmount = 0;  // in stock
  DESCRIBED(PersistentProductData);
};

struct PersistentRecipeData {
  std::string identifier;
  bool isUnlocked = false;
  int currentLevelState = 1;
  DESCRIBED(PersistentRecipeData);
};

struct PersistentTutorialData {
  std::string address;
  bool complete = false, attempted = false;

  const std::string& Identifier() const { return address; }
  DESCRIBED(PersistentTutorialData);
};

struct PersistentTablesData {
  std::vector<bool> isUnlocked;  // by table number
  DESCRIBED(PersistentTablesData);
};

struct PersistentCooksData {
  int ownedAmount = 0;
  DESCRIBED(PersistentCooksData);
};

struct PersistentWaitersData {
  int ownedAmount = 0;
  DESCRIBED(PersistentWaitersData);
};

/// The truck that sells while the game is closed.
struct PersistentOfflineEarningTruckData {
  int level = 0;
  CurrencyValue accumulatedIncome;
  float earnedExtraHours = 0, managerExtraHours = 0;
  DESCRIBED(PersistentOfflineEarningTruckData);
};

struct PersistentBoostData {
  bool boostGenerationIsEnabled = false;
  bool cookBoostUsed = false, jukeboxBoostUsed = false, cutterBoostUsed = false, gourmetBoostUsed = false,
       vipBoostUsed = false, stockBoostUsed = false;
  DESCRIBED(PersistentBoostData);
};

struct PersistentVIPBoostData {
  bool isUnlocked = false;
  DESCRIBED(PersistentVIPBoostData);
};

/// Stock of a product beyond what its shelf holds.
struct PersistentBoostedStockData {
  std::string identifier;
  int amount = 0;
  DESCRIBED(PersistentBoostedStockData);
};

struct PersistentCustomerSatisfactionData {
  bool initialized = false;
  float satisfaction = 0;  // from 0 to 1
  DESCRIBED(PersistentCustomerSatisfactionData);
};

struct PersistentInspectorData {
  bool inspecting = false;
  CurrencyValue fine;
  DESCRIBED(PersistentInspectorData);
};

/// The save of one world: one restaurant of one player.
struct PersistentStateData : IPersistentData {
  PersistentStateData();

  int level = 1, starLevel = 0;
  Records<PersistentProductLineData> persistentProductLineData;
  Records<PersistentProductData> persistentProductData;
  Records<PersistentCurrencyData> persistentCurrencyData;
  Records<PersistentRecipeData> persistentRecipeData;
  std::vector<std::string> recipesAtDeck;  // what the menu offers, in its order
  Records<PersistentTutorialData> persistentTutorialData;

  PersistentTablesData persistentTablesData;
  PersistentCooksData persistentCooksData;
  PersistentWaitersData persistentWaitersData;
  PersistentOfflineEarningTruckData persistentOfflineEarningTruckData;
  PersistentBoostData persistentBoostData;
  PersistentMissionData persistentMissionData;
  PersistentVIPBoostData persistentVIPBoostData;
  std::vector<UnlockTimeData> persistentUnlockTimeData;
  Records<PersistentBoostedStockData> persistentBoostedStockData;
  zeph::SerializableHashSet<std::string> readyToUnlockHashedIdentifiers;  // what waits for the player's tap
  std::string persistentMissionVersionData;                               // of the data that the missions came from
  PersistentCustomerSatisfactionData persistentCustomerSatisfactionData;

  bool worldOpenedBefore = false;
  int lastClaimableLevel = 0;
  bool worldCompleteRewardClaimed = false;
  float offlineEarningMultiplier = 0, offlineManagerHours = 0;
  std::string persistentTutorialTriggerData;
  PersistentInspectorData persistentInspectorData;
  CurrencyValue customerServedCount;
  int score = 0;
  bool decorationProgressRewardClaimed = false, firstInspectorPopupHappened = false;
  Records<PersistentShopOfferData> persistentShopOfferData;
  std::vector<std::string> persistentDecorationSpotSheenData;  // the spots that have shown theirs
  CurrencyValue tipJar;
  // Levels, staff and tables that he has, but which the content does not allow now: the whole number by what it is of
  zeph::SerializableDictionary<std::string, int> boughtBeyondLimits;

  DESCRIBED(PersistentStateData);
};

/// What controllers ask for to change the save, and everybody else to read it.
using IPersistentStateData = PersistentStateData;
using IReadonlyPersistentStateData = const PersistentStateData;

}  // namespace ladle::inline data
