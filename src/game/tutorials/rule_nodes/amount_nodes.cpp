// Amounts of money on their way between nodes.
#include "flow/nodes/comparison.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/world_core/economy_accessor.hpp"

namespace ladle::world::inline tutorials {

/// Data writes it as a text, "1.5e3". It keeps every digit: a balance that is just short of a price must compare so.
struct BigNumString {
  BigNumString() = default;
  explicit BigNumString(zeph::BigNum amount) : stringValue(amount.text()) {}
  zeph::BigNum BigNumValue() const { return zeph::BigNum(stringValue); }
  std::string ToString() const { return BigNumValue().GetScientificNotation(); }

  std::string text() const { return stringValue; }
  static BigNumString parse(std::string_view text) {
    if (!zeph::BigNum::CheckStringValidity(text)) throw std::invalid_argument("Invalid big num string");
    return BigNumString(zeph::BigNum(text));
  }

  std::string stringValue;
};

class BigNumNode final : public zeph::BaseNode {
  std::vector<std::string> Outputs() const override { return {"value"}; }
  Value GetValue(std::string_view) override { return value_; }

  BigNumString value_;
  DESCRIBED(BigNumNode);
};
FIELDS_OF(BigNumNode, BaseNode, value_)

class CompareBigNumNode final : public zeph::BaseNode {
  Value GetValue(std::string_view) override {
    return Holds(value1_().BigNumValue(), Comparison_, value2_().BigNumValue());
  }

  zeph::In<BigNumString> value1_, value2_;
  zeph::flow_nodes::Comparison Comparison_{};
  zeph::Out result_;
  DESCRIBED(CompareBigNumNode);
};
FIELDS_OF(CompareBigNumNode, BaseNode, value1_, Comparison_, value2_, result_)

/// The balance of the currency `dropdownValue`; if that is "Custom", of `manualValue`.
class GetCurrencyValueNode final : public AnswerFrom<EconomyContextAccessor> {
  Value GetValue(std::string_view) override {
    return BigNumString(source_->Get(dropdownValue_ == "Custom" ? manualValue_ : dropdownValue_).CurrentAmount());
  }

  std::string dropdownValue_ = "SC", manualValue_;
  zeph::Out output_;
  DESCRIBED(GetCurrencyValueNode);
};
FIELDS_OF(GetCurrencyValueNode, BaseNode, dropdownValue_, manualValue_, output_)

}  // namespace ladle::world::inline tutorials
