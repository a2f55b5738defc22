#pragma once
#include <string_view>
#include <vector>

#include "engine/forward.hpp"
#include "flow/forward.hpp"
#include "flow/interfaces/flow_graph_trigger_filter.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline flow {

/// Starts a trigger's graphs at each signal that meets it, unless a filter of its container is against the trigger.
class FlowGraphTriggerFollower final : public Lifetime, public IDisposable {
 public:
  using Factory = ladle::Factory<FlowGraphTriggerFollower, FlowGraphTrigger>;

  /// Throws std::logic_error when the bus has no such signal.
  INJECTED(FlowGraphTriggerFollower, (FlowGraphTrigger trigger, SignalBus& bus, FlowGraphManager& manager,
                                      FlowGraphLoader& loader, std::vector<IFlowGraphTriggerFilter*> filters));
  /// Also ends the runs that it has started outside of queues.
  void Dispose() override;

 private:
  Task<> StartGraphs(Value signal);

  FlowGraphTrigger trigger_;
  FlowGraphManager& manager_;
  FlowGraphLoader& loader_;
  CancelSource disposal_;
  Subscription following_;
  bool isStarting_ = false;
};

/// Has a follower for each trigger of its container. A trigger that cannot be followed is logged, and left out alone.
class FlowGraphTriggerSystem final : public IInitializable, public IDisposable {
 public:
  INJECTED(FlowGraphTriggerSystem,
           (const FlowGraphTriggerData* data, FlowGraphTriggerFollower::Factory makeFollower, IZephLogger& logger))
      : data_(data), makeFollower_(makeFollower), logger_(logger) {}
  void Initialize() override;
  void Dispose() override;

 private:
  const FlowGraphTriggerData* data_;
  FlowGraphTriggerFollower::Factory makeFollower_;
  IZephLogger& logger_;
  std::vector<Owned<FlowGraphTriggerFollower>> followers_;
};

/// The triggers of all files in a folder, in the order of their names.
FlowGraphTriggerData GatherFlowGraphTriggers(Content& content, std::string_view folder);

}  // namespace ladle::zeph::inline flow
