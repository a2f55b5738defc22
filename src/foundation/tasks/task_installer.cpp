/*
 * Makes the container build a new AsyncTaskQueue per request, so owners share no queue.
 */
#include "foundation/tasks/task_installer.hpp"

#include "foundation/tasks/async_task_queue.hpp"

namespace ladle::zeph::inline util {

void ZephTaskInstaller::Install(Container& container) {
  container.bind<AsyncTaskQueue>().anew();
}

}  // namespace ladle::zeph::inline util
