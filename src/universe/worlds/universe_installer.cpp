#include "universe/worlds/universe_installer.hpp"

#include "data/saves/world_bound_data_saver.hpp"
#include "foundation/scenes/application_event_listener.hpp"
#include "kernel/signals.hpp"
#include "universe/universe_events.hpp"
#include "universe/worlds/universe_manager.hpp"
#include "world_core/timelines/timeline_installers.hpp"

namespace ladle::universe {
void UniverseInstaller::Install(Container& container) {
  container.signals().declare<RewardAppliedEvent, RewardConsumedEvent>(Audience::Optional);
  container.install<zeph::WorldApplicationEventListenerInstaller>();
  container.bindFactory<WorldBoundDataSaver, IWorldBoundDataSaver>();
  container.install<world::UniversalTimersInstaller>();
  container.bindFactory<WorldManager>();
  container.bind<UniverseManager>().andInterfaces().atStart();
}

}  // namespace ladle::universe
