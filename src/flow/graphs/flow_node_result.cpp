/*
 * Tells whether a run's failure was in truth a cancellation, by rethrowing it and following nested
 * causes inwards.
 */
#include "flow/graphs/flow_node_result.hpp"

#include "kernel/cancel.hpp"

namespace ladle::zeph::inline flow {
namespace {

bool IsCancellation(std::exception_ptr failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const OperationCancelled&) {
    return true;
  } catch (const std::nested_exception& outer) {
    // An exception nested without a cause holds a null pointer, which must not be rethrown.
    return outer.nested_ptr() && IsCancellation(outer.nested_ptr());
  } catch (...) {
    return false;
  }
}

}  // namespace

bool FlowNodeResult::WasInterrupted() const {
  return IsCancelled || (ThrownException && IsCancellation(ThrownException));
}

}  // namespace ladle::zeph::inline flow
