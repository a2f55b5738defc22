#pragma once
#include <stdexcept>
#include <string>

#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle {

/// What the cloud's services need on the device itself.
class CloudDependencies {
 public:
  static constexpr const char* available = "Available";

  virtual ~CloudDependencies() = default;
  /// Installs what is missing, and answers how things stand then.
  virtual Task<std::string> checkAndFix() = 0;
};

/// Stands in for that: the stand-ins need nothing, unless they are told so.
class LocalCloudDependencies final : public Lifetime, public CloudDependencies {
 public:
  struct Line {
    std::string status = available;
    std::string failure{};  // thrown instead, if anything
    DESCRIBED(Line);
  };

  Line& line() { return line_; }
  Task<std::string> checkAndFix() override;

 private:
  Line line_;
};

}  // namespace ladle
