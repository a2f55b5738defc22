/*
 * Holds the economy of one world in plain records of numbers, texts and lists, which EconomicData
 * gathers at the end. Records refer to one another by identifier and not by pointer, so a copy of
 * the block is complete in itself, and a reference is followed by a lookup in the matching list.
 * Each DESCRIBED has its list of fields in the source file, and a new member has to be added there
 * too. Plain numbers start at 0, which is what a record holds until it is filled.
 */
#pragma once
#include <string>
#include <vector>

#include "foundation/collections/serializable_dictionary.hpp"
#include "foundation/numbers/time_span.hpp"
#include "game/data/canvas_uis_data.hpp"
#include "game/data/values/ingredient.hpp"
#include "game/data/values/records.hpp"
#include "game/data/values/reward.hpp"

/// The economy of one world as content: what there is to buy, and every number that the rules need. It comes from the
/// world's "ec.json" and never changes once it is loaded. Records are found by Find(economy.products, "bun").
namespace ladle::inline data {

using zeph::SerializableTimespan;

/// Between two numbers.
struct Vector2 {
  float x = 0, y = 0;
  DESCRIBED(Vector2);
};

/// baseValue * exponentialFactor^level
struct ExponentialFunction {
  // A text, so it has to be turned into a number before the function is computed. With "100" and a
  // factor of 1.5, level 0 gives 100, level 1 gives 150 and level 2 gives 225.
  std::string baseValue;
  float exponentialFactor = 0;
  std::string currencyIdentifier;
  DESCRIBED(ExponentialFunction);
};

// What is produced, cooked and served

struct ProductLineEconomicData {
  std::string identifier;
  std::vector<std::string> producedProducts;  // the first one comes with the line
  CurrencyValue unlockPrice;
  SerializableTimespan unlockTime;
  int unlockLevel = 0;
  DESCRIBED(ProductLineEconomicData);
};

struct ProductEconomicData {
  std::string identifier;
  int levelStateCount = 0;  // the highest level
  // Nothing in the record ties the length of this list to those of stockByThreshold and
  // productionPerThreshold, so whoever changes one of them in the content has to look at the
  // others.
  std::vector<int> thresholds;
  CurrencyValue unlockPrice, unlockPriceHC;
  SerializableTimespan unlockTime;
  ExponentialFunction upgradeFunction;
  std::vector<int> stockByThreshold;
  std::vector<float> productionPerThreshold;  // a minute
  std::vector<std::string> productDependencyForUnlock;
  // A plain int, so the record itself does not refuse a number outside 0 to 2.
  int productPreparationType = 0;  // 0 is cut, 1 unpacked, 2 peeled
  CurrencyValue currencyRewardOnMax;
  DESCRIBED(ProductEconomicData);
};

struct RecipeEconomicData {
  std::string identifier;
  int levelStateCount = 0;
  std::vector<int> thresholds;
  CurrencyValue unlockPrice, unlockPriceHC;
  SerializableTimespan unlockTime;
  std::string animationCategory, recipeCategory;
  ExponentialFunction upgradeFunction, orderPriceFunction;
  std::vector<float> orderPriceMultiplierByThreshold;
  std::vector<CurrencyValue> currencyRewardByThreshold;
  // Whole seconds, unlike unlockTime, which is a time span: one and a half seconds cannot be
  // written here.
  int preparationTime = 0;  // seconds
  std::vector<Ingredient> ingredientProducts;
  std::vector<std::string> prerequisiteRecipes;
  DESCRIBED(RecipeEconomicData);
};

enum class Popularity { Low, Medium, High };
// Has to name the same values as the enum above, so a new one is added in both places.
ENUM(Popularity, Low, Medium, High)

// Tables and people; lists go by the number of the table, cook or waiter

struct TablesEconomicData {
  // Stands apart from the three lists below, whose lengths it does not enforce; an index has to be
  // checked against the list that is read.
  int tableCount = 0;
  std::vector<CurrencyValue> unlockPrices;
  std::vector<int> unlockLevels;
  std::vector<SerializableTimespan> unlockTimes;
  float eatingTime = 0;
  DESCRIBED(TablesEconomicData);
};

struct CooksEconomicData {
  int maximumCookCount = 0;
  float walkSpeed = 0;
  // The same position in the three lists means the same cook: his price, his time and his level.
  // An entry put into one list alone shifts him against the others.
  std::vector<CurrencyValue> purchasePrices;
  std::vector<SerializableTimespan> unlockTimes;
  std::vector<int> unlockLevels;
  DESCRIBED(CooksEconomicData);
};

struct WaitersEconomicData {
  int maximumWaiterCount = 0;
  // The small "s" is part of the name under which the field is described, so a new spelling here
  // would also have to reach the list of fields and the content.
  float walkspeed = 0, takeOrderTime = 0;
  std::vector<CurrencyValue> purchasePrices;
  std::vector<int> unlockLevels;
  std::vector<SerializableTimespan> unlockTimes;
  DESCRIBED(WaitersEconomicData);
};

struct CuttersEconomicData {
  float walkSpeed = 0;
  DESCRIBED(CuttersEconomicData);
};

struct CustomerEconomicData {
  std::vector<int> spawnPerMinByLevel;
  float customerMovementSpeed = 0;
  DESCRIBED(CustomerEconomicData);
};

struct CustomerSatisfactionData {
  float rateOfChange = 0, initialSatisfaction = 0;
  // The keys are upper bounds. With the keys 0.5 and 1, a satisfaction of 0.3 belongs to 0.5 and
  // one of 0.7 to 1, so a reader searches for the bound and does not look up the satisfaction
  // itself.
  zeph::SerializableDictionary<float, float>
      customerSpawnSpeedCoefficients;  // by the satisfaction up to which it is so
  DESCRIBED(CustomerSatisfactionData);
};

struct RestaurantMouseEconomicData {
  float initialSpawnDelay = 0, spawnFrequency = 0, restingTimeAtCheckpoint = 0;
  int aliveDurationSeconds = 0;
  float scRewardInHours = 0, scAdMultiplier = 0;
  int hcReward = 0, maxHCReward = 0;
  float hcAdMultiplier = 0;
  DESCRIBED(RestaurantMouseEconomicData);
};

struct InspectorEconomicData {
  float initialSpawnDelay = 0, spawnFrequency = 0;
  int inspectingDurationSeconds = 0;
  float scMultiplier = 0;
  DESCRIBED(InspectorEconomicData);
};

struct CasualCarData {
  int carAmountEachSpawn = 0;
  // Both are ranges and not points, so a reader has to settle on a number between the two before
  // he can wait for it.
  Vector2 delayBetweenEachSpawn, delayBetweenEachCar;
  DESCRIBED(CasualCarData);
};

// The truck, boosts and timers

struct OfflineEarningTruckEconomicData {
  int maximumTruckLevel = 0;
  float incomeCoeff = 0;
  ExponentialFunction upgradeFunction;
  int minimumEarningForClaim = 0;
  // Hours with fractions, so 1.5 is 90 minutes. The length of the list is not tied to
  // maximumTruckLevel.
  std::vector<float> truckMaxWorkTimeHourPerLevel;
  int rewardedAdMultiplier = 0;
  DESCRIBED(OfflineEarningTruckEconomicData);
};

struct BoostsEconomicData {
  // These factors start at 0 and not at 1: in a record that has not been filled they would wipe
  // out what they multiply instead of leaving it as it is.
  float jukeboxBoostedCustomerSpawnCoeff = 0, jukeboxBoostedWaiterSpeedCoeff = 0, boostedCookCookingSpeedCoeff = 0,
        boostedCutterCuttingSpeedCoeff = 0, boostedGourmetPriceMultiplier = 0, boostedProductSalePriceMultiplier = 0;
  int productSaleBoostAmount = 0;
  CurrencyValue boostOfferPayAmount;
  // The record does not check that the minimum is no greater than the maximum, which std::clamp,
  // for one, requires of its bounds.
  int stockBoostMinAmount = 0, stockBoostMaxAmount = 0;
  float stockBoostAmountCoeff = 0;
  float revenueBoostDurationIncreasePerUse = 0, revenueBoostMaxDuration = 0;
  CurrencyValue revenueBoostCost;
  DESCRIBED(BoostsEconomicData);
};

struct VIPBoostEconomicData {
  float vipBoostOrderPriceMultiplier = 0;
  CurrencyValue vipBoostUnlockCost;
  SerializableTimespan unlockTime;
  DESCRIBED(VIPBoostEconomicData);
};

struct BoostInstanceEconomicData {
  std::string identifier;
  float boostDuration = 0, timeoutTime = 0;
  CurrencyValue cost;
  DESCRIBED(BoostInstanceEconomicData);
};

struct BoostBatchEconomicData {
  std::string identifier;
  float timeBetweenBoosts = 0;
  std::vector<std::string> boostsInBatch;
  DESCRIBED(BoostBatchEconomicData);
};

// Names batches by identifier, and these in turn name boosts, so it takes two lookups to get from
// a loop to what a boost costs or how long it lasts. Renaming a boost or batch means renaming it
// in the lists that mention it.
struct BoostBatchLoopEconomicData {
  std::string identifier;
  float loopStartDelay = 0, timeBetweenBatches = 0;
  std::vector<std::string> boostBatches;
  DESCRIBED(BoostBatchLoopEconomicData);
};

/// The more kinds of recipes are on the menu, the more each of them brings.
struct PassiveBoostEconomicData {
  // The entry for a number of kinds is at that number less two: four kinds read index 2. One kind
  // or none has no entry, so that case must be sorted out before the subtraction.
  std::vector<float> synergyBoostData;  // for two kinds, three kinds...
  // Off by default, so a filled list alone does not switch the boost on.
  bool synergyBoostEnabled = false;
  DESCRIBED(PassiveBoostEconomicData);
};

struct UnlockTimerData {
  float adTimerReductionRate = 0;
  int gemMultiplier = 0;
  // Both lists hold ints, so dividing seconds by seconds per gem drops the rest: 90 seconds at 60
  // a gem come to 1 and not 1.5.
  std::vector<int> gemThresholds, secondsPerGemByThreshold;
  DESCRIBED(UnlockTimerData);
};

struct HCSpendEconomicData {
  std::vector<int> upgradeHCCoefficient, unlockHCCoefficient;
  DESCRIBED(HCSpendEconomicData);
};

// Decorations

struct DecorationEconomicData {
  std::string skinID;
  CurrencyValue unlockPrice;

