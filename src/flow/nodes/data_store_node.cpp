/*
 * Reads or writes one variable in the store that the node's scope names. Init checks the scope
 * once, while each read or write looks up the variable and the store anew. GetValue serves the
 * output and Act the step, and each throws when the action does not include it. For a write,
 * Written works out the new value in the variable's own type, and Act hands it to the store.
 */
#include "flow/nodes/data_store_node.hpp"

#include <cmath>
#include <stdexcept>

#include "flow/variables/blackboard.hpp"
#include "flow/variables/so_variable.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::flow_nodes {

FIELDS_OF(DataStoreNode, FlowNode, action_, writeAction_, variable_, scope_, persistentScope_, key_,
          shouldOutputCollection_, Input_, Output_)

namespace {

/// Halves go to the even number.
int Whole(const Value& value) {
  const bool isFraction = value && value.type()->kind == Description::Kind::Decimal;
  // In the default rounding mode 2.5 becomes 2 and 3.5 becomes 4.
  return isFraction ? saturate<int>(std::nearbyint(value.to<double>())) : value.to<int>();
}

}  // namespace

void DataStoreNode::Init(GraphBuilder&) {
  if (scope_ != SOVariableDataStore::AppSession && scope_ != PersistentSOVariableDataStore::PersistentData &&
      scope_ != BlackboardSOVariableDataStore::OwnBlackboard &&
      !scope_.starts_with(BlackboardSOVariableDataStore::GetScope("")))
    throw std::invalid_argument(scope_ + " is not registered as a data store");
}

std::vector<std::string> DataStoreNode::Outputs() const {
  return Does(DataStoreAction::Read) ? ActionNode::Outputs() : std::vector<std::string>();
}

SOVariableBase& DataStoreNode::Variable() const {
  SOVariableBase* variable = variables_->Find(variable_);
  if (!variable) throw std::invalid_argument("There is no variable \"" + variable_ + '"');
  // Written has no branch for a dictionary of arbitrary values, so it is refused for reads and
  // writes alike.
  if (*variable->GetValueType().type == typeid(SerializableDictionary<std::string, Value>))
    throw std::invalid_argument("Undefined variable type " + std::string(variable->DefaultValue().typeName()));
  return *variable;
}

/// A graph that names its own blackboard gets that of this run, also while another run has the name.
SOVariableDataStore& DataStoreNode::Store() {
  const std::string run = Blackboard().Find(zeph::Blackboard::TopGraph).text();
  const std::string scopeOfRun = BlackboardSOVariableDataStore::GetScope(run);
  // The ": " keeps longer names apart: "Blackboard - a" takes in "Blackboard - a: 2" but not
  // "Blackboard - ab". The reference returned points into ownRun_, which the next call replaces,
  // so it must be used at once.
  if (scope_ == BlackboardSOVariableDataStore::OwnBlackboard || scope_ == scopeOfRun ||
      scopeOfRun.starts_with(scope_ + ": "))
    return ownRun_.emplace(Blackboard(), run);
  return stores_->GetDataStore(scope_);
}

Value DataStoreNode::GetValue(std::string_view) {
  if (!Does(DataStoreAction::Read)) throw std::logic_error("Cannot read data when action is not set to Read");
  Value value = Store().GetValue(Variable(), persistentScope_);
  const auto* dictionary = value.find<StringIntDictionary>();
  if (!dictionary || shouldOutputCollection_) return value;
  // A missing entry reads as 0, which is also where a Shift of it starts.
  const int* entry = dictionary->Find(key_());
  return entry ? *entry : 0;
}

void DataStoreNode::Act() {
  if (!Does(DataStoreAction::Write)) throw std::logic_error("Cannot use flow when action is not set to Write");
  const Value input = Input_();
  SOVariableBase& variable = Variable();
  // A Set needs only the type of a plain variable, which its default shows, so the store is not
  // read. A dictionary is read even then, or its other entries would be lost.
  const bool isReplaced =
      writeAction_ == DataStoreWriteAction::Set && !variable.DefaultValue().find<StringIntDictionary>();
  Value written = Written(isReplaced ? variable.DefaultValue() : Store().GetValue(variable, persistentScope_), input);
  Store().SetValue(variable, std::move(written), persistentScope_);
}

Value DataStoreNode::Written(const Value& current, const Value& input) const {
  const bool shifts = writeAction_ == DataStoreWriteAction::Shift;
  // Summed in 64 bits, so that two ints cannot overflow before saturate narrows the result. With 4
  // before and an input of 2.5, Shift gives 6 and Set gives 2.
  auto whole = [&](int before) { return saturate<int>(std::int64_t(shifts ? before : 0) + Whole(input)); };
  if (const int* number = current.find<int>()) return whole(*number);
  if (const float* number = current.find<float>()) return (shifts ? *number : 0) + input.to<float>();
  // Shift has no meaning of its own for flags and texts: they are replaced, as with Set.
  if (current.find<bool>()) return input.to<bool>();
  if (current.find<std::string>()) return input.text();
  StringIntDictionary dictionary = current.get<StringIntDictionary>();
  const std::string key = key_();
  const int* entry = dictionary.Find(key);
  dictionary.Set(key, whole(entry ? *entry : 0));
  return dictionary;
}

}  // namespace ladle::zeph::flow_nodes
