/*
 * Shows how long a recipe's unlock timer still has to run, and hides its object when no time is
 * left. Inject has to come before Follow.
 */
#include "game/screens/recipes/recipe_timer_ui.hpp"

#include <algorithm>

#include "engine/scene/object.hpp"
#include "engine/ui/label.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/world_core/interfaces/event_timeline.hpp"
#include "game/world_core/unlockable_event_key.hpp"

namespace ladle::world::inline ui {

FIELDS(RecipeTimerUI, text_)

void RecipeTimerUI::Inject(const UnlockTimerAccessor& timers, const zeph::LocalizedTimeSpanToStringConverter& times) {
  timers_ = &timers;
  times_ = &times;
}

bool RecipeTimerUI::Follow(const std::string& recipe) {
  auto tracker = timers_->GetTracker(UnlockType::Recipe, recipe);
  bool isOnItsWay = tracker->SecondsLeft() > 0;
  // Dropped on both paths, so that a countdown bound for an earlier recipe does not go on after
  // the switch.
  counting_ = {};
  object().setActive(isOnItsWay);
  if (!isOnItsWay) return false;
  counting_ = tracker->BindToRemainingTime([this](Utc::duration left) {
    // A remainder below one second, or none, still reads as one.
    text_->setText(times_->ConvertToStringAnchoredToMax(std::max<Utc::duration>(left, std::chrono::seconds(1)), 2));
  });
  return true;
}

}  // namespace ladle::world::inline ui
