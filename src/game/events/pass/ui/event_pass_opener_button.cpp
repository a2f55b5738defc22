/*
 * Mirrors the current pass on a button: a bar for the missions to the next threshold and an
 * exclamation for claimable rewards. Once started, it lets claims, thresholds, activation and
 * completed missions lead to Refresh, which works both out anew from the pass and the mission
 * count. It keeps no count of its own, so it does not lag as the page does.
 */
#include "game/events/pass/pass_segment.hpp"
#include "game/events/pass/ui/threshold_list.hpp"
#include "game/events/world/event_world_screen_data.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/hud/exclamations.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// On the display of an event world: opens the pass, shows the way to its next threshold, and calls while there is
/// something to claim.
class EventPassOpenerButtonUI final : public ZephEventPassUIBase {
 public:
  void OnButtonClicked() {
    canvases_->RequestCanvas(screens_->EventPassCanvasUIIdentifier(), EventPassUIData{"Default", Pass().WorldId()});
  }

 private:
  DESCRIBED(EventPassOpenerButtonUI);
  void started() override {
    // Outside an event world it stays without subscriptions, and the current pass is not asked
    // for.
    if (!passes_->IsCurrentEventWorld()) return;
    RegisterToEvents(Pass());
    // Missions between two thresholds move the bar too, and the callbacks of the pass do not tell
    // of them.
    counting_ = signals_->on<MissionSkeletonCompleted>([this] { Refresh(); });
    Refresh();
  }
  void OnEventPassActivated() override { Refresh(); }
  void OnRewardClaimed(int, int, EventPassRewardGroup) override { Refresh(); }
  void OnThresholdSurpassed(int, int) override {
    thresholdProgressFillBar_->SetValue(100);  // it loops, so it runs full before it begins anew
    Refresh();
  }
  // With thresholds 5 and 12 and 8 missions done, one is surpassed and the bar gets 3 of 7, which
  // is 42 percent. Past the last threshold it gets 100.
  void Refresh() {
    const int surpassed = Pass().CurrentSurpassedThresholdCount();
    thresholdProgressFillBar_->SetValue(
        PassSegment::After(surpassed, Pass().Thresholds(), missions_->CompletedMissionCount()).Percent());
    exclamation_->Show(Pass().HasClaimableReward());
  }
  QuorEventPassAccessor& Pass() const { return passes_->GetCurrent(); }

  Ref<FillBar> thresholdProgressFillBar_;
  Ref<ExclamationAnimation> exclamation_;

  QuorEventPassContextAccessor* passes_ = nullptr;
  const MissionSystemAccessor* missions_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  SignalBus* signals_ = nullptr;
  Subscription counting_;
  WANTS(EventPassOpenerButtonUI, passes_, missions_, canvases_, screens_, signals_);
};
FIELDS(EventPassOpenerButtonUI, thresholdProgressFillBar_, exclamation_)
METHODS(EventPassOpenerButtonUI, OnButtonClicked)

}  // namespace ladle::world::inline ui
