/*
 * Gives the screens that show the worlds their common opening and closing. Opening takes the
 * cover, reports the unlocked worlds to analytics and then calls the derived screen's OnShown.
 * Inject has to come first, because opening relies on the accessor and the cover that it sets.
 */
#include "game/world_map/ui/worlds_screen.hpp"

#include "foundation/analytics/vocabulary.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

using namespace zeph::analytics;

FIELDS_OF(WorldsScreen, CanvasUI)

std::string WorldNameKey(const WorldUnlockAccessor& worlds, const std::string& world) {
  return world::WorldNameKey(Require(worlds.GetAllWorlds(), world));
}

void WorldsScreen::Inject(WorldUnlockAccessor& worlds, ITimeline& timeline, WorldPassage& passage) {
  worlds_ = &worlds;
  cover_ = RestaurantCover(timeline);
  passage_ = &passage;
}

void WorldsScreen::OnUIOpened(const SagaMapContextData&) {
  cover_.Open();
  std::string unlocked;
  // Each name is followed by a space, so unlocked worlds "a" and "b" are reported as "a b ".
  for (const WorldInfo& world : worlds_->GetAllWorlds())
    if (worlds_->IsWorldUnlocked(world.identifier)) unlocked += world.identifier + " ";
  Signals().fire(UIOpenAnalyticsEvent{JoinEventName(EventCategory::Visual, EventSubCategory::Open, EventName::WorldsUI),
                                      "Footer", unlocked, ScreenSequenceID()});
  OnShown();
}

void WorldsScreen::OnUIClosed(bool) {
  // OnHidden runs once per opening: a close without an open cover ends here.
  if (!cover_.IsOpen()) return;
  cover_.Close();
  OnHidden();
}

}  // namespace ladle::world::inline ui
