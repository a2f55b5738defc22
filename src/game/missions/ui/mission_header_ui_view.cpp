#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/missions/ui/mission_card.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// The bar of completed missions. It leads to the next world, and once that is open, anew to the chest.
class MissionsProgressControl final : public Component {
 public:
  INJECT(MissionsProgressControl, (const MissionSystemAccessor& missions, const WorldUnlockAccessor& worlds)) {
    missions_ = &missions;
    worlds_ = &worlds;
  }
  /// The bar glides for so long.
  void Show(double seconds);

 private:
  DESCRIBED(MissionsProgressControl);

  Ref<Gauge> fillBar_;
  Ref<Label> countText_;
  Ref<Button> button_;
  Ref<Object> nextWorldObject_, chestObject_, doneObject_;
  Ref<zeph::AssetIcon> nextWorldIcon_;
  float leastShare_ = 0.07f;

  const MissionSystemAccessor* missions_ = nullptr;
  const WorldUnlockAccessor* worlds_ = nullptr;
};

FIELDS(MissionsProgressControl, fillBar_, countText_, button_, nextWorldObject_, chestObject_, doneObject_,
       nextWorldIcon_, leastShare_)

void MissionsProgressControl::Show(double seconds) {
  const bool hasNextWorld = worlds_->HasWorld(worlds_->CurrentWorld()) && worlds_->NextWorldExists();
  const int forNextWorld = hasNextWorld ? missions_->UnlockNextWorldMissionAmount() : 0;
  const int completed = missions_->CompletedMissionCount(), all = missions_->TotalNumOfOverridenMissions();
  const bool leadsToNextWorld = completed < forNextWorld;
  const int from = leadsToNextWorld || forNextWorld >= all ? 0 : forNextWorld;
  const int total = (leadsToNextWorld ? forNextWorld : all) - from, done = std::min(completed - from, total);

  countText_->setText(toText(done) + "/" + toText(total));
  fillBar_->glideTo(total > 0 ? std::max(float(done) / float(total), leastShare_) : 1, seconds);
  if (leadsToNextWorld) nextWorldIcon_->SetIcon(worlds_->GetNextWorld().iconAddress);
  nextWorldObject_->setActive(leadsToNextWorld);
  // While the reward waits, the ChestButtonUIView stands in this place.
  chestObject_->setActive(!leadsToNextWorld && !missions_->IsAllMissionsCompleted());
  doneObject_->setActive(missions_->IsWorldCompleteRewardClaimed());
  button_->setInteractable(!missions_->IsWorldCompleteRewardClaimed());
}

/// The missions on the head-up display: the button of their list, the bar, and the cards. It comes with the missions.
class MissionHeaderUIView final : public Component {
 public:
  INJECT(MissionHeaderUIView, (const MissionSystemAccessor& missions, IUICanvasManager& canvases,
                               const CanvasUIsAccessor& screens, SignalBus& signals)) {
    missions_ = &missions;
    canvases_ = &canvases;
    screens_ = &screens;
    signals_ = &signals;
  }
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
};

FIELDS(MissionHeaderUIView, way_, missionProgressControl_, cards_)
METHODS(MissionHeaderUIView, OpenList)

void MissionHeaderUIView::started() {
  cards_->Follow();
  if (missions_->MissionsEnabled()) return ShowWay();
  listening_ += signals_->on<MissionSystemEnabled>([this] {
    PopIn(*way_, 0.3);
    ShowWay();
  });
}

void MissionHeaderUIView::ShowWay() {
  way_->setActive(missions_->TotalNumOfOverridenMissions() > 0);
  missionProgressControl_->Show(0);
  auto advance = [this] { missionProgressControl_->Show(0.6); };
  listening_ += signals_->on<MissionSkeletonCompleted>(advance);
  listening_ += signals_->on<WorldCompleteRewardClaimed>(advance);
}

}  // namespace ladle::world::inline ui
