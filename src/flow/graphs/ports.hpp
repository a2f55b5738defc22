#pragma once
#include <optional>
#include <string>

#include "flow/forward.hpp"
#include "kernel/lifetime.hpp"
#include "kernel/value.hpp"

/// A node's ports are fields of these types, listed in its FIELDS like any other.
namespace ladle::zeph::inline flow {

/// What an In<> is whatever its type.
class InputPort {
 public:
  bool IsConnected() const { return bool(source_); }
  /// What the node at the other end answers now. Throws when that needs this very value.
  Value Pull() const;

  void toNode(JsonNode&) const {}

 protected:
  /// Reads a plain value into `own`, or notes a link for the builder.
  void Read(const JsonNode& written, const Description& type, void* own);

 private:
  friend class GraphBuilder;
  const JsonNode* link_ = nullptr;  // while the graph is built
  Ref<BaseNode> source_;
  std::string port_;
  mutable bool isPulling_ = false;
};

/// A value that data either writes down, `"seconds": 5`, or takes from another node each time it is asked for.
template <class T>
class In : public InputPort {
 public:
  In() = default;
  In(T own) : own_(std::move(own)) {}

  /// Converts as Value::to() does. A node that answers with no value gives the type's default.
  T operator()() const { return Find().value_or(T{}); }
  /// Absent in that case.
  std::optional<T> Find() const {
    if (!IsConnected()) return own_;
    Value pulled = Pull();
    return pulled ? std::optional<T>(pulled.to<T>()) : std::nullopt;
  }

  void fromNode(const JsonNode& written) { Read(written, describe<T>(), &own_); }

 private:
  T own_{};
};

/// A value that the node's GetValue() answers. A link that names no port means the node's first.
struct Out {
  void toNode(JsonNode&) const {}
  void fromNode(const JsonNode& written);
};

/// A way on. Unless data says otherwise it leads to the next step of the row.
class Exec {
 public:
  /// nullptr where the flow ends.
  IFlowNode* Node() const;
  /// The same, but throws when data has cut it off.
  IFlowNode* RequiredNode() const;

  void toNode(JsonNode&) const {}
  void fromNode(const JsonNode& written) { written_ = &written; }

 private:
  friend class GraphBuilder;
  const JsonNode* written_ = nullptr;  // while the graph is built
  Ref<BaseNode> next_;
  bool isEndOfBody_ = false;
};

/// The way into steps that the node runs by itself. They end where their row does.
class Body : public Exec {};

}  // namespace ladle::zeph::inline flow
