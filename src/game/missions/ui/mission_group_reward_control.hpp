#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/missions/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

class CurrencyRewardVisualizer;

/// What a group of missions gives as a whole, with the button that claims it once all of them are claimed.
class MissionGroupRewardControl final : public Component {
 public:
  /// It is not there for none, nor for a group that has nothing to claim.
  void Activate(MissionGroupAccessor* group);
  void Deactivate() { following_.end(); }

 private:
  DESCRIBED(MissionGroupRewardControl);
  void SetClaimButtonState(bool canClaim);

  std::vector<Ref<CurrencyRewardVisualizer>> rewardElements_;
  Ref<Object> claimButton_;
  Ref<Label> caption_;
  std::string openKey_, doneKey_;
  Subscription following_;
};

}  // namespace ladle::world::inline ui
