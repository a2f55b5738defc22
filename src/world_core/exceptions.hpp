#pragma once
#include <stdexcept>
#include <string>

#include "kernel/class.hpp"

/// For what a controller or an accessor cannot do. The message names the class that says so.
namespace ladle::world {

inline namespace controllers {
class ControllerException : public std::runtime_error {
 public:
  template <class T>
  ControllerException(const T& caller, const std::string& message) : ControllerException(classOf(caller), message) {}
  ControllerException(const Class& caller, const std::string& message);
};
}  // namespace controllers

inline namespace accessors {
class AccessorException : public std::runtime_error {
 public:
  template <class T>
  AccessorException(const T& caller, const std::string& message) : AccessorException(classOf(caller), message) {}
  AccessorException(const Class& caller, const std::string& message);
};
}  // namespace accessors

}  // namespace ladle::world
