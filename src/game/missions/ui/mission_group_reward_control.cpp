/*
 * Shows the reward of one group and keeps its claim button in step with the group. Activate ends
 * the former registration, fills the elements, sets the button from the present state, and then
 * leaves later changes to the callback.
 */
#include "game/missions/ui/mission_group_reward_control.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/data/persistent_mission_data.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/presentation/cells/reward_cells.hpp"
#include "game/presentation/panels/pop.hpp"

namespace ladle::world::inline ui {

FIELDS(MissionGroupRewardControl, rewardElements_, claimButton_, caption_, openKey_, doneKey_)

void MissionGroupRewardControl::Activate(MissionGroupAccessor* group) {
  Deactivate();
  // A group without a reward is claimed all the same, or the next would never come.
  object().setActive(group && !group->IsFinalGroup());
  if (!object().isOn()) return;

  const auto& values = group->GroupReward().currencyReward;
  // Goes by the elements, not the values: with three elements and two values the third stays off,
  // and a fourth value would not be shown.
  for (std::size_t i = 0; i < rewardElements_.size(); ++i) {
    Object& slot = rewardElements_[i]->object();
    slot.setActive(false);
    if (i >= values.size()) continue;
    rewardElements_[i]->SetCurrencyValue(values[i]);
    PopIn(slot, 0.3);
  }
  SetClaimButtonState(group->AllMissionsAreCompleted());
  following_ = group->RegisterToCompletableState([this](bool canClaim) { SetClaimButtonState(canClaim); });
}

void MissionGroupRewardControl::SetClaimButtonState(bool canClaim) {
  caption_->setKey(canClaim ? doneKey_ : openKey_);
  // The button is absent and not merely disabled until the group can be claimed.
  if (canClaim)
    PopIn(*claimButton_, 0.4);
  else
    claimButton_->setActive(false);
}

}  // namespace ladle::world::inline ui
