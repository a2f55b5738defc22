#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/forward.hpp"
#include "foundation/collections/serializable_dictionary.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/json.hpp"
#include "kernel/value.hpp"

namespace ladle::zeph::inline flow {

using StringIntDictionary = SerializableDictionary<std::string, int>;

struct SOVariableData {
  std::string name;
  ladle::Value value;
};

/// A variable of graphs: its name, its kind, and the value that it begins with. Where its value lives, a data store
/// decides; the one that it holds itself lasts until the program ends.
class SOVariableBase {
 public:
  virtual ~SOVariableBase() = default;
  const std::string& Name() const { return name_; }
  virtual ladle::Value DefaultValue() const = 0;
  virtual const Description& GetValueType() const = 0;

  ladle::Value Value() const { return value_ ? value_ : DefaultValue(); }
  void SetValue(ladle::Value value) { value_ = OfItsKind(std::move(value)); }
  /// Throws std::invalid_argument for no value, or one of another kind.
  ladle::Value OfItsKind(ladle::Value value) const;

  SOVariableData GetData() const { return {name_, Value()}; }
  void LoadFromData(const SOVariableData& data) { SetValue(data.value); }

 private:
  friend class SOVariables;
  DESCRIBED(SOVariableBase);
  std::string name_;
  ladle::Value value_;
};

/// Data names its kinds BoolSOVariable, IntSOVariable, FloatSOVariable, StringSOVariable, StringIntDictionarySOVariable
/// and StringObjectDictionarySOVariable.
template <class T>
class SOVariable : public SOVariableBase {
 public:
  ladle::Value DefaultValue() const override { return defaultValue_; }
  const Description& GetValueType() const override { return describe<T>(); }

 protected:
  T defaultValue_{};
};

/// All variables that the content declares. Each feature has a file of its own in "variables/":
///
///   {"greeted": {"$type": "IntSOVariable", "defaultValue": 0}}
class SOVariables {
 public:
  INJECTED(SOVariables, (Content * content)) : content_(content) {}

  /// nullptr when there is none of that name.
  SOVariableBase* Find(std::string_view name);
  /// Adds those that are new. Answers what is wrong with them.
  JsonProblems Declare(const JsonNode& variables);
  /// Those of the content, when it has changed since the last time. What is wrong is logged.
  void ReadContent();

 private:
  Content* content_;
  int contentVersion_ = -1;
  std::map<std::string, std::unique_ptr<SOVariableBase>, std::less<>> variables_;
};

}  // namespace ladle::zeph::inline flow
