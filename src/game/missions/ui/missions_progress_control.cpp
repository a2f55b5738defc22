/*
 * Works out which goal the completed missions count towards and shows it as numbers, a bar and a
 * matching picture. Follow draws once without a glide, then again at each completed mission and
 * when the world's reward is claimed. Show computes everything afresh from the accessors, so it
 * can be called at any time and keeps no count of its own.
 */
#include "game/missions/ui/missions_progress_control.hpp"

#include <algorithm>
#include <cmath>

#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(MissionsProgressControl, fillBar_, countText_, titleText_, button_, nextWorldObject_, chestObject_, doneObject_,
       nextWorldIcon_, coveredShare_, keepsChest_)

void MissionsProgressControl::Follow(Subscriptions& listening) {
  Show(0);
  auto advance = [this] { Show(0.6); };
  listening += signals_->on<MissionSkeletonCompleted>(advance);
  listening += signals_->on<WorldCompleteRewardClaimed>(advance);
}

void MissionsProgressControl::Show(double seconds) {
  const bool hasNextWorld = worlds_->HasWorld(worlds_->CurrentWorld()) && worlds_->NextWorldExists();
  // Without a next world this is 0, which makes the bar count towards the chest from the start.
  const int forNextWorld = hasNextWorld ? missions_->UnlockNextWorldMissionAmount() : 0;
  const int completed = missions_->CompletedMissionCount(), all = missions_->TotalNumOfOverridenMissions();
  const bool leadsToNextWorld = completed < forNextWorld;
  // With 20 for the next world and 50 in all, 12 completed show as 12/20 and 26 as 6/30. If the
  // next world needs all 50, the count stays at 50/50 instead of starting anew with nothing left
  // to do.
  const int from = leadsToNextWorld || forNextWorld >= all ? 0 : forNextWorld;
  const int total = (leadsToNextWorld ? forNextWorld : all) - from, done = std::min(completed - from, total);

  countText_->setText(toText(done) + "/" + toText(total));
  // With 0.2 covered, 6 of 30 fills the bar to 0.2 + 0.8 * 0.2 = 0.36, so none of the progress is
  // hidden. A total of 0 counts as full.
  const float share = std::lerp(coveredShare_, 1.f, total > 0 ? float(done) / float(total) : 1);
  fillBar_->glideTo(share, share < fillBar_->share() ? 0 : seconds);  // a new goal's bar does not run backwards
  if (leadsToNextWorld) nextWorldIcon_->SetIcon(worlds_->GetNextWorld().iconAddress);
  if (titleText_ && leadsToNextWorld)
    titleText_->setKey("Common/nextWorld", {}, {{"world", WorldNameKey(worlds_->GetNextWorld())}});
  else if (titleText_)
    titleText_->setKey("Common/grandPrize");
  nextWorldObject_->setActive(leadsToNextWorld);
  chestObject_->setActive(!leadsToNextWorld && (keepsChest_ || !missions_->IsAllMissionsCompleted()));
  if (doneObject_) doneObject_->setActive(missions_->IsWorldCompleteRewardClaimed());
  if (button_) button_->setInteractable(!missions_->IsWorldCompleteRewardClaimed());
}

}  // namespace ladle::world::inline ui
