/*
 * Puts the data of the chosen world into the container for the installers and classes that need
 * it. Inject has to run before Install, since it stores the world, the identity and the content
 * that Install reads, and any of the three may be null. The limiters attached to the bindings
 * decide who may receive which data.
 */
#include "flow/trigger_system/flow_graph_trigger_system.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/composition/world_installers.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/access_rules.hpp"
#include "game/world_core/flow_graph_world_filter.hpp"
#include "game/world_core/interfaces/world_manager.hpp"

namespace ladle::world {

FIELDS(DataInstaller, flowGraphTriggerData_)

void DataInstaller::Inject(universe::IWorldManager* world, Named<std::string*, "RegistratorGlobalIdentity"> identity,
                           Content* content) {
  content_ = content;
  world_ = world;
  identity_ = identity;
}

void DataInstaller::Install(Container& container) {
  // Comes before the check for a world, so the identity is set even where no world is given and no
  // data is bound.
  if (identity_) zeph::Registrator::ActiveGlobalIdentity = *identity_;
  if (!world_) return;

  auto& data = world_->Data();
  container.bindInstance(*data.EconomicData).onlyFor(EconomicDataLimiter);
  container.bindInstance(*data.MissionData).onlyFor(EconomicDataLimiter);
  container.bindInstance(*data.UniverseData);
  container.bindInstance(*data.VisualData).onlyFor(VisualDataLimiter);
  // The same object is bound twice, as writable and as const, each with its own limiter. A class
  // that asks for the const type cannot change the state through it.
  container.bindInstance(*data.StateData).onlyFor(ReadWriteStateDataLimiter);
  container.bindInstance<const PersistentStateData>(*data.StateData).onlyFor(ReadOnlyStateDataLimiter);
  container.bindInstance(*data.UniverseStateData).onlyFor(ReadWriteStateDataLimiter);
  // Reading the universe's state has no limiter, while writing it has one.
  container.bindInstance<const PersistentUniverseStateData>(*data.UniverseStateData);
  container.bindInstance(world_->DataSaver());
  if (content_) container.bindValue({}, zeph::GatherFlowGraphTriggers(*content_, flowGraphTriggerData_));
  container.bind<FlowGraphWorldFilter>().asInterfaces().atStart();
}

}  // namespace ladle::world
