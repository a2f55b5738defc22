/*
 * Binds the listeners and wrappers of analytics, one pair for the universe and one for a world,
 * where the system that reports balances is added. The bindings start with their container, and
 * the order decides who goes first.
 */
#include "game/online/analytics/analytics_installers.hpp"

#include "engine/scene/scene_installer.hpp"
#include "game/online/analytics/analytics_currency_updater_system.hpp"
#include "game/online/analytics/universe_analytics_listener.hpp"
#include "game/online/analytics/world_analytics_listener.hpp"

namespace ladle {

/// Others report as they begin: what was finished while the player was away, for one.
constexpr int beforeAllOthers = -100;

void universe::UniverseAnalyticsInstaller::Install(Container& container) {
  container.bind<RestaurantUniverseAnalyticsListener>().asInterfaces().atStart();
  container.bind<zeph::UniverseAnalyticsWrapper>().asInterfaces().atStart().order(beforeAllOthers);
}

namespace world::inline installers {

// It needs no header, as a world's scene brings it in by its description.
class WorldAnalyticsInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    // The balances go as early as the wrapper, so that analytics has them before the others
    // report.
    container.bind<AnalyticsCurrencyUpdaterSystem>().asInterfaces().atStart().order(beforeAllOthers);
    container.bind<RestaurantWorldAnalyticsListener>().asInterfaces().atStart();
    container.bind<zeph::WorldAnalyticsWrapper>().asInterfaces().atStart().order(beforeAllOthers);
  }

 private:
  DESCRIBED(WorldAnalyticsInstaller);
};

FIELDS(WorldAnalyticsInstaller)

}  // namespace world::inline installers
}  // namespace ladle
