/*
 * Turns signals into runs of graphs. The system makes a follower for each trigger, and the
 * follower subscribes to the trigger's signal. At a match it loads the target graphs one by one
 * and passes them to the manager, which runs a graph directly or, if its data names a queue,
 * enqueues it. Trigger lists spread over several files can be merged into one beforehand.
 */
#include "flow/trigger_system/flow_graph_trigger_system.hpp"

#include "engine/content/content.hpp"
#include "flow/trigger_system/flow_graph_loader.hpp"
#include "flow/trigger_system/flow_graph_manager.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle::zeph::inline flow {

FlowGraphTriggerFollower::FlowGraphTriggerFollower(FlowGraphTrigger trigger, SignalBus& bus, FlowGraphManager& manager,
                                                   FlowGraphLoader& loader,
                                                   std::vector<IFlowGraphTriggerFilter*> filters)
    : trigger_(std::move(trigger)), manager_(manager), loader_(loader) {
  // Filters are asked once, here. A single refusal leaves following_ empty, so the follower exists
  // but hears nothing.
  for (IFlowGraphTriggerFilter* filter : filters)
    if (!filter->ApplyFilter(trigger_)) return;
  // The signal is copied because StartGraphs can outlast this callback, which has it only by
  // reference.
  following_ = trigger_.Follow(bus, [this](const AnySignal& signal) { StartGraphs(signal.copy()).forget(); });
}

// The subscription ends first, so no new start can begin once the token has been cancelled.
void FlowGraphTriggerFollower::Dispose() {
  following_.end();
  disposal_.cancel();
}

Task<> FlowGraphTriggerFollower::StartGraphs(Value signal) {
  const CancelToken token = disposal_.token();
  if (isStarting_) co_await nextFrame(token);  // a graph that fires its own signal would never return
  // Graphs are loaded in the listed order, each after the one before it was handed over.
  for (const std::string& identifier : trigger_.targetGraphs) {
    FlowGraphLoader::Loaded data = co_await loader_.GetFlowGraph(identifier, token);
    if (!data) co_return;
    FlowGraphStart start{.eventFields = trigger_.PropertyNames(), .eventData = signal, .worldId = trigger_.worldId};
    // Set only during the hand-over, in which a graph may already run its first nodes. If they
    // fire this trigger's signal, the nested call finds the flag set and waits a frame. No
    // co_await lies within its scope, so a slow load does not delay other signals.
    While starting(isStarting_);
    if (data->queueIdentifier.empty())
      manager_.ExecuteFlowGraph(token, data, std::move(start)).forget();
    else
      manager_.EnqueueFlowGraph(token, data, std::move(start)).forget();
  }
}

void FlowGraphTriggerSystem::Initialize() {
  if (!data_) return;
  for (const FlowGraphTrigger& trigger : data_->graphTriggers) {
    try {
      followers_.push_back(makeFollower_(trigger));
    } catch (const std::exception&) {
      logger_.E("The trigger on " + trigger.eventType + " cannot be followed", {}, std::current_exception());
    }
  }
}

void FlowGraphTriggerSystem::Dispose() {
  for (auto& follower : followers_) follower->Dispose();
}

// Files that give no trigger data are passed over. Nothing is merged by content, so a trigger that
// stands in two files is in the result twice.
FlowGraphTriggerData GatherFlowGraphTriggers(Content& content, std::string_view folder) {
  FlowGraphTriggerData all;
  for (const std::string& address : content.list(folder))
    if (auto file = content.get<FlowGraphTriggerData>(address))
      all.graphTriggers.insert(all.graphTriggers.end(), file->graphTriggers.begin(), file->graphTriggers.end());
  return all;
}

}  // namespace ladle::zeph::inline flow
