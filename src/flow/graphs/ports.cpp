/*
 * Reads ports from data and follows them during a run: an input pulls its value through its
 * source, an exec port answers the next step.
 */
#include "flow/graphs/ports.hpp"

#include <stdexcept>

#include "flow/graphs/node.hpp"
#include "kernel/json.hpp"
#include "kernel/while.hpp"

namespace ladle::zeph::inline flow {

void InputPort::Read(const JsonNode& written, const Description& type, void* own) {
  if (written.find("node") || written.find("from") || written.find("input")) {
    link_ = &written;
    return;
  }
  JsonProblems problems = fromJson(type, own, written, {JsonReading::Unknown::Report, {}});
  if (problems.empty()) return;
  const std::string place = written.place() + ": ", &problem = problems.front();
  // Only the first problem is thrown, stripped of its leading place.
  throw std::invalid_argument(problem.starts_with(place) ? problem.substr(place.size()) : problem);
}

Value InputPort::Pull() const {
  // If A needs B and B needs A, the second request meets the flag here instead of recursing
  // endlessly.
  if (isPulling_) throw std::logic_error("The value of the port '" + port_ + "' depends on itself");
  While pulling(isPulling_);
  return source_->GetValue(port_);
}

void Out::fromNode(const JsonNode&) {
  throw std::invalid_argument("this is an output, which others take with \"from\"");
}

IFlowNode* Exec::Node() const {
  return static_cast<IFlowNode*>(next_.get());
}

IFlowNode* Exec::RequiredNode() const {
  // A null is legitimate only where a body's row ends.
  if (!next_ && !isEndOfBody_) throw std::logic_error("The port is not connected");
  return Node();
}

}  // namespace ladle::zeph::inline flow
