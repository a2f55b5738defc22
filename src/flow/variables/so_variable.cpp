/*
 * Keeps the variables that content declares, one object for each name, and checks the values given
 * to them. A lookup first compares content versions; when the content has changed, its entries go
 * through Declare, which builds each new one as the kind that its data names. The kinds are
 * classes of this file alone, so other code reaches them through SOVariableBase.
 */
#include "flow/variables/so_variable.hpp"

#include "engine/content/content.hpp"
#include "engine/content/spread.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline flow {

// No fields here: the name comes from the entry's key in Declare, and a value that was set is not
// read from data.
FIELDS(SOVariableBase)

class BoolSOVariable final : public SOVariable<bool> {
  DESCRIBED(BoolSOVariable);
};
FIELDS_OF(BoolSOVariable, SOVariableBase, defaultValue_)

class IntSOVariable final : public SOVariable<int> {
  DESCRIBED(IntSOVariable);
};
FIELDS_OF(IntSOVariable, SOVariableBase, defaultValue_)

class FloatSOVariable final : public SOVariable<float> {
  DESCRIBED(FloatSOVariable);
};
FIELDS_OF(FloatSOVariable, SOVariableBase, defaultValue_)

class StringSOVariable final : public SOVariable<std::string> {
  DESCRIBED(StringSOVariable);
};
FIELDS_OF(StringSOVariable, SOVariableBase, defaultValue_)

class StringIntDictionarySOVariable final : public SOVariable<StringIntDictionary> {
  DESCRIBED(StringIntDictionarySOVariable);
};
FIELDS_OF(StringIntDictionarySOVariable, SOVariableBase, defaultValue_)

class StringObjectDictionarySOVariable final : public SOVariable<SerializableDictionary<std::string, ladle::Value>> {
  DESCRIBED(StringObjectDictionarySOVariable);
};
FIELDS_OF(StringObjectDictionarySOVariable, SOVariableBase, defaultValue_)

Value SOVariableBase::OfItsKind(ladle::Value value) const {
  // The types must be the same, nothing is converted: an int 1 for a FloatSOVariable throws.
  if (value && *value.type()->type == *GetValueType().type) return value;
  throw std::invalid_argument("The variable '" + name_ + "' holds a " + classOf(*GetValueType().type).fullName +
                              ", not " + (value ? "a " + std::string(value.typeName()) : "nothing"));
}

// Variables are added but not removed or replaced, so a pointer from here stays good when later
// content is read.
SOVariableBase* SOVariables::Find(std::string_view name) {
  ReadContent();
  auto found = variables_.find(name);
  return found == variables_.end() ? nullptr : found->second.get();
}

JsonProblems SOVariables::Declare(const JsonNode& variables) {
  JsonProblems problems;
  for (const JsonNode& written : variables.items()) {
    // A name that is known keeps its object and its current value, even if the new content
    // declares it differently.
    if (variables_.contains(written.name())) continue;
    std::unique_ptr<SOVariableBase> variable;
    for (std::string& problem : fromJson(variable, written, {JsonReading::Unknown::Report, {}}))
      problems.push_back(std::move(problem));
    // An entry that could not be read leaves no variable, only its problems; the others are still
    // added.
    if (!variable) continue;
    variable->name_ = written.name();
    variables_.emplace(written.name(), std::move(variable));
  }
  return problems;
}

void SOVariables::ReadContent() {
  // The exchange stores the new version and compares the old one. As contentVersion_ begins at -1,
  // the first call reads version 0 too.
  if (!content_ || std::exchange(contentVersion_, content_->version()) == content_->version()) return;
  for (const std::string& problem : Declare(gather(*content_, "variables.json", "variables/")))
    content_->complain(problem);
}

}  // namespace ladle::zeph::inline flow
