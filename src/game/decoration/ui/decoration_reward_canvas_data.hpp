#pragma once
#include <string>

namespace ladle::world::inline ui {

struct DecorationRewardCanvasData {
  bool IsClaimState = false;  // the reward is due; otherwise the popup only tells of it
  int RewardAmount = 0;       // gems

  std::string OpenType() const { return IsClaimState ? "DecorationRewardEvent" : "Button"; }
};

}  // namespace ladle::world::inline ui
