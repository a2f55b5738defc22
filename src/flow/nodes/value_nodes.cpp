/*
 * Supplies values to other nodes: fixed ones, texts made from any value, and entries of the
 * blackboard. All of them are handed out on demand through GetValue, except that writing to the
 * blackboard is a step of its own and happens in Act.
 */
#include "flow/graphs/node.hpp"
#include "flow/variables/blackboard.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::flow_nodes {

CLASS_SPACE("ZephPlugins.ZephFlow.Nodes")

/// A "value" with a name, for several nodes to take.
template <class T>
class ConstantNode : public BaseNode {
 protected:
  // The braces make an unset number 0 and an unset flag false, instead of leaving them
  // indeterminate. It is protected because each derived node names it in its own field list.
  T value_{};

 private:
  Value GetValue(std::string_view) override { return value_; }
  // There is no Out field to take the name from, so it is given here.
  std::vector<std::string> Outputs() const override { return {"value"}; }
};

class BoolNode final : public ConstantNode<bool> {
  DESCRIBED(BoolNode);
};
FIELDS_OF(BoolNode, BaseNode, value_)

class IntNode final : public ConstantNode<int> {
  DESCRIBED(IntNode);
};
FIELDS_OF(IntNode, BaseNode, value_)

class FloatNode final : public ConstantNode<float> {
  DESCRIBED(FloatNode);
};
FIELDS_OF(FloatNode, BaseNode, value_)

class StringNode final : public ConstantNode<std::string> {
  DESCRIBED(StringNode);
};
FIELDS_OF(StringNode, BaseNode, value_)

/// For whoever reads the graph.
class NoteNode final : public BaseNode {
  std::string message_;
  DESCRIBED(NoteNode);
};
FIELDS_OF(NoteNode, BaseNode, message_)

/// No value makes the empty text.
class ConvertToStringNode final : public BaseNode {
  Value GetValue(std::string_view) override { return input_().text(); }
  In<Value> input_;
  Out output_;
  DESCRIBED(ConvertToStringNode);
};
FIELDS_OF(ConvertToStringNode, BaseNode, input_, output_)

/// No value where the blackboard lacks the key.
class BlackboardReadNode final : public BaseNode {
  Value GetValue(std::string_view) override { return Blackboard().Find(key_()); }
  In<std::string> key_;
  Out Output_;
  DESCRIBED(BlackboardReadNode);
};
FIELDS_OF(BlackboardReadNode, BaseNode, key_, Output_)

class BlackboardWriteNode final : public ActionNode {
  // Key and input are evaluated when the step runs. A BlackboardReadNode that is read earlier gets
  // the older value, or none.
  void Act() override { Blackboard().SetValue(key_(), Input_()); }
  In<std::string> key_;
  In<Value> Input_;
  DESCRIBED(BlackboardWriteNode);
};
FIELDS_OF(BlackboardWriteNode, FlowNode, key_, Input_)

}  // namespace ladle::zeph::flow_nodes