  // Offers the key under the name that other records use for theirs, while the content keeps
  // skinID. It returns a reference into the record, which must not outlive it.
  const std::string& Identifier() const { return skinID; }
  DESCRIBED(DecorationEconomicData);
};

struct DecorationSpotEconomicData {
  std::string clusterID;
  int levelRequirement = 0;

  // As with decorations, only the method bears the common name; overrides and the content go by
  // the fields.
  const std::string& Identifier() const { return clusterID; }
  DESCRIBED(DecorationSpotEconomicData);
};

struct DecorationRewardEconomicData {
  int rewardAmount = 0;
  DESCRIBED(DecorationRewardEconomicData);
};

// Tutorials, rewards and small settings

struct TutorialEconomicData {
  std::string canvasAddress, tutorialTriggerDataAddress;
  std::vector<std::string> tutorialAddresses;
  DESCRIBED(TutorialEconomicData);
};

/// A sheet of icons becomes available once what it waits for is there.
struct IconSheetPredecessorPair {
  std::string predecessorId, iconId;
  DESCRIBED(IconSheetPredecessorPair);
};

struct IconSpriteSheetData {
  std::vector<IconSheetPredecessorPair> iconSheetUnlockConditions;
  DESCRIBED(IconSpriteSheetData);
};

struct IdentifiedReward {
  std::string identifier;
  Reward reward;
  DESCRIBED(IdentifiedReward);
};

struct RewardsData {
  std::vector<IdentifiedReward> tutorialRewards;
  // Unlike the tutorial rewards these have no identifier, so only the position tells them apart,
  // and one inserted in the middle moves all that follow.
  std::vector<Reward> levelRewards, starRewards;
  DESCRIBED(RewardsData);
};

struct GamePlayConfigurations {
  int numberOfOrderableFoods = 0;
  DESCRIBED(GamePlayConfigurations);
};

struct XPEarnings {
  // Texts, so they have to be parsed before anything is added up.
  std::string orderFoodXP, deliveryFoodXP, vipFoodXP;
  DESCRIBED(XPEarnings);
};

struct TipBoxData {
  // A whole number of hundredths: 15 means 0.15 of the price. In int arithmetic 15 / 100 is 0, so
  // multiply first or go over to a fraction.
  int tipPercentage = 0;
  CurrencyValue maxTip;
  DESCRIBED(TipBoxData);
};

/// Which currency plays which part.
struct CurrencyDefinitionData {
  // Rules can ask for a currency by its part and need not know what it is called in this world.
  std::string softCurrency, hardCurrency, levelSystemCurrency, starSystemCurrency, generalBoostCurrency,
      decorationCurrency;
  DESCRIBED(CurrencyDefinitionData);
};

// Several of these names, such as products, tables, trucks and boostsConfig, also stand as text in
// the override targets, so a rename has to be carried over there.
struct EconomicData {
  std::vector<int> levelThresholds, starLevelThresholds;  // what is needed to reach each level
  std::vector<std::string> currencies;
  std::vector<ProductLineEconomicData> productLines;
  std::vector<ProductEconomicData> products;
  // The order carries meaning: a recipe appended at the end becomes the signature. An empty list
  // has no last one, so test for that before calling back().
  std::vector<RecipeEconomicData> recipes;  // the last one is the restaurant's signature
  std::vector<BoostInstanceEconomicData> boosts;
  std::vector<BoostBatchEconomicData> boostBatches;
  std::vector<BoostBatchLoopEconomicData> boostBatchLoops;
  std::vector<DecorationEconomicData> decorationEconomicData;
  std::vector<DecorationSpotEconomicData> decorationSpotEconomicData;
  TablesEconomicData tables;
  CooksEconomicData cooks;
  WaitersEconomicData waiters;
  CuttersEconomicData cutters;
  OfflineEarningTruckEconomicData trucks;
  BoostsEconomicData boostsConfig;
  VIPBoostEconomicData vipBoost;
  CustomerEconomicData customers;
  TutorialEconomicData tutorials;
  IconSpriteSheetData iconSpriteSheets;
  RewardsData rewards;
  // The names of the screens travel with the economy, so they can differ from world to world.
  CanvasUIsData canvasUIsData;
  GamePlayConfigurations gameplayConfigurations;
  XPEarnings xpEarnings;
  TipBoxData tipBoxData;
  CasualCarData casualCarData;
  CurrencyDefinitionData currencyDefinitionData;
  PassiveBoostEconomicData passiveBoostData;
  UnlockTimerData unlockTimerData;
  int levelRewardedAdMultiplier = 0;
  HCSpendEconomicData hcSpendEconomicData;
  RestaurantMouseEconomicData restaurantMouseEconomicData;
  InspectorEconomicData inspectorEconomicData;
  DecorationRewardEconomicData decorationRewardEconomicData;
  CustomerSatisfactionData customerSatisfactionData;
  DESCRIBED(EconomicData);
};

}  // namespace ladle::inline data
