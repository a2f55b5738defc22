#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "kernel/value.hpp"

namespace ladle::zeph::inline flow {

/// What the nodes of one run share, those of its sub-graphs included. Anybody may add keys.
class Blackboard {
 public:
  // The library's own keys
  static constexpr std::string_view TopGraph = "topGraph";  // the name of the graph that the run began with
  static constexpr std::string_view NodeID = "nodeID";      // 0 at the start, for nodes that count
  static constexpr std::string_view InWhileLoop = "inWhileLoop";
  static constexpr std::string_view ActiveWhileLoop = "activeWhileLoop";  // a Ref<IFlowNode>: where the body begins
  static constexpr std::string_view CheckpointContext = "CheckpointContext";

  void SetValue(std::string_view key, Value value) { values_.insert_or_assign(std::string(key), std::move(value)); }
  /// Throws std::out_of_range when there is no such key.
  const Value& GetValue(std::string_view key) const;
  /// No value when there is no such key.
  Value Find(std::string_view key) const;
  bool HasKey(std::string_view key) const { return values_.contains(key); }
  void RemoveKey(std::string_view key) { values_.erase(std::string(key)); }

  /// The guids of the nodes that are executing, the outermost first.
  std::vector<std::string> GuidStack;
  /// For the runners: how much work the run has done in which frame.
  long busyFrame = -1;
  int workDone = 0;

 private:
  std::map<std::string, Value, std::less<>> values_;
};

}  // namespace ladle::zeph::inline flow
