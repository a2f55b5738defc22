#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "flow/graphs/ports.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injectable.hpp"
#include "kernel/task.hpp"

/// All that the source of a node needs. Data finds a node by its class's name, so it needs no header and no list:
///
///   class RingBellNode final : public ActionNode {
///     void Act() override { bell_->Ring(times_()); }
///     ...
///     In<int> times_ = 1;
///     DESCRIBED(RingBellNode);
///   };
///   FIELDS_OF(RingBellNode, FlowNode, times_)
namespace ladle::zeph::inline flow {

/// Base of all nodes, and of those that only answer with values. A node lives with its graph, which serves one run at a
/// time and many after another. It gets what it WANTS once, before its first run.
class BaseNode : public Lifetime, public Injectable {
 public:
  zeph::FlowGraph& FlowGraph() const;
  /// Of the run that the graph serves.
  zeph::Blackboard& Blackboard() const;
  /// What links and checkpoints call it. Where data gives none, it follows from the node's place in the file.
  const std::string& Guid() const { return guid_; }

  /// The value of an output, worked out now.
  virtual Value GetValue(std::string_view port);
  /// The names of its outputs: by itself those of its Out fields.
  virtual std::vector<std::string> Outputs() const;
  /// When its fields have been read, before it is injected. What it throws is a fault of the graph, which the checker
  /// tells with the node's line.
  virtual void Init(GraphBuilder& builder);

 private:
  friend class GraphBuilder;
  DESCRIBED(BaseNode);
  std::string node_, guid_;
  Ref<Lifetime> graph_;
};

/// A node that a run comes through.
class IFlowNode : public BaseNode {
 public:
  /// What it throws ends the run. The token must end all its waits.
  virtual Task<> Execute(CancelToken token);
  /// nullptr ends the flow.
  virtual IFlowNode* GetNextNode() = 0;

  bool IsExecuting = false;
};

/// The usual step: it does something, perhaps for a while, and the run goes on at its exit. A stored run resumes at the
/// one that began last.
class FlowNode : public IFlowNode {
 public:
  Task<> Execute(CancelToken token) override = 0;
  IFlowNode* GetNextNode() override { return exit_.Node(); }

 protected:
  Exec exit_;

 private:
  DESCRIBED(FlowNode);
};

/// A step that is done at once.
class ActionNode : public FlowNode {
 public:
  Task<> Execute(CancelToken token) final;

 private:
  virtual void Act() = 0;
};

/// Where a run begins. A graph's "steps" have one before them by themselves.
class EntryNode final : public IFlowNode {
 public:
  IFlowNode* GetNextNode() override { return exit_.RequiredNode(); }

 private:
  DESCRIBED(EntryNode);
  Exec exit_;
};

/// Where a run ends. A graph's "steps" have one behind them by themselves.
class ExitNode final : public IFlowNode {
 public:
  IFlowNode* GetNextNode() override { return nullptr; }

 private:
  DESCRIBED(ExitNode);
};

}  // namespace ladle::zeph::inline flow
