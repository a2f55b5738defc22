#include "engine/scene/call.hpp"

#include <stdexcept>

namespace ladle {

FIELDS(Call, target, method, with)

BoundMethod findMethodOn(const Object& object, std::string_view name) {
  for (auto& component : object.components()) {
    if (component->isEnding() || component->lacksDependencies()) continue;
    if (BoundMethod found = findMethod(*component, name)) return found;
  }
  return {};
}

void Call::operator()(const Value& otherwise) const {
  if (!target) return;
  if (BoundMethod found = findMethodOn(*target, method)) found(with ? with : otherwise);
}

void Call::afterRead() const {
  if (!target) throw std::invalid_argument("the target of \"" + method + "\" is missing");
  if (!findMethodOn(*target, method))
    throw std::invalid_argument("nothing on \"" + target->path() + "\" has a method \"" + method + "\"");
}

}  // namespace ladle
