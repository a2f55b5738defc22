#pragma once
#include "game/data/persistent_mission_data.hpp"

/// The missions of one world as content, from its "mi.json".
namespace ladle::inline data {

/// The amounts from which goals are generated. Those of value are texts, since they may be large.
struct MissionGeneratorParameters {
  int serveTableBaseAmount = 0, serveCustomerBaseAmount = 0;
  std::string serveFoodValueBaseAmount;
  int useProductBaseAmount = 0, cookRecipeBaseAmount = 0;
  std::string cookRecipeValueBaseAmount;
  int cookCategoryBaseAmount = 0;
  std::string cookCategoryValueBaseAmount;
  DESCRIBED(MissionGeneratorParameters);
};

struct SimultaneousMissionCountOverrideData {
  int overrideIndex = 0, simultaneousMissionCount = 0;
  DESCRIBED(SimultaneousMissionCountOverrideData);
};

enum class MissionDifficulty { Easy, Mid, Hard, Impossible };
ENUM(MissionDifficulty, Easy, Mid, Hard, Impossible)
enum class DifficultySelectionAlgorithm { BasedOnAdWatching };
ENUM(DifficultySelectionAlgorithm, BasedOnAdWatching)

struct MissionTemplate {
  MissionDifficulty defaultDifficulty = MissionDifficulty::Easy;
  bool useAlgorithmicDifficultySelection = false;
  DifficultySelectionAlgorithm algorithmIdentifierIfEnabled = DifficultySelectionAlgorithm::BasedOnAdWatching;
  bool selectRewardFromDifficulty = false;
  Reward reward;
  int maxShuffleCount = -1;
  ShuffleAlgorithm shuffleAlgorithm = ShuffleAlgorithm::ReduceDifficulty;
  DESCRIBED(MissionTemplate);
};

/// A mission as its authors wrote it, with the text of the live one.
struct PremadeMission : MissionSkeleton {
  std::string missionJson;
  DESCRIBED(PremadeMission);
};

struct PremadeMissionGroup {
  int groupId = 0;
  std::vector<PremadeMission> missions;
  Reward groupReward;
  DESCRIBED(PremadeMissionGroup);
};

struct MissionSystemSettings {
  std::vector<SimultaneousMissionCountOverrideData> missionCountOverrideList;
  int groupCount = 0;
  std::vector<MissionTemplate> missionTemplates;
  Reward missionsCompleteReward;
  std::vector<PremadeMissionGroup> overriddenMissionGroups;  // instead of generated ones
  std::vector<PremadeMission> finalMissions;
  int unlockWorldMissionAmount = 0;  // so many open the next world
  DESCRIBED(MissionSystemSettings);
};

struct MissionData {
  MissionGeneratorParameters missionGeneratorParameters;
  MissionSystemSettings missionSystemSettings;
  DESCRIBED(MissionData);
};

/// Mission identifiers begin with one of these.
enum class MissionType {
  CookRecipeMission,
  CookRecipeValueMission,
  CookCategoryMission,
  CookCategoryValueMission,
  TradeMission,
  VIPMission,
  DeliveryMission,
  BoostedCutterMission,
  BoostedCookMission,
  ServeTableMission,
  ServeCustomerMission,
  ServeFoodValueMission,
  UnlockRecipeMission,
  UnlockProductMission,
  UpgradeRecipeMission,
  UpgradeProductMission,
  UseProductMission,
};
ENUM(MissionType, CookRecipeMission, CookRecipeValueMission, CookCategoryMission, CookCategoryValueMission,
     TradeMission, VIPMission, DeliveryMission, BoostedCutterMission, BoostedCookMission, ServeTableMission,
     ServeCustomerMission, ServeFoodValueMission, UnlockRecipeMission, UnlockProductMission, UpgradeRecipeMission,
     UpgradeProductMission, UseProductMission)

}  // namespace ladle::inline data
