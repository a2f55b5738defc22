#pragma once
#include <string>
#include <vector>

#include "flow/trigger_system/flow_graph_queue.hpp"

namespace ladle::zeph::inline flow {

/// The queues of one container. It makes them when they are first needed, and again in every later session.
///
/// All contexts store under the same keys, so only the oldest that is alive has them. While a world gives way to
/// another, the queues of the new one wait until the old one is gone.
class FlowGraphQueueContext final : public Lifetime,
                                    public IInitializable,
                                    public IDisposable,
                                    public ITrackableSystem {
 public:
  static constexpr const char* QueueContextKey = "FlowGraphQueueContextKey";

  INJECTED(FlowGraphQueueContext, (FlowGraphQueue::Factory makeQueue, Preferences& preferences));

  FlowGraphQueue& GetOrCreateFlowGraphQueue(const std::string& identifier);

  void Initialize() override;
  void Dispose() override;
  UnitSystemData GetSystemData() override;

 private:
  bool IsNextForTheKeys() const;
  Task<> TakeTheKeys();
  FlowGraphQueue* Find(std::string_view identifier) const;
  void SaveQueueIds();

  FlowGraphQueue::Factory makeQueue_;
  Preferences& preferences_;
  std::vector<Owned<FlowGraphQueue>> queues_;
  bool hasTheKeys_ = false, isDisposed_ = false;
};

}  // namespace ladle::zeph::inline flow
