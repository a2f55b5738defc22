/*
 * Plays the delays and failures of a service from the settings of its ServiceLine, which are read
 * anew after each wait.
 */
#include "services/line/service_line.hpp"

#include "engine/device/device.hpp"
#include "kernel/completion.hpp"
#include "kernel/service_failure.hpp"
#include "kernel/waits.hpp"

namespace ladle {

FIELDS(ServiceLine, delay, isSilent, failure)

Task<> cross(const Lifetime& owner, const ServiceLine& line, const Device& device, std::string service) {
  // Nobody completes this one, so the question hangs here, even if the line speaks again later.
  if (line.isSilent) co_await Completion<>();
  co_await seconds(line.delay, TimeKind::Real);
  if (!device.isOnline()) throw ServiceFailure(owner, service + " cannot be reached");
  if (!line.failure.empty()) throw ServiceFailure(owner, line.failure);
}

Task<bool> reaches(const Lifetime&, const ServiceLine& line, const Device& device) {
  co_await seconds(line.delay, TimeKind::Real);
  co_await when([&line] { return !line.isSilent; });
  co_return device.isOnline() && line.failure.empty();
}

}  // namespace ladle
