/*
 * Runs graphs one after another and keeps the unfinished ones in the preferences, so that they can
 * resume in the next session. AsyncInitialize must run first: it reads the stored runs, waits for
 * their graphs and schedules them, and until then EnqueueFlowGraph holds new runs back. records_
 * is the list of unfinished runs, and UpdatePrefs writes it out whole after each change. While a
 * graph runs, NoteCheckpoint moves its record forward step by step; when it ends, ExecuteFlowGraph
 * removes the record.
 */
#include "flow/trigger_system/flow_graph_queue.hpp"

#include <algorithm>

#include "engine/device/preferences.hpp"
#include "flow/graphs/flow_graph.hpp"
#include "flow/trigger_system/flow_graph_loader.hpp"
#include "flow/trigger_system/flow_graph_manager.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"
#include "kernel/json.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline flow {
namespace {

constexpr char separator = '@';
constexpr double secondsBeforeRestore = 1, secondsForLoading = 10;

}  // namespace

/// One run as it is stored.
struct FlowGraphQueue::QueuedFlowGraphData {
  std::string identifier;
  std::string type, data;  // of its signal: the full name, and the JSON text
  std::vector<std::string> eventFields;
  Checkpoint checkpointGuidList;
  std::string checkpointContext;
  std::string worldId;  // written only where there is one

  Value eventData{};
  bool isResuming = true;  // until it has reached a step at or beyond its checkpoint
  DESCRIBED_TEMPLATE(QueuedFlowGraphData, identifier, type, data, eventFields, checkpointGuidList, checkpointContext,
                     worldId);
};

FlowGraphQueue::FlowGraphQueue(std::string queueId, Owned<AsyncTaskQueue> tasks, FlowGraphLoader& loader,
                               FlowGraphManager& manager, Preferences& preferences,
                               PersistentSOVariableDataStore& variables, std::vector<IFlowGraphTriggerFilter*> filters,
                               IZephLogger& logger)
    : queueId_(std::move(queueId)),
      tasks_(std::move(tasks)),
      loader_(loader),
      manager_(manager),
      preferences_(preferences),
      variables_(variables),
      filters_(std::move(filters)),
      logger_(logger) {
  tasks_->Start();
}

FlowGraphQueue::~FlowGraphQueue() = default;

void FlowGraphQueue::Dispose() {
  // Comes before the kill, so that nothing the ending runs do can still change what is stored.
  disposal_.cancel();
  tasks_->Kill();
}

// Runs of the session before

Task<> FlowGraphQueue::AsyncInitialize() {
  co_await seconds(secondsBeforeRestore, disposal_.token());
  const std::string stored = preferences_.text(QueueKey());
  records_ = ReadStoredRuns(stored);
  const bool canResume = co_await LoadGraphsOfStoredRuns();
  // A disposal also makes the loading return false, and must not be reported as a time-out.
  disposal_.token().throwIfCancelled();
  if (!canResume) {
    logger_.E("Timed out after 10 seconds while waiting for unfinishedflow graphs from previous session to load: " +
              replaceAll(stored, {&separator, 1}, ", "));
  }
  // Writes the list back without the pieces that could not be read. Runs of other worlds are still
  // in it and stay stored.
  if (!stored.empty()) UpdatePrefs();
  if (canResume)
    for (const Record& record : RunsOfThisWorld()) Schedule(record);
  // Set after the stored runs are scheduled, so that new ones come behind them. It is set after a
  // time-out too: the old runs then stay stored but don't run in this session.
  initialized_.set();
}

std::vector<FlowGraphQueue::Record> FlowGraphQueue::ReadStoredRuns(const std::string& stored) const {
  std::vector<Record> records;
  if (stored.empty()) return records;
  for (std::string_view piece : split(stored, separator)) {
    auto record = std::make_shared<QueuedFlowGraphData>();
    try {
      if (JsonProblems problems = fromJson(*record, piece); !problems.empty()) throw JsonError(problems.front());
      // A type that is no longer known leaves eventData empty, and the run is dropped below with a
      // warning.
      if (findClass(record->type) && !record->data.empty())
        record->eventData = Value::fromText(record->type, record->data);
    } catch (const std::exception& failure) {
      const std::string text = std::string("FromJson Exception at FlowGraphQueue.AsyncInitialize : ") + failure.what();
      if (!piece.empty()) logger_.E(text, {}, std::make_exception_ptr(std::runtime_error(text)));
      logger_.W("Error deserializing QueuedFlowGraphData JSON", {}, std::current_exception());
      // A piece that fails is left out by itself; the others are still read.
      continue;
    }
    if (record->eventData)
      records.push_back(std::move(record));
    else
      logger_.W("Unable to resolve event data while deserializing QueuedFlowGraphData JSON");
  }
  return records;
}

std::vector<FlowGraphQueue::Record> FlowGraphQueue::RunsOfThisWorld() const {
  std::vector<Record> runs;
  for (const Record& record : records_) {
    FlowGraphTrigger trigger;
    trigger.worldId = record->worldId;
    // Every filter must accept the run; with no filters all runs pass.
    if (std::ranges::all_of(filters_, [&](auto* filter) { return filter->ApplyFilter(trigger); }))
      runs.push_back(record);
  }
  return runs;
}

