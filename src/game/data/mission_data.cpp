/*
 * Names the fields of the mission content for generic code, which reads them from JSON and lays
 * overrides on them, finding groups by groupId and final missions by missionIdentifier.
 * PremadeMission goes through FIELDS_OF, which adds missionJson to what its base MissionSkeleton
 * describes.
 */
#include "game/data/mission_data.hpp"

namespace ladle::inline data {

FIELDS(MissionGeneratorParameters, serveTableBaseAmount, serveCustomerBaseAmount, serveFoodValueBaseAmount,
       useProductBaseAmount, cookRecipeBaseAmount, cookRecipeValueBaseAmount, cookCategoryBaseAmount,
       cookCategoryValueBaseAmount)
FIELDS(SimultaneousMissionCountOverrideData, overrideIndex, simultaneousMissionCount)
FIELDS(MissionTemplate, defaultDifficulty, useAlgorithmicDifficultySelection, algorithmIdentifierIfEnabled,
       selectRewardFromDifficulty, reward, maxShuffleCount, shuffleAlgorithm)
FIELDS_OF(PremadeMission, MissionSkeleton, missionJson)
FIELDS(PremadeMissionGroup, groupId, missions, groupReward)
FIELDS(MissionSystemSettings, missionCountOverrideList, groupCount, missionTemplates, missionsCompleteReward,
       overriddenMissionGroups, finalMissions, unlockWorldMissionAmount)
FIELDS(MissionData, missionGeneratorParameters, missionSystemSettings)

}  // namespace ladle::inline data
