#include "services/line/service_line.hpp"

#include <stdexcept>

#include "engine/device/device.hpp"
#include "kernel/completion.hpp"
#include "kernel/waits.hpp"

namespace ladle {

FIELDS(ServiceLine, delay, isSilent, failure)

Task<> cross(const Lifetime&, const ServiceLine& line, const Device& device, std::string service) {
  if (line.isSilent) co_await Completion<>();
  co_await seconds(line.delay, TimeKind::Real);
  if (!device.isOnline()) throw std::runtime_error(service + " cannot be reached");
  if (!line.failure.empty()) throw std::runtime_error(line.failure);
}

}  // namespace ladle
