/*
 * Binds the price override manager under the interfaces it implements, marked to begin at the
 * start.
 */
#include "economy/price_override_manager.hpp"
#include "world_core/installers/access_rules.hpp"
#include "world_core/installers/world_installers.hpp"

namespace ladle::world {

FIELDS(SystemInstaller)

void SystemInstaller::Install(Container& container) {
  container.bind<PriceOverrideManager>().asInterfaces().atStart();
}

}  // namespace ladle::world
