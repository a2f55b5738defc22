/*
 * Answers the dependency check one frame later with the status set on the line, or throws the
 * failure set there.
 */
#include "services/cloud/cloud_dependencies.hpp"

#include "kernel/waits.hpp"

namespace ladle {

FIELDS(LocalCloudDependencies::Line, status, failure)

Task<std::string> LocalCloudDependencies::checkAndFix() {
  co_await nextFrame();
  if (!line_.failure.empty()) throw std::runtime_error(line_.failure);
  co_return line_.status;
}

}  // namespace ladle
