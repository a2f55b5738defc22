/*
 * Makes queues by identifier and notes their identifiers in the preferences, so that a later
 * session can make the same ones again. Contexts stand in one static line, and only the first for
 * its preferences may read or write the list there. Initialize joins the line; once TakeTheKeys
 * gets through, stored and newly requested queues are merged and started. A queue requested before
 * that is handed out at once, but neither noted nor started until then.
 */
#include "flow/trigger_system/flow_graph_queue_context.hpp"

#include <algorithm>

#include "engine/device/preferences.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::zeph::inline flow {
namespace {

/// All that wait for the keys or have them, the oldest first. Nobody needs to reset it: it forgets what has ended.
std::vector<Ref<FlowGraphQueueContext>>& Claimants() {
  static std::vector<Ref<FlowGraphQueueContext>> all;
  // Sweeping at each call keeps a context that ended without Dispose from blocking those behind
  // it.
  std::erase_if(all, [](auto& one) { return !one; });
  return all;
}

}  // namespace

FlowGraphQueueContext::FlowGraphQueueContext(FlowGraphQueue::Factory makeQueue, Preferences& preferences)
    : makeQueue_(makeQueue), preferences_(preferences) {
  SystemTracker::TrackSystem(*this);
}

void FlowGraphQueueContext::Initialize() {
  Claimants().emplace_back(*this);
  TakeTheKeys().forget();
}

// The queues are stopped before the place in the line is given up, so that the next context does
// not start its own beside them.
void FlowGraphQueueContext::Dispose() {
  isDisposed_ = true;
  hasTheKeys_ = false;
  for (auto& queue : queues_) queue->Dispose();
  std::erase(Claimants(), this);
}

// Claimants with other preferences are passed over. With A and C on one set and B on another, A
// and B are both next, and C waits for A.
bool FlowGraphQueueContext::IsNextForTheKeys() const {
  for (auto& claimant : Claimants())
    if (&claimant->preferences_ == &preferences_) return claimant == this;
  return false;
}

Task<> FlowGraphQueueContext::TakeTheKeys() {
  co_await when([this] { return IsNextForTheKeys(); });
  hasTheKeys_ = true;
  // Noted before the stored ones join, as only queues made during the wait can be missing from the
  // stored list. With "c" made and "a,b" stored, a and b are added and "c,a,b" is written.
  const bool hasNewOnes = !queues_.empty();
  const std::string stored = preferences_.text(QueueContextKey);
  for (std::string_view identifier : split(stored, ','))
    if (!identifier.empty() && !Find(identifier)) queues_.push_back(makeQueue_(std::string(identifier)));
  if (hasNewOnes) SaveQueueIds();
  for (auto& queue : queues_) queue->AsyncInitialize().forget();
}

FlowGraphQueue* FlowGraphQueueContext::Find(std::string_view identifier) const {
  auto found = std::ranges::find_if(queues_, [&](auto& queue) { return queue->QueueId() == identifier; });
  return found == queues_.end() ? nullptr : found->get();
}

FlowGraphQueue& FlowGraphQueueContext::GetOrCreateFlowGraphQueue(const std::string& identifier) {
  if (isDisposed_) throw OperationCancelled{};
  if (FlowGraphQueue* known = Find(identifier)) return *known;
  // The vector holds owning pointers, so the reference stays good when more queues are added.
  FlowGraphQueue& queue = *queues_.emplace_back(makeQueue_(identifier));
  // Without the keys, both steps are left to TakeTheKeys; saving now would overwrite a list that
  // another context may still be using.
  if (hasTheKeys_) {
    SaveQueueIds();
    queue.AsyncInitialize().forget();
  }
  return queue;
}

void FlowGraphQueueContext::SaveQueueIds() {
  std::vector<std::string> identifiers;
  for (auto& queue : queues_) identifiers.push_back(queue->QueueId());
  preferences_.set(QueueContextKey, join(identifiers, ","));
}

UnitSystemData FlowGraphQueueContext::GetSystemData() {
  std::vector<UnitSystemData> reports;
  for (auto& queue : queues_) reports.push_back(queue->GetSystemData());
  return UnitSystemData::Functional("Flow Graph Queue System", std::move(reports));
}

}  // namespace ladle::zeph::inline flow
