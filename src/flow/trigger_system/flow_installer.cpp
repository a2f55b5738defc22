/*
 * Binds the parts that keep variables, load and run graphs, queue them and start them at signals.
 * Single objects and factories are bound side by side, and constructors receive them from the
 * container.
 */
#include "flow/trigger_system/flow_installer.hpp"

#include "flow/graphs/flow_graph_injector.hpp"
#include "flow/trigger_system/flow_graph_loader.hpp"
#include "flow/trigger_system/flow_graph_manager.hpp"
#include "flow/trigger_system/flow_graph_queue_context.hpp"
#include "flow/trigger_system/flow_graph_trigger_system.hpp"
#include "flow/variables/data_store.hpp"
#include "flow/variables/so_variable.hpp"

namespace ladle::zeph::inline flow {

FIELDS(ZephFlowInstaller)

void ZephFlowInstaller::Install(Container& container) {
  // One that is already there is used as it is, so its values are shared and not started afresh.
  if (!container.has<SOVariables>()) container.bind<SOVariables>();
  container.bind<SOVariableDataStore>();
  // Bound under both types: FlowGraphQueue asks for the persistent store itself, while
  // DataStoreAccessor collects stores by their base type.
  container.bind<PersistentSOVariableDataStore>().as<SOVariableDataStore, PersistentSOVariableDataStore>();
  container.bind<DataStoreAccessor>().atStart();

  container.bind<FlowGraphInjector>().andInterfaces().atStart();
  container.bindFactory<GraphRunner>();
  container.bind<FlowGraphLoader>().andInterfaces().atStart();
  container.bind<FlowGraphManager>().atStart();
  container.bind<FlowGraphQueueContext>().andInterfaces().atStart();
  // A factory, since each queue takes an identifier of its own; followers likewise take their
  // trigger.
  container.bindFactory<FlowGraphQueue>();
  container.bind<FlowGraphTriggerSystem>().asInterfaces().atStart();
  container.bindFactory<FlowGraphTriggerFollower>();
}

}  // namespace ladle::zeph::inline flow
