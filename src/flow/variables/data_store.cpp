/*
 * Gives variables one way to be read and written, whether the value lies in the variable, with the
 * persistent controller or on a run's blackboard. The shared GetValue asks HasVariable, fetches
 * with GetValueImpl and passes the result through the variable's OfItsKind; the stores differ in
 * those steps. DataStoreAccessor finds a store by its scope.
 */
#include "flow/variables/data_store.hpp"

#include <stdexcept>

#include "flow/variables/blackboard.hpp"
#include "flow/variables/so_variable.hpp"

namespace ladle::zeph::inline flow {

// A variable without a value here yields its default, and nothing is stored by that. The check
// must come first, because the blackboard's GetValue throws for a missing key.
Value SOVariableDataStore::GetValue(const SOVariableBase& variable, PersistentScope part) const {
  return HasVariable(variable, part) ? variable.OfItsKind(GetValueImpl(variable, part)) : variable.DefaultValue();
}
Value SOVariableDataStore::GetValueImpl(const SOVariableBase& variable, PersistentScope) const {
  return variable.Value();
}
void SOVariableDataStore::SetValue(SOVariableBase& variable, Value value, PersistentScope) {
  variable.SetValue(std::move(value));
}
// The variable carries its own value, so in this store the default is never needed.
bool SOVariableDataStore::HasVariable(const SOVariableBase&, PersistentScope) const {
  return true;
}
void SOVariableDataStore::RemoveVariable(const SOVariableBase&) {
  throw std::logic_error("You can only remove SOVariables manually from the Assets folder");
}

Value PersistentSOVariableDataStore::GetValueImpl(const SOVariableBase& variable, PersistentScope part) const {
  return controller_->GetValue(part, variable.Name());
}
// The value goes to the controller under the variable's name, and the variable's own SetValue is
// not called. Variables of the same name therefore share what is stored for a part.
void PersistentSOVariableDataStore::SetValue(SOVariableBase& variable, Value value, PersistentScope part) {
  controller_->SetValue(part, variable.Name(), variable.OfItsKind(std::move(value)));
}
bool PersistentSOVariableDataStore::HasVariable(const SOVariableBase& variable, PersistentScope part) const {
  return controller_->HasValue(part, variable.Name());
}

// Variables lie among the run's other keys, so none may be named like one of the blackboard's own,
// such as "nodeID". The part makes no difference here.
Value BlackboardSOVariableDataStore::GetValueImpl(const SOVariableBase& variable, PersistentScope) const {
  return blackboard_.GetValue(variable.Name());
}
void BlackboardSOVariableDataStore::SetValue(SOVariableBase& variable, Value value, PersistentScope) {
  blackboard_.SetValue(variable.Name(), variable.OfItsKind(std::move(value)));
}
bool BlackboardSOVariableDataStore::HasVariable(const SOVariableBase& variable, PersistentScope) const {
  return blackboard_.HasKey(variable.Name());
}
void BlackboardSOVariableDataStore::RemoveVariable(const SOVariableBase& variable) {
  blackboard_.RemoveKey(variable.Name());
}

// Two stores with the same scope make the construction fail.
DataStoreAccessor::DataStoreAccessor(std::vector<SOVariableDataStore*> stores) {
  for (SOVariableDataStore* store : stores) RegisterDataStore(*store);
}

void DataStoreAccessor::RegisterDataStore(SOVariableDataStore& store) {
  // emplace leaves an earlier store in place, so a refused one changes nothing. Only the address
  // is kept: a store must stay alive while it is registered.
  if (!stores_.emplace(store.Scope(), &store).second)
    throw std::invalid_argument(store.Scope() + " is already registered as a data store");
}

// Goes by the scope alone, and does nothing if no store is registered under it.
void DataStoreAccessor::UnregisterDataStore(const SOVariableDataStore& store) {
  stores_.erase(store.Scope());
}

SOVariableDataStore& DataStoreAccessor::GetDataStore(std::string_view scope) const {
  auto found = stores_.find(scope);
  if (found == stores_.end()) throw std::out_of_range(std::string(scope) + " is not registered as a data store");
  return *found->second;
}

std::vector<std::string> DataStoreAccessor::RegisteredScopes() const {
  std::vector<std::string> scopes;
  for (auto& [scope, store] : stores_) scopes.push_back(scope);
  return scopes;
}

}  // namespace ladle::zeph::inline flow
