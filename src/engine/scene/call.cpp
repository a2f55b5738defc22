/*
 * Looks a method up by name each time it is called, and once when the data is read.
 */
#include "engine/scene/call.hpp"

#include <stdexcept>

namespace ladle {

FIELDS(Call, target, method, with)

ComponentMethod findMethodOn(const Object& object, std::string_view name) {
  for (auto& component : object.components()) {
    // A later component with the same method can answer in place of one passed over here.
    if (component->isEnding() || component->lacksDependencies()) continue;
    if (BoundMethod found = findMethod(*component, name)) return {component.get(), found};
  }
  return {};
}

void Call::operator()(const Value& otherwise) const {
  if (!target) return;
  if (ComponentMethod found = findMethodOn(*target, method)) found.method(with ? with : otherwise);
}

// Throws where the call itself would quietly do nothing.
void Call::afterRead() const {
  if (!target) throw std::invalid_argument("the target of \"" + method + "\" is missing");
  if (!findMethodOn(*target, method))
    throw std::invalid_argument("nothing on \"" + target->path() + "\" has a method \"" + method + "\"");
}

}  // namespace ladle
