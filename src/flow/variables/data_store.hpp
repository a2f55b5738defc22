#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "flow/forward.hpp"
#include "flow/interfaces/persistent_data_store_controller.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::zeph::inline flow {

/// Where the values of variables live. This one, "App Session", leaves them in the variables themselves. Values are of
/// their variable's kind, or std::invalid_argument is thrown; only the persistent store looks at a PersistentScope.
class SOVariableDataStore {
 public:
  static constexpr std::string_view AppSession = "App Session";

  INJECTED(SOVariableDataStore, ()) : scope_(AppSession) {}
  virtual ~SOVariableDataStore() = default;
  const std::string& Scope() const { return scope_; }

  /// The variable's default as long as nothing has been set.
  Value GetValue(const SOVariableBase& variable, PersistentScope part = {}) const;
  virtual void SetValue(SOVariableBase& variable, Value value, PersistentScope part = {});
  virtual bool HasVariable(const SOVariableBase& variable, PersistentScope part = {}) const;
  /// Only a blackboard's store can; the others throw std::logic_error.
  virtual void RemoveVariable(const SOVariableBase& variable);

 protected:
  explicit SOVariableDataStore(std::string_view scope) : scope_(scope) {}
  virtual Value GetValueImpl(const SOVariableBase& variable, PersistentScope part) const;

 private:
  std::string scope_;
};

/// In the save of the world or of the universe.
class PersistentSOVariableDataStore final : public SOVariableDataStore {
 public:
  static constexpr std::string_view PersistentData = "Persistent Data";

  INJECTED(PersistentSOVariableDataStore, (Lazy<IPersistentDataStoreController> controller))
      : SOVariableDataStore(PersistentData), controller_(controller) {}
  void SetValue(SOVariableBase& variable, Value value, PersistentScope part = {}) override;
  bool HasVariable(const SOVariableBase& variable, PersistentScope part = {}) const override;
  void SaveChanges() { controller_->SaveChanges(); }

 private:
  Value GetValueImpl(const SOVariableBase& variable, PersistentScope part) const override;
  Lazy<IPersistentDataStoreController> controller_;
};

/// On the blackboard of one run, which must outlive the store, under the variable's name.
class BlackboardSOVariableDataStore final : public SOVariableDataStore {
 public:
  /// For nodes that mean the blackboard of whichever run they are in.
  static constexpr std::string_view OwnBlackboard = "Blackboard";
  static std::string GetScope(std::string_view identifier) { return "Blackboard - " + std::string(identifier); }

  BlackboardSOVariableDataStore(Blackboard& blackboard, std::string_view identifier)
      : SOVariableDataStore(GetScope(identifier)), blackboard_(blackboard) {}
  void SetValue(SOVariableBase& variable, Value value, PersistentScope part = {}) override;
  bool HasVariable(const SOVariableBase& variable, PersistentScope part = {}) const override;
  void RemoveVariable(const SOVariableBase& variable) override;

 private:
  Value GetValueImpl(const SOVariableBase& variable, PersistentScope part) const override;
  Blackboard& blackboard_;
};

/// The stores by their scopes: those that its container binds, and that of each run while it lasts. It owns none.
class DataStoreAccessor final : public Lifetime {
 public:
  INJECTED(DataStoreAccessor, (std::vector<SOVariableDataStore*> stores));

  /// Throws std::invalid_argument when the scope is taken.
  void RegisterDataStore(SOVariableDataStore& store);
  void UnregisterDataStore(const SOVariableDataStore& store);
  /// Throws std::out_of_range when there is none.
  SOVariableDataStore& GetDataStore(std::string_view scope) const;
  bool IsDataStoreRegistered(std::string_view scope) const { return stores_.contains(scope); }
  std::vector<std::string> RegisteredScopes() const;

 private:
  std::map<std::string, SOVariableDataStore*, std::less<>> stores_;
};

}  // namespace ladle::zeph::inline flow
