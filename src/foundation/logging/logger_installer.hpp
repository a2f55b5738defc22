#pragma once
#include "foundation/logging/logger_config.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::zeph::inline logging {

/// Offers IZephLogger and IZephDevelopLogger. Installed first, the log hears the whole session from start to end.
class ZephLoggerInstaller final : public Installer {
 public:
  INJECTED(ZephLoggerInstaller, (LoggerSettings loggerSettings, std::string dataFolder));
  void Install(Container& container) override;

 private:
  LoggerConfig config_;
};

}  // namespace ladle::zeph::inline logging