/// Whether they have come in time.
Task<bool> FlowGraphQueue::LoadGraphsOfStoredRuns() {
  CancelSource patience{disposal_.token()};
  // One limit for all the graphs together, not for each. A graph that fails in time does not count
  // as late; ExecuteFlowGraph drops its run later.
  patience.cancelAfter(secondsForLoading);
  for (const Record& record : RunsOfThisWorld()) {
    co_await loader_.GetFlowGraph(record->identifier, patience.token()).endedBy(patience.token()).quietly();
    if (patience.isCancelled()) co_return false;
  }
  co_return true;
}

Task<> FlowGraphQueue::WaitForInitialization(CancelToken token) {
  CancelSource either{token, disposal_.token()};
  co_await initialized_.endedBy(either.token());
}

// Runs

Task<> FlowGraphQueue::EnqueueFlowGraph(std::string identifier, FlowGraphStart start, CancelToken token) {
  CancelSource either{token, disposal_.token()};
  co_await WaitForInitialization(token);
  either.token().throwIfCancelled();
  auto record = std::make_shared<QueuedFlowGraphData>(
      QueuedFlowGraphData{std::move(identifier), std::string(start.eventData.typeName()), start.eventData.text(),
                          std::move(start.eventFields), std::move(start.checkpoint), std::move(start.checkpointContext),
                          std::move(start.worldId), start.eventData});
  // Stored before it has its turn, so that a run which is still waiting survives a kill.
  records_.push_back(record);
  UpdatePrefs();
  co_await Schedule(record).endedBy(either.token());
}

Completion<> FlowGraphQueue::Schedule(const Record& record) {
  // The lambda shares the record, and the run gets its token from tasks_, not from the caller of
  // EnqueueFlowGraph.
  return tasks_->Enqueue([this, record](CancelToken token) { return ExecuteFlowGraph(std::move(token), record); });
}

/// The record goes in the very frame in which its run ends, so that no kill finds a last step that is done already.
Task<> FlowGraphQueue::ExecuteFlowGraph(CancelToken token, Record record) {
  FlowGraphLoader::Loaded data = co_await loader_.GetFlowGraph(record->identifier, token);
  if (data) {
    activeFlowGraph_ = record->identifier;
    FlowGraphStart start{record->eventFields, record->eventData, record->checkpointGuidList, record->checkpointContext};
    ExtraProcessor follow = [queue = Ref(*this), record](IFlowNode& node, NodeProcessorState state) {
      // Noted before the node runs, so a node that is cut short is run again on resuming. The
      // queue is checked because the processor may outlive it.
      if (queue && state == NodeProcessorState::Before) queue->NoteCheckpoint(*record, node);
    };
    auto result = co_await manager_.ExecuteFlowGraph(token, data, std::move(start), {}, std::move(follow)).quietly();
    activeFlowGraph_.clear();
    // A graph that failed by itself goes on to the removal below, or it would fail anew in each
    // session.
    if (!result || result->WasInterrupted()) co_return;  // it stays stored for the next session
  }
  // The loader also gives nullptr when a load was given up. Without this check a kill at that
  // moment would delete the run as if its graph did not exist.
  token.throwIfCancelled();
  std::erase(records_, record);
  NoteProgress();
}

void FlowGraphQueue::NoteCheckpoint(QueuedFlowGraphData& record, IFlowNode& node) {
  if (!dynamic_cast<FlowNode*>(&node)) return;
  // A run that resumes inside a sub-graph passes that graph's node first, and must not fall back to it.
  const Checkpoint& place = node.Blackboard().GuidStack;
  const Checkpoint& noted = record.checkpointGuidList;
  // With a, b, c noted, the steps a and a, b are shorter beginnings of it and are passed over; a,
  // b, c itself ends the resuming, and from then on even a is noted. A new run has nothing noted,
  // so its first step counts.
  const bool isOnItsWayBack =
      record.isResuming && place.size() < noted.size() && std::equal(place.begin(), place.end(), noted.begin());
  if (isOnItsWayBack) return;
  record.isResuming = false;
  record.checkpointGuidList = place;
  record.checkpointContext = node.FlowGraph().CheckpointContext();
  NoteProgress();
}

/// A step that is passed never runs again, so what it wrote cannot wait for the next save. In the other order a kill
/// between the two would make it write twice.
void FlowGraphQueue::NoteProgress() {
  if (disposal_.isCancelled()) return;
  UpdatePrefs();
  variables_.SaveChanges();
}

void FlowGraphQueue::UpdatePrefs() {
  if (disposal_.isCancelled()) return;
  std::vector<std::string> pieces;
  for (const Record& record : records_) {
    JsonNode json = JsonNode::parse(toJson(*record));
    if (record->worldId.empty()) json.remove("worldId");
    pieces.push_back(replaceAll(toJson(json), {&separator, 1}, "\\u0040"));
  }
  preferences_.set(QueueKey(), join(pieces, {&separator, 1}));
}

UnitSystemData FlowGraphQueue::GetSystemData() {
  JsonNode message = JsonNode::object();
  // This is the text as stored, while QueuedFlowGraphs below is the list in memory; the two can
  // differ before AsyncInitialize has read the preferences.
  message.set("SerializedQueue", preferences_.text(QueueKey()));
  message.set("ActiveFlowGraph", activeFlowGraph_);
  message.set("QueuedFlowGraphs", JsonNode::parse(toJson(records_)));
  return {tasks_->CountWithActiveTask() > 0 ? State::Functional : State::Off, queueId_, toJson(message), {}};
}

}  // namespace ladle::zeph::inline flow
