// What graphs can ask about missions.
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"

namespace ladle::world::inline tutorials {

class CompletedMissionCountNode final : public AnswerFrom<MissionSystemAccessor> {
  Value GetValue(std::string_view) override { return source_->CompletedMissionCount(); }

  zeph::Out completeCount_;
  DESCRIBED(CompletedMissionCountNode);
};
FIELDS_OF(CompletedMissionCountNode, BaseNode, completeCount_)

class MissionCompletedCountNode final : public AnswerFrom<MissionSystemAccessor> {
  Value GetValue(std::string_view) override { return source_->CompletedMissionCount(); }

  zeph::Out count_;
  DESCRIBED(MissionCompletedCountNode);
};
FIELDS_OF(MissionCompletedCountNode, BaseNode, count_)

/// Whether a mission of the first group has reached its goal. False where there is none.
class IsMissionFinishedNode final : public AnswerFrom<MissionContextAccessor> {
  Value GetValue(std::string_view) override {
    return source_->IsMissionValid(0, missionIndex_) && source_->Get(0, missionIndex_)->IsGoalAchieved();
  }

  int missionIndex_ = 0;
  zeph::Out finish_;
  DESCRIBED(IsMissionFinishedNode);
};
FIELDS_OF(IsMissionFinishedNode, BaseNode, missionIndex_, finish_)

}  // namespace ladle::world::inline tutorials
