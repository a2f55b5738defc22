/*
 * Formats the message that both exception types hand to std::runtime_error: the kind and the
 * calling class's name stand in bold, and the caller's own words follow.
 */
#include "game/world_core/exceptions.hpp"

namespace ladle::world {

static std::string failure(const char* kind, const Class& caller, const std::string& message) {
  return "<b>BixWorld: " + std::string(kind) + " Failure <i>" + std::string(caller.name) + "</i></b> : " + message;
}

ControllerException::ControllerException(const Class& caller, const std::string& message)
    : std::runtime_error(failure("Controller", caller, message)) {}
AccessorException::AccessorException(const Class& caller, const std::string& message)
    : std::runtime_error(failure("Accessor", caller, message)) {}

}  // namespace ladle::world
