#pragma once
#include <map>
#include <memory>

#include "engine/forward.hpp"
#include "flow/forward.hpp"
#include "kernel/description.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::zeph::inline flow {

/// Makes a container's graphs of their assets, gives their nodes what they need, and keeps one of each between runs.
class FlowGraphInjector final : public Lifetime, public IDisposable {
 public:
  /// A graph that a run has for itself. The graph is kept for the next run if this run says that it has come to its
  /// end; otherwise the graph ends here, with whatever its nodes still wait for.
  class Loan {
   public:
    /// Throws ZephFlowException when the graph has faults, and whatever its nodes cannot be given.
    Loan(FlowGraphInjector& injector, const FlowGraphAsset& asset);
    ~Loan();
    Loan(const Loan&) = delete;

    FlowGraph& Graph() const { return *graph_; }
    /// Another run has the graph that is kept.
    bool IsCopy() const { return !lender_; }
    void KeepForNextRun() { isSound_ = true; }

   private:
    Ref<FlowGraphInjector> lender_;
    std::shared_ptr<const JsonNode> key_;
    Owned<FlowGraph> graph_;
    bool isSound_ = false;
  };

  INJECTED(FlowGraphInjector, (Container & container, Content* content));
  ~FlowGraphInjector() override;

  /// Its nodes, then those of its sub-graphs.
  void InjectGraph(FlowGraph& graph);
  void Dispose() override;

 private:
  Owned<FlowGraph> Make(const FlowGraphAsset& asset);

  Container& container_;
  Content* content_;
  std::map<std::shared_ptr<const JsonNode>, Owned<FlowGraph>> kept_;  // an empty one is lent
};

}  // namespace ladle::zeph::inline flow
