/*
 * Turns the exception being handled into a Progress that is either cancelled or carries it.
 */
#include "foundation/manifests/progress.hpp"

#include "kernel/cancel.hpp"

namespace ladle::zeph::inline manifests {

Progress Progress::Caught() {
  try {
    // Rethrows to sort by type; outside a `catch` this would end the program.
    throw;
  } catch (const OperationCancelled&) {
    return Cancel();
  } catch (...) {
    return {LoadState::Exception, {}, std::current_exception()};
  }
}

}  // namespace ladle::zeph::inline manifests
