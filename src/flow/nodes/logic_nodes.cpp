/*
 * Answers yes-or-no questions about other nodes' values, afresh at each read. The nodes hold only
 * their inputs and settings, so a change in an input shows at the next read.
 */
#include <algorithm>
#include <stdexcept>

#include "flow/graphs/node.hpp"
#include "flow/nodes/comparison.hpp"

namespace ladle::zeph::flow_nodes {

/// True without inputs.
class AndNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    // Stops at the first false input: with true, false, true the third is not evaluated.
    return std::ranges::all_of(inputs_, [](auto& input) { return input(); });
  }
  std::vector<In<bool>> inputs_;
  Out result_;
  DESCRIBED(AndNode);
};
FIELDS_OF(AndNode, BaseNode, result_, inputs_)

/// False without inputs.
class OrNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    // Stops at the first true input, so the later ones are not evaluated.
    return std::ranges::any_of(inputs_, [](auto& input) { return input(); });
  }
  std::vector<In<bool>> inputs_;
  Out result_;
  DESCRIBED(OrNode);
};
FIELDS_OF(OrNode, BaseNode, result_, inputs_)

class NotNode final : public BaseNode {
  Value GetValue(std::string_view) override { return !input_(); }
  In<bool> input_;
  Out result_;
  DESCRIBED(NotNode);
};
FIELDS_OF(NotNode, BaseNode, input_, result_)

/// How the first value stands to the second.
class CompareNode final : public BaseNode {
  // With 3, HigherEqual and 5 it asks whether 3 >= 5, which is false.
  Value GetValue(std::string_view) override { return Holds(value1_(), Comparison_, value2_()); }
  In<int> value1_, value2_;
  Comparison Comparison_ = Comparison::Higher;
  Out result_;
  DESCRIBED(CompareNode);
};
FIELDS_OF(CompareNode, BaseNode, value1_, Comparison_, value2_, result_)

}  // namespace ladle::zeph::flow_nodes
