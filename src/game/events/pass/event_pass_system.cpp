#include "game/events/pass/event_pass_system.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/events/world/state/event_world_controllers.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/missions/unclaimed_missions_accessor.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline systems {

void ZephEventPassSystemBase::OnListenedConditionChanged(int condition) {
  for (int threshold : Thresholds())
    if (threshold <= condition) OnThresholdSurpassed(threshold);
}

void QuorEventPassSystem::Initialize() {
  if (!passes_.IsCurrentEventWorld()) return;
  auto count = [this] { Count(); };
  listening_ += signals_.on<MissionSystemEnabled>(count);
  listening_ += signals_.on<MissionSkeletonLinked>(count);
  listening_ += signals_.on<MissionGoalReached>(count);
  listening_ += signals_.on<MissionSkeletonCompleted>(count);
  listening_ += signals_.on<ActiveMissionGroupChanged>(count);  // the former one's prize is paid
  listening_ += signals_.on<WorldCompleteRewardClaimed>(count);
  QuorEventPassAccessor& pass = passes_.GetCurrent();
  listening_ += pass.RegisterToRewardClaimed([this](auto...) { world_.DataSaver().SaveDataToLocal().forget(); });
  listening_ += pass.RegisterToMissionClaim([this] { unclaimed_.ClaimAll(); });
  Count();
}

void QuorEventPassSystem::Count() {
  const std::string& here = world_.WorldIdentifier();
  const EventWorldState state = events_.Get(here).State();
  if (state == EventWorldState::Active) OnListenedConditionChanged(missions_.CompletedMissionCount());
  if (state != EventWorldState::Idle)  // or it has all been paid
    controller_.NoteMissions(here, unclaimed_.ReachedMissionCount(), unclaimed_.Prizes());
}

std::vector<int> QuorEventPassSystem::Thresholds() const {
  const QuorEventPassAccessor& pass = passes_.GetCurrent();
  std::vector<int> ahead = pass.Thresholds();
  std::erase_if(ahead, [&](int threshold) { return pass.IsThresholdSurpassed(threshold); });
  return ahead;
}

void QuorEventPassSystem::OnThresholdSurpassed(int threshold) {
  passes_.GetCurrent().UnlockThreshold(threshold);
}

}  // namespace ladle::world::inline systems
