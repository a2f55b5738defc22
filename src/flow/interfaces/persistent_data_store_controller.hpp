#pragma once
#include <string>

#include "kernel/value.hpp"

namespace ladle::zeph::inline flow {

/// Which save keeps a variable.
enum class PersistentScope { World, Universe };
ENUM(PersistentScope, World, Universe)

/// Keeps the variables of graphs from one session to the next. Whoever runs graphs provides it.
class IPersistentDataStoreController {
 public:
  virtual ~IPersistentDataStoreController() = default;
  /// None when there is no such variable, or its text makes no sense any more.
  virtual Value GetValue(PersistentScope scope, const std::string& name) const = 0;
  /// A variable keeps the type of its first value.
  virtual void SetValue(PersistentScope scope, const std::string& name, const Value& value) = 0;
  virtual bool HasValue(PersistentScope scope, const std::string& name) const = 0;
  virtual void RemoveValue(PersistentScope scope, const std::string& name) = 0;
  /// Begins to save now, if a variable has changed since this was last asked.
  virtual void SaveChanges() {}
};

}  // namespace ladle::zeph::inline flow
