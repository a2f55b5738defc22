#pragma once
#include <stdexcept>
#include <string>

#include "kernel/lifetime.hpp"

namespace ladle {

/// What a service outside answers when it cannot help. That concerns only whoever has asked: if he has given up or
/// ended, the service's task fails silently. Any other task that lets it through is reported as usual.
class ServiceFailure : public std::runtime_error {
 public:
  ServiceFailure(const Lifetime& service, const std::string& what) : runtime_error(what), service_(&service) {}
  bool isOf(const Lifetime* owner) const { return owner == service_; }

 private:
  const Lifetime* service_;  // may have ended
};

}  // namespace ladle
