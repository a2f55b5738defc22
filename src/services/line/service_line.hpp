#pragma once
#include <string>

#include "engine/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle {

/// The way to a service that a stand-in plays, which can be as slow and unreliable as any.
struct ServiceLine {
  double delay = 0.02;    // seconds until an answer comes
  bool isSilent = false;  // questions get lost, and none ever comes
  std::string failure{};  // what it says instead, if anything
  DESCRIBED(ServiceLine);
};

/// A question's way there and back: never ends in the same frame, and throws where the line fails or the device has no
/// network. Line and device must last as long as the owner.
///
///   co_await cross(*this, line_, device_, "the document store");
Task<> cross(const Lifetime& owner, const ServiceLine& line, const Device& device, std::string service);

/// The same for whoever only asks whether he got through. A silent line answers when it is silent no more.
Task<bool> reaches(const Lifetime& owner, const ServiceLine& line, const Device& device);

}  // namespace ladle
