// What graphs can ask about missions.
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"

namespace ladle::world::inline tutorials {

class CompletedMissionCountNode final : public zeph::BaseNode {
 public:
  INJECT(CompletedMissionCountNode, (MissionSystemAccessor & missions)) { missions_ = &missions; }

 private:
  Value GetValue(std::string_view) override { return missions_->CompletedMissionCount(); }

  zeph::Out completeCount_;
  MissionSystemAccessor* missions_ = nullptr;
  DESCRIBED(CompletedMissionCountNode);
};
FIELDS_OF(CompletedMissionCountNode, BaseNode, completeCount_)

class MissionCompletedCountNode final : public TutorialNode {
 public:
  INJECT(MissionCompletedCountNode, (MissionSystemAccessor & missions)) { missions_ = &missions; }

 private:
  Value GetValue(std::string_view) override { return missions_->CompletedMissionCount(); }

  zeph::Out count_;
  MissionSystemAccessor* missions_ = nullptr;
  DESCRIBED(MissionCompletedCountNode);
};
FIELDS_OF(MissionCompletedCountNode, BaseNode, count_)

/// Whether a mission of the first group has reached its goal. False where there is none.
class IsMissionFinishedNode final : public TutorialNode {
 public:
  INJECT(IsMissionFinishedNode, (MissionContextAccessor & missions)) { missions_ = &missions; }

 private:
  Value GetValue(std::string_view) override {
    return missions_->IsMissionValid(0, missionIndex_) && missions_->Get(0, missionIndex_)->IsGoalAchieved();
  }

  int missionIndex_ = 0;
  zeph::Out finish_;
  MissionContextAccessor* missions_ = nullptr;
  DESCRIBED(IsMissionFinishedNode);
};
FIELDS_OF(IsMissionFinishedNode, BaseNode, missionIndex_, finish_)

}  // namespace ladle::world::inline tutorials
