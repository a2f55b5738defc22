#pragma once
#include <memory>
#include <string>
#include <utility>

#include "engine/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/web/web_request.hpp"

namespace ladle {

/// Tells where the device is, as far as its address in the net gives it away. The answer is a JSON object.
class Geolocation {
 public:
  virtual ~Geolocation() = default;
  /// For "/json/?fields=3145747", for example.
  virtual std::unique_ptr<Request> ask(const std::string& path) = 0;
};

class WebGeolocation final : public Geolocation {
 public:
  /// Where the service answers: "http://..." without a slash at the end.
  INJECTED(WebGeolocation, (std::string address)) : address_(std::move(address)) {}
  std::unique_ptr<Request> ask(const std::string& path) override {
    return std::make_unique<WebRequest>(address_ + path);
  }

 private:
  std::string address_;
};

/// Stands in for such a service: the device is in the country that its language names, else in Germany. Without a
/// network there is never an answer.
class LocalGeolocation final : public Geolocation {
 public:
  struct Line {
    double delay = 0.1;    // seconds until an answer comes
    bool isDown = false;   // every question fails
    std::string answer{};  // instead of its own
    DESCRIBED(Line);
  };

  INJECTED(LocalGeolocation, (const Clock& clock, const Device& device)) : clock_(clock), device_(device) {}
  Line& line() { return line_; }
  std::unique_ptr<Request> ask(const std::string& path) override;

 private:
  const Clock& clock_;
  const Device& device_;
  Line line_;
};

}  // namespace ladle
