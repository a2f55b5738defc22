/*
 * Starts the mission part of the head-up display. The cards follow their own signals from the
 * start, while the way and the bar wait until missions are enabled, either now or with
 * MissionSystemEnabled. Both cases end in ShowWay.
 */
#include "engine/scene/object.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/missions/ui/mission_card.hpp"
#include "game/missions/ui/missions_progress_control.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// The missions on the head-up display: the button of their list, the bar, and the cards. It comes with the missions.
class MissionHeaderUIView final : public Component {
 public:
  void OpenList() { canvases_->RequestCanvas(screens_->MissionsUIIdentifier(), OpenTypeOnlyUIData{"Header"}); }

 private:
  DESCRIBED(MissionHeaderUIView);
  void started() override;
  void ShowWay();

  Ref<Object> way_;
  Ref<MissionsProgressControl> missionProgressControl_;
  Ref<MissionCardGroup> cards_;

  const MissionSystemAccessor* missions_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  SignalBus* signals_ = nullptr;
  Subscriptions listening_;
  WANTS(MissionHeaderUIView, missions_, canvases_, screens_, signals_);
};

FIELDS(MissionHeaderUIView, way_, missionProgressControl_, cards_)
METHODS(MissionHeaderUIView, OpenList)

void MissionHeaderUIView::started() {
  // Comes before the early return, so the cards are followed whether or not missions are enabled
  // yet.
  cards_->Follow();
  if (missions_->MissionsEnabled()) return ShowWay();
  listening_ += signals_->on<MissionSystemEnabled>([this] {
    // ShowWay has to come after PopIn, because it has the last word on whether way_ is there: with
    // a total of 0 it is switched off again.
    PopIn(*way_, 0.3);
    ShowWay();
  });
}

void MissionHeaderUIView::ShowWay() {
  way_->setActive(missions_->TotalNumOfOverridenMissions() > 0);
  // The bar is handed the same listening_ that holds this view's own subscription.
  missionProgressControl_->Follow(listening_);
}

}  // namespace ladle::world::inline ui
