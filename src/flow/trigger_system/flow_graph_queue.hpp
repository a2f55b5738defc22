#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "flow/interfaces/flow_graph_trigger_filter.hpp"
#include "flow/trigger_system/flow_graph_data.hpp"
#include "flow/variables/data_store.hpp"
#include "foundation/diagnostics/system_tracker.hpp"
#include "foundation/tasks/async_task_queue.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::zeph::inline flow {

/// Runs graphs one after another, and keeps each run in the preferences from when it is enqueued until it has ended,
/// with the step that it began last. A run that a session leaves unfinished, or whose step was cancelled, is
/// resumed at that step in the next session. A run that has failed is over, and one that is meant for another world
/// stays stored until that world is open.
class FlowGraphQueue final : public Lifetime, public ITrackableSystem {
 public:
  using Factory = ladle::Factory<FlowGraphQueue, std::string>;

  INJECTED(FlowGraphQueue,
           (std::string queueId, Owned<AsyncTaskQueue> tasks, FlowGraphLoader& loader, FlowGraphManager& manager,
            Preferences& preferences, PersistentSOVariableDataStore& variables,
            std::vector<IFlowGraphTriggerFilter*> filters, IZephLogger& logger));
  ~FlowGraphQueue() override;

  const std::string& QueueId() const { return queueId_; }
  std::string QueueKey() const { return "FlowGraphQueueKey_" + queueId_; }
  /// The identifier of the one that runs; empty when none does.
  const std::string& ActiveFlowGraph() const { return activeFlowGraph_; }

  /// Takes up the stored runs, a second from now. Until then nothing runs and nothing is written. A record that cannot
  /// be read is dropped alone; when their graphs cannot be had in time, the runs stay stored for the next session.
  Task<> AsyncInitialize();
  Task<> WaitForInitialization(CancelToken token);

  /// Ends when the run has, also in failure. The token ends the wait, but not a run that has been enqueued.
  Task<> EnqueueFlowGraph(std::string identifier, FlowGraphStart start, CancelToken token);

  UnitSystemData GetSystemData() override;
  /// Stops all runs, and leaves what is stored as it is.
  void Dispose();

 private:
  struct QueuedFlowGraphData;
  using Record = std::shared_ptr<QueuedFlowGraphData>;

  std::vector<Record> ReadStoredRuns(const std::string& stored) const;
  std::vector<Record> RunsOfThisWorld() const;
  Task<bool> LoadGraphsOfStoredRuns();
  Completion<> Schedule(const Record& record);
  Task<> ExecuteFlowGraph(CancelToken token, Record record);
  void NoteCheckpoint(QueuedFlowGraphData& record, IFlowNode& node);
  void NoteProgress();
  void UpdatePrefs();

  std::string queueId_;
  Owned<AsyncTaskQueue> tasks_;
  FlowGraphLoader& loader_;
  FlowGraphManager& manager_;
  Preferences& preferences_;
  PersistentSOVariableDataStore& variables_;
  std::vector<IFlowGraphTriggerFilter*> filters_;
  IZephLogger& logger_;
  std::vector<Record> records_;  // the oldest first
  Completion<> initialized_;
  CancelSource disposal_;
  std::string activeFlowGraph_;
};

}  // namespace ladle::zeph::inline flow
