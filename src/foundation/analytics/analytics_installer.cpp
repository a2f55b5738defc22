/*
 * Binds the adapter and the manager to their interfaces, so that other code can ask for either
 * without naming the concrete class, and marks the manager with atStart.
 */
#include "foundation/analytics/analytics_installer.hpp"

#include "foundation/analytics/analytics_adapter.hpp"
#include "foundation/analytics/analytics_manager.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/clock.hpp"
#include "services/analytics/analytics_service.hpp"

namespace ladle::zeph::inline analytics {

void ZephAnalyticsInstaller::Install(Container& container) {
  container.bind<CloudAnalyticsAdapter>().as<IAnalyticsAdapter>();
  container.bind<AnalyticsManager>().as<IAnalyticsManager>().atStart();
}

}  // namespace ladle::zeph::inline analytics
