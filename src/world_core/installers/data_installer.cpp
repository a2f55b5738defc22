/*
 * Offers the data blocks of a world to the container, most of them behind a limiter from the
 * access rules. Inject has to run before Install, which works with the two pointers kept there.
 */
#include "data/economic_data.hpp"
#include "data/mission_data.hpp"
#include "data/persistent_state_data.hpp"
#include "data/persistent_universe_state_data.hpp"
#include "data/saves/data_saver.hpp"
#include "data/universe_data.hpp"
#include "data/visual_data.hpp"
#include "foundation/scenes/registrator.hpp"
#include "universe/world_manager.hpp"
#include "world_core/graph_support.hpp"
#include "world_core/installers/access_rules.hpp"
#include "world_core/installers/world_installers.hpp"

namespace ladle::world {

FIELDS(DataInstaller)

void DataInstaller::Inject(universe::IWorldManager* world, Named<std::string*, "RegistratorGlobalIdentity"> identity) {
  world_ = world;
  identity_ = identity;
}

void DataInstaller::Install(Container& container) {
  // The identity is set before the world is looked at, so it takes effect even when there is no
  // world and nothing gets bound.
  if (identity_) zeph::Registrator::ActiveGlobalIdentity = *identity_;
  if (!world_) return;

  auto& data = world_->Data();
  container.bindInstance(*data.EconomicData).onlyFor(EconomicDataLimiter);
  container.bindInstance(*data.MissionData).onlyFor(EconomicDataLimiter);
  container.bindInstance(*data.UniverseData);
  container.bindInstance(*data.VisualData).onlyFor(VisualDataLimiter);
  container.bindInstance(*data.StateData).onlyFor(ReadWriteStateDataLimiter);
  // The same block as above, bound again under its const type: readers and writers pass different
  // limiters but see one state.
  container.bindInstance<const PersistentStateData>(*data.StateData).onlyFor(ReadOnlyStateDataLimiter);
  container.bindInstance(*data.UniverseStateData).onlyFor(ReadWriteStateDataLimiter);
  container.bindInstance<const PersistentUniverseStateData>(*data.UniverseStateData);
  container.bindInstance(world_->DataSaver());
  container.bind<FlowGraphWorldFilter>().asInterfaces().atStart();
}

}  // namespace ladle::world
