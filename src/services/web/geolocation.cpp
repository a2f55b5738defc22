#include "services/web/geolocation.hpp"

#include <stdexcept>

#include "engine/device/device.hpp"
#include "kernel/clock.hpp"
#include "kernel/json.hpp"

namespace ladle {

FIELDS(LocalGeolocation::Line, delay, isDown, answer)

namespace {

std::string countryOf(const Device& device) {
  JsonNode place = JsonNode::object();
  std::size_t country = device.locale().find('-');
  bool isNamed = country != std::string::npos;
  place.set("countryCode", isNamed ? device.locale().substr(country + 1) : "DE");
  if (!isNamed) place.set("country", "Germany");
  return toJson(place);
}

struct LocalRequest final : Request {
  LocalRequest(const Clock& clock, const Device& device, const LocalGeolocation::Line& line)
      : clock(clock),
        device(device),
        due(clock.unscaledTime() + line.delay),
        isDown(line.isDown),
        text(line.answer.empty() ? countryOf(device) : line.answer) {}

  bool isDone() override { return device.isOnline() && clock.unscaledTime() >= due; }
  std::string answer() override {
    if (isDown) throw std::runtime_error("the service does not answer");
    return text;
  }

  const Clock& clock;
  const Device& device;
  double due;
  bool isDown;
  std::string text;
};

}  // namespace

std::unique_ptr<Request> LocalGeolocation::ask(const std::string&) {
  return std::make_unique<LocalRequest>(clock_, device_, line_);
}

}  // namespace ladle
