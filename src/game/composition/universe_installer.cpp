#include "game/composition/universe_installer.hpp"

#include "foundation/scenes/application_event_listener.hpp"
#include "game/data/saves/world_bound_data_saver.hpp"
#include "game/online/advertising/ad_installer.hpp"
#include "game/startup/localisation/localization_installers.hpp"
#include "game/universe/universe_manager.hpp"
#include "game/world_core/events/universe_event_installer.hpp"
#include "game/world_core/timelines/timeline_installers.hpp"

namespace ladle::universe {
void UniverseInstaller::Install(Container& container) {
  container.install<UniverseEventInstaller>();
  container.install<zeph::WorldApplicationEventListenerInstaller>();
  container.install<LocalizationInstaller>();
  container.install<AdInstaller>();
  container.bindFactory<WorldBoundDataSaver, IWorldBoundDataSaver>();
  container.install<world::UniversalTimersInstaller>();
  container.bindFactory<WorldManager>();
  container.bind<UniverseManager>().andInterfaces().atStart();
}

}  // namespace ladle::universe
