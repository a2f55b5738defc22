#include "game/presentation/widgets/hold_repeater.hpp"

#include <algorithm>

#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(HoldRepeater, delay_, period_, shortestPeriod_, quickening_)

void HoldRepeater::created() {
  if (auto* button = object().get<Button>()) listening_ = button->held().add([this](bool isHeld) { OnHeld(isHeld); });
}

void HoldRepeater::OnHeld(bool isHeld) {
  std::exchange(holding_, {}).cancel();
  hasRepeated_ = false;
  if (isHeld) Repeat(holding_.token()).forget();
}

Task<> HoldRepeater::Repeat(CancelToken token) {
  float wait = delay_, period = period_;
  while (co_await seconds(wait, token).quietly()) {
    hasRepeated_ = true;
    repeated_();
    wait = std::exchange(period, std::max(period * quickening_, shortestPeriod_));
  }
}

}  // namespace ladle::world::inline ui
