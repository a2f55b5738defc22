#pragma once
#include <string>

#include "game/data/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::inline data {

/// Other numbers for some of the players, to find out what plays best: an object of JSON that is laid over a record.
/// Members that it does not name stay as they are.
struct TestOverride {
  std::string targetedType;        // the override type's name
  std::string targetedIdentifier;  // which record of a list; others ignore it
  std::string overrideValue;
  DESCRIBED(TestOverride);
};

// What can be overridden. Content is overridden right after it was read, before anybody uses it.

enum class EconomicOverrideType {
  currencies,
  products,
  productLines,
  recipes,
  tables,
  cooks,
  waiters,
  levelThresholds,
  starLevelThresholds,
  truck,
  boosts,
  levelUpRewardAdMultiplier,
  boostList,
  boostBatchList,
  boostBatchLoopList,
  tutorialTriggerData,
  adTimeReductionRate,
};
ENUM(EconomicOverrideType, currencies, products, productLines, recipes, tables, cooks, waiters, levelThresholds,
     starLevelThresholds, truck, boosts, levelUpRewardAdMultiplier, boostList, boostBatchList, boostBatchLoopList,
     tutorialTriggerData, adTimeReductionRate)

enum class MissionOverrideType {
  missionSystemSettings,
  overriddenMissionGroups,
  finalMissions,
  worldChangeMissionCount
};
ENUM(MissionOverrideType, missionSystemSettings, overriddenMissionGroups, finalMissions, worldChangeMissionCount)

enum class VisualOverrideType {
  currencyVisualData,
  productLineVisualData,
  productVisualData,
  recipeVisualData,
  staticUIData,
  dynamicUIData,
  cooksVisualData,
  waitersVisualData,
  cuttersVisualData,
  tableVisualData,
  orderVisualData,
  cookTableVisualData,
  truckVisualData,
  jukeboxVisualData,
};
ENUM(VisualOverrideType, currencyVisualData, productLineVisualData, productVisualData, recipeVisualData, staticUIData,
     dynamicUIData, cooksVisualData, waitersVisualData, cuttersVisualData, tableVisualData, orderVisualData,
     cookTableVisualData, truckVisualData, jukeboxVisualData)

enum class PersistentStateOverrideType { tables, cooks, waiters, tutorials };
ENUM(PersistentStateOverrideType, tables, cooks, waiters, tutorials)

enum class UniverseDataOverrideType { identifiedCurrencyValues, shopItemData, adsData, shopOffers, eventTimerData };
ENUM(UniverseDataOverrideType, identifiedCurrencyValues, shopItemData, adsData, shopOffers, eventTimerData)

/// Whether there was such a record. Throws JsonError when the value does not fit it; then nothing has changed.
bool ApplyOverride(EconomicData& data, EconomicOverrideType type, const TestOverride& value);
bool ApplyOverride(MissionData& data, MissionOverrideType type, const TestOverride& value);
bool ApplyOverride(VisualData& data, VisualOverrideType type, const TestOverride& value);
/// Of the state in which new players begin.
bool ApplyOverride(PersistentStateData& data, PersistentStateOverrideType type, const TestOverride& value);
/// Offers for a trigger that has none yet are added.
bool ApplyOverride(UniverseData& data, UniverseDataOverrideType type, const TestOverride& value);

}  // namespace ladle::inline data
