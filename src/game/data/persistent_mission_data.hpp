#pragma once
#include <memory>
#include <string>
#include <vector>

#include "foundation/collections/serializable_hash_set.hpp"
#include "foundation/forward.hpp"
#include "game/data/values/records.hpp"
#include "game/data/values/reward.hpp"

namespace ladle::inline data {

enum class ShuffleAlgorithm { ReduceDifficulty };
ENUM(ShuffleAlgorithm, ReduceDifficulty)

/// A mission's place in its group.
struct MissionSkeleton {
  int belongingGroup = 0;
  std::string missionIdentifier;
  bool isComplete = false;
  CurrencyValue reward;
  int remainingShuffle = -1;
  ShuffleAlgorithm shuffleAlgorithm = ShuffleAlgorithm::ReduceDifficulty;
  DESCRIBED(MissionSkeleton);
};

struct MissionGroup {
  int groupId = 0;
  Records<MissionSkeleton> missions;
  bool isComplete = false;
  Reward groupReward;
  DESCRIBED(MissionGroup);
};

/// A world's missions. The live ones are objects of their own classes; saves hold them as texts.
class PersistentMissionData {
 public:
  using MissionList = std::vector<std::shared_ptr<zeph::MissionBase>>;

  PersistentMissionData() = default;
  PersistentMissionData(const PersistentMissionData&) = delete;  // copyFields() gives the copy missions of its own
  PersistentMissionData& operator=(const PersistentMissionData&) = delete;

  MissionList& Missions() { return live_; }
  const MissionList& Missions() const { return live_; }

  zeph::SerializableHashSet<std::string> completedMissions;
  Records<MissionGroup> generatedMissionGroups;
  int activeGroup = -1;  // -1: none
  int totalMissionCount = 0;

  void beforeWrite();
  void afterRead();

 private:
  MissionList live_;
  std::vector<std::string> missions_;  // as they were last written or read
  std::vector<std::string> unknown_;   // those that no class of this version reads; they are kept for one that does
  DESCRIBED(PersistentMissionData);
};

}  // namespace ladle::inline data
