#pragma once
#include <memory>
#include <string>

#include "kernel/description.hpp"

namespace ladle::zeph::inline flow {

/// A graph as it is written, for the fields of records and components; docs/patterns.md shows how. It never changes,
/// and copies mean the same graph. Each container that runs it makes a FlowGraph of it.
class FlowGraphAsset {
 public:
  FlowGraphAsset() = default;
  explicit FlowGraphAsset(const JsonNode& written) { fromNode(written); }

  explicit operator bool() const { return bool(written_); }
  /// Its "name", or else that of its file without folder and ending.
  const std::string& Name() const { return name_; }
  const std::shared_ptr<const JsonNode>& Written() const { return written_; }

  void toNode(JsonNode& node) const;
  void fromNode(const JsonNode& node);

 private:
  std::shared_ptr<const JsonNode> written_;
  std::string name_;
};

}  // namespace ladle::zeph::inline flow
