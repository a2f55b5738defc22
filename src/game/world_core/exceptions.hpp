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

/// The player wanted to buy what he cannot have. It ends where his tap was told of, and a screen tells him the reason.
class Refusal final : public ControllerException {
 public:
  enum class Reason {
    TooExpensive,
    AlreadyOwned,
    OnItsWay,     // he has bought it, and waits for it or has not taken it yet
    NeedsOthers,  // that have to be unlocked first
    NoMore
  };
  friend ENUM(Reason, TooExpensive, AlreadyOwned, OnItsWay, NeedsOthers, NoMore);

  template <class T>
  Refusal(const T& caller, Reason reason)
      : ControllerException(caller, "Refused: " + std::string(enumName(reason))), why_(reason) {}
  Reason Why() const { return why_; }

 private:
  Reason why_;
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
