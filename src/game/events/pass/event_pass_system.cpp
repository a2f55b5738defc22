#include "game/events/pass/event_pass_system.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/missions/mission_system_accessor.hpp"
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
  listening_ += signals_.on<MissionSkeletonCompleted>([this] { Count(); });
  listening_ +=
      passes_.GetCurrent().RegisterToRewardClaimed([this](auto...) { world_.DataSaver().SaveDataToLocal().forget(); });
  Count();
}

void QuorEventPassSystem::Count() {
  if (events_.Get(world_.WorldIdentifier()).State() == EventWorldState::Active)
    OnListenedConditionChanged(missions_.CompletedMissionCount());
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
