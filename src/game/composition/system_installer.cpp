/*
 * Binds the systems that run a world, from saving and customers to rewards and unlocks. All but
 * the console are bound with atStart, and the sequence of the lines counts, except where order()
 * gives a number. Data from outside reaches this installer in two ways: saving_ goes on to
 * DataSaveSystem, and session_ decides about the console.
 */
#include "game/composition/world_installers.hpp"
#include "game/data/session_info.hpp"
#include "game/economy/price_override_manager.hpp"
#include "game/economy/rewards/offline_earning_system.hpp"
#include "game/economy/rewards/progress_systems.hpp"
#include "game/economy/rewards/recipe_threshold_reward_system.hpp"
#include "game/economy/rewards/restaurant_manager_system.hpp"
#include "game/economy/service/customer_satisfaction_system.hpp"
#include "game/economy/service/customer_spawn_loop_system.hpp"
#include "game/economy/service/menu_deck.hpp"
#include "game/economy/service/stock_generation_system.hpp"
#include "game/economy/unlocks/unlock_timer_systems.hpp"
#include "game/world_core/access_rules.hpp"
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/daylight/day_night_tint.hpp"
#include "game/world_core/saving/application_state_data_saver.hpp"
#include "game/world_core/saving/data_save_system.hpp"
#include "game/world_core/timelines/timeline_system.hpp"

namespace ladle::world {

// Only saving_ is listed; session_ is no setting and comes by way of WANTS.
FIELDS(SystemInstaller, saving_)

void SystemInstaller::Install(Container& container) {
  container.bind<ApplicationStateDataSaver>().atStart();
  // The lines with onlyFor(SystemAccessLimiter) tie a system to that rule; those without it are
  // bound unconditionally.
  container.bind<RestaurantManagerSystem>().andInterfaces().atStart().onlyFor(SystemAccessLimiter);
  // Shares order -1 with OfflineEarningSystem, so between these two the number does not decide.
  container.bind<CustomerSpawnLoopSystem>().andInterfaces().atStart().order(-1);
  container.bind<StockGenerationSystem>().asInterfaces().atStart().onlyFor(SystemAccessLimiter);
  container.bind<OfflineEarningSystem>().andInterfaces().atStart().onlyFor(SystemAccessLimiter).order(-1);
  container.bind<TimelineSystem>().asInterfaces().atStart();
  container.bind<LevelSystem>().atStart().onlyFor(SystemAccessLimiter);
  container.bind<DataSaveSystem>().given(saving_).asInterfaces().atStart();
  container.bind<UnlockSaverSystem>().asInterfaces().atStart();
  container.bind<UnlockRealizerSystem>().atStart();
  // Has the lowest order in this installer, -5 against -1 for the two others that name one, so its
  // place in the list is not what counts.
  container.bind<PersistentTimelineEventRealizerSystem>().asInterfaces().atStart().order(-5);
  container.bind<XPEarningSystem>().atStart();
  container.bind<MenuDeckSystem>().andInterfaces().atStart();
  container.bind<RecipeThresholdRewardSystem>().andInterfaces().atStart().onlyFor(SystemAccessLimiter);
  container.bind<StarSystem>().andInterfaces().atStart().onlyFor(SystemAccessLimiter);
  container.bind<WorldActiveStateSystem>().atStart().onlyFor(SystemAccessLimiter);
  container.bind<PriceOverrideManager>().asInterfaces().atStart();
  container.bind<CustomerSatisfactionSystem>().andInterfaces().atStart();
  // The session is optional: without one the console is bound, with one only if it is no customer
  // release.
  if (!session_ || !session_->IsCustomerRelease()) container.bind<GameConsole>();
}

}  // namespace ladle::world
