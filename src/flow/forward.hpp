#pragma once

/// The names of the flow library, for headers that need no more than that.
namespace ladle::zeph {

inline namespace event_trigger {
struct EventTrigger;
class EventTriggerFollower;
}  // namespace event_trigger

inline namespace flow {
class BaseNode;
class Blackboard;
class DataStoreAccessor;
class FlowGraph;
class FlowGraphAsset;
struct FlowGraphData;
class FlowGraphLoader;
class FlowGraphManager;
class FlowGraphQueueContext;
class GraphBuilder;
class GraphRunner;
class IFlowNode;
class SOVariableBase;
class SOVariables;
}  // namespace flow

}  // namespace ladle::zeph
