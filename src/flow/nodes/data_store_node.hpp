#pragma once
#include <optional>
#include <string>

#include "flow/graphs/node.hpp"
#include "flow/variables/data_store.hpp"

namespace ladle::zeph::flow_nodes {

/// Reads a variable for whoever takes its "Output", or as a step writes its "Input" there. Of a dictionary it means the
/// entry under "key", which is 0 while there is none.
///
///   {"node": "DataStoreNode", "variable": "greeted", "scope": "Persistent Data", "persistentScope": "World",
///    "action": "Write", "writeAction": "Shift", "Input": 1}
class DataStoreNode final : public ActionNode {
 public:
  enum class DataStoreAction { Read = 1, Write = 2, ReadAndWrite = 3 };
  friend ENUM(DataStoreAction, Read, Write, ReadAndWrite);
  /// Shift adds to a number.
  enum class DataStoreWriteAction { Set, Shift };
  friend ENUM(DataStoreWriteAction, Set, Shift);

  void Init(GraphBuilder& builder) override;
  Value GetValue(std::string_view port) override;
  std::vector<std::string> Outputs() const override;

  bool Does(DataStoreAction action) const { return int(action_) & int(action); }

 private:
  DESCRIBED(DataStoreNode);
  void Act() override;
  SOVariableBase& Variable() const;
  SOVariableDataStore& Store();
  /// What the variable is after the write.
  Value Written(const Value& current, const Value& input) const;

  DataStoreAction action_ = DataStoreAction::Read;
  DataStoreWriteAction writeAction_ = DataStoreWriteAction::Set;
  std::string variable_;
  std::string scope_;  // "App Session", "Persistent Data", "Blackboard", or another run's "Blackboard - <graph>"
  PersistentScope persistentScope_ = PersistentScope::World;
  In<std::string> key_;
  bool shouldOutputCollection_ = false;  // a dictionary is read as a whole
  In<Value> Input_;
  Out Output_;

  DataStoreAccessor* stores_ = nullptr;
  SOVariables* variables_ = nullptr;
  std::optional<BlackboardSOVariableDataStore> ownRun_;
  WANTS(DataStoreNode, stores_, variables_);
};

}  // namespace ladle::zeph::flow_nodes
