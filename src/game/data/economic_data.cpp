/*
 * Gives generic code the field names of the economy records, from small ones such as functions and
 * delays up to the whole block, so that it can read them from JSON and reach them by name. A
 * member that is missing from its list stays at the default given in the header, whatever the
 * content says. The names are also looked up as text elsewhere: an override for
 * "products.identifier" finds the list products in EconomicData and then the field identifier in
 * ProductEconomicData, so a rename here must be followed there.
 */
#include "game/data/economic_data.hpp"

namespace ladle::inline data {

// The spelling counts, even where it differs between records: waiters have walkspeed, cooks and
// cutters walkSpeed. Decorations appear with skinID and spots with clusterID, since their
// Identifier() methods are no fields. A type used inside a record needs a description of its own:
// CasualCarData holds two of Vector2, and the type of canvasUIsData is described in its own source
// file. Derived values such as the result of an ExponentialFunction are absent, since only what
// they are computed from is stored.
FIELDS(Vector2, x, y)
FIELDS(ExponentialFunction, baseValue, exponentialFactor, currencyIdentifier)

FIELDS(ProductLineEconomicData, identifier, producedProducts, unlockPrice, unlockTime, unlockLevel)
FIELDS(ProductEconomicData, identifier, levelStateCount, thresholds, unlockPrice, unlockPriceHC, unlockTime,
       upgradeFunction, stockByThreshold, productionPerThreshold, productDependencyForUnlock, productPreparationType,
       currencyRewardOnMax)
FIELDS(RecipeEconomicData, identifier, levelStateCount, thresholds, unlockPrice, unlockPriceHC, unlockTime,
       animationCategory, recipeCategory, upgradeFunction, orderPriceFunction, orderPriceMultiplierByThreshold,
       currencyRewardByThreshold, preparationTime, ingredientProducts, prerequisiteRecipes)

FIELDS(TablesEconomicData, tableCount, unlockPrices, unlockLevels, unlockTimes, eatingTime)
FIELDS(CooksEconomicData, maximumCookCount, walkSpeed, purchasePrices, unlockTimes, unlockLevels)
FIELDS(WaitersEconomicData, maximumWaiterCount, walkspeed, takeOrderTime, purchasePrices, unlockLevels, unlockTimes)
FIELDS(CuttersEconomicData, walkSpeed)
FIELDS(CustomerEconomicData, spawnPerMinByLevel, customerMovementSpeed)
FIELDS(CustomerSatisfactionData, rateOfChange, initialSatisfaction, customerSpawnSpeedCoefficients)
FIELDS(RestaurantMouseEconomicData, initialSpawnDelay, spawnFrequency, restingTimeAtCheckpoint, aliveDurationSeconds,
       scRewardInHours, scAdMultiplier, hcReward, maxHCReward, hcAdMultiplier)
FIELDS(InspectorEconomicData, initialSpawnDelay, spawnFrequency, inspectingDurationSeconds, scMultiplier)
FIELDS(CasualCarData, carAmountEachSpawn, delayBetweenEachSpawn, delayBetweenEachCar)

FIELDS(OfflineEarningTruckEconomicData, maximumTruckLevel, incomeCoeff, upgradeFunction, minimumEarningForClaim,
       truckMaxWorkTimeHourPerLevel, rewardedAdMultiplier)
FIELDS(BoostsEconomicData, jukeboxBoostedCustomerSpawnCoeff, jukeboxBoostedWaiterSpeedCoeff,
       boostedCookCookingSpeedCoeff, boostedCutterCuttingSpeedCoeff, boostedGourmetPriceMultiplier,
       boostedProductSalePriceMultiplier, productSaleBoostAmount, boostOfferPayAmount, stockBoostMinAmount,
       stockBoostMaxAmount, stockBoostAmountCoeff, revenueBoostDurationIncreasePerUse, revenueBoostMaxDuration,
       revenueBoostCost)
FIELDS(VIPBoostEconomicData, vipBoostOrderPriceMultiplier, vipBoostUnlockCost, unlockTime)
FIELDS(BoostInstanceEconomicData, identifier, boostDuration, timeoutTime, cost)
FIELDS(BoostBatchEconomicData, identifier, timeBetweenBoosts, boostsInBatch)
FIELDS(BoostBatchLoopEconomicData, identifier, loopStartDelay, timeBetweenBatches, boostBatches)
FIELDS(PassiveBoostEconomicData, synergyBoostData, synergyBoostEnabled)
FIELDS(UnlockTimerData, adTimerReductionRate, gemMultiplier, gemThresholds, secondsPerGemByThreshold)
FIELDS(HCSpendEconomicData, upgradeHCCoefficient, unlockHCCoefficient)

FIELDS(DecorationEconomicData, skinID, unlockPrice)
FIELDS(DecorationSpotEconomicData, clusterID, levelRequirement)
FIELDS(DecorationRewardEconomicData, rewardAmount)

FIELDS(TutorialEconomicData, canvasAddress, tutorialTriggerDataAddress, tutorialAddresses)
FIELDS(IconSheetPredecessorPair, predecessorId, iconId)
FIELDS(IconSpriteSheetData, iconSheetUnlockConditions)
FIELDS(IdentifiedReward, identifier, reward)
FIELDS(RewardsData, tutorialRewards, levelRewards, starRewards)
FIELDS(GamePlayConfigurations, numberOfOrderableFoods)
FIELDS(XPEarnings, orderFoodXP, deliveryFoodXP, vipFoodXP)
FIELDS(TipBoxData, tipPercentage, maxTip)
FIELDS(CurrencyDefinitionData, softCurrency, hardCurrency, levelSystemCurrency, starSystemCurrency,
       generalBoostCurrency, decorationCurrency)

FIELDS(EconomicData, levelThresholds, starLevelThresholds, currencies, productLines, products, recipes, boosts,
       boostBatches, boostBatchLoops, decorationEconomicData, decorationSpotEconomicData, tables, cooks, waiters,
       cutters, trucks, boostsConfig, vipBoost, customers, tutorials, iconSpriteSheets, rewards, canvasUIsData,
       gameplayConfigurations, xpEarnings, tipBoxData, casualCarData, currencyDefinitionData, passiveBoostData,
       unlockTimerData, levelRewardedAdMultiplier, hcSpendEconomicData, restaurantMouseEconomicData,
       inspectorEconomicData, decorationRewardEconomicData, customerSatisfactionData)

}  // namespace ladle::inline data
