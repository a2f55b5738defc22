#include "game/presentation/cells/unlock_countdown.hpp"

#include <algorithm>

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/world_core/interfaces/event_timeline.hpp"

namespace ladle::world::inline ui {

FIELDS(UnlockCountdown, text_)

bool UnlockCountdown::Follow(UnlockType type, const std::string& identifier) {
  bool isOnItsWay = timers_->IsRunning(type, identifier);
  counting_ = {};
  object().setActive(isOnItsWay);
  if (!isOnItsWay) return false;
  counting_ = timers_->GetTracker(type, identifier)->BindToRemainingTime([this](Utc::duration left) {
    text_->setText(times_->ConvertToStringAnchoredToMax(std::max<Utc::duration>(left, std::chrono::seconds(1)), 2));
  });
  return true;
}

}  // namespace ladle::world::inline ui
