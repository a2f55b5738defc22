/*
 * Decides whether the exclamation for missions is shown. The state is worked out afresh from the
 * active group, once at the start and then after each of three signals, so nothing is remembered
 * between them.
 */
#include "game/missions/mission_group_accessor.hpp"
#include "game/presentation/hud/exclamations.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// All missions of the active group can be claimed, or else its own reward.
class MissionExclamation final : public Exclamation {
  DESCRIBED(MissionExclamation);

  void started() override {
    auto update = [this] { UpdateNotification(); };
    listening_ += signals_->on<MissionGroupRewardStateChanged>(update);
    listening_ += signals_->on<ActiveMissionGroupChanged>(update);
    listening_ += signals_->on<MissionFailedToRegenerate>(update);
    update();
  }

  void UpdateNotification() {
    const int active = groups_->GetActiveGroup();
    if (!groups_->IsGroupIdValid(active)) return Show(false);
    const MissionGroupAccessor& group = groups_->Get(active);
    // Once all are claimed, only the group's reward is left, and a final group has none to
    // announce. Before that, a single mission short of its goal keeps the exclamation away.
    Show(group.AllMissionsAreCompleted() ? !group.IsFinalGroup() : group.AllMissionsHaveReachedGoals());
  }

  MissionGroupContextAccessor* groups_ = nullptr;
  SignalBus* signals_ = nullptr;
  WANTS(MissionExclamation, groups_, signals_);
};

FIELDS(MissionExclamation)

}  // namespace ladle::world::inline ui
