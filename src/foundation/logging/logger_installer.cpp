#include "foundation/logging/logger_installer.hpp"

#include "foundation/logging/debug_logger.hpp"
#include "foundation/logging/develop_logger.hpp"
#include "foundation/logging/log_file_io.hpp"
#include "foundation/logging/zeph_logger.hpp"

namespace ladle::zeph::inline logging {

ZephLoggerInstaller::ZephLoggerInstaller(LoggerSettings loggerSettings, std::string dataFolder)
    : config_{std::move(loggerSettings), std::move(dataFolder)} {
  if (!config_.path.ends_with('/')) config_.path += '/';
}

void ZephLoggerInstaller::Install(Container& container) {
  if (config_.useFileLogger) {
    container.bindInstance<const LoggerConfig>(config_);
    container.bind<LogFileIO>();
    container.bind<ZephLogger>().andInterfaces().atStart();
  } else {
    container.bind<DebugLogger>().andInterfaces();
  }
  container.bind<ZephDevelopLogger>()
      .given(config_.isProduction ? BuildKind::Production : BuildKind::Development)
      .andInterfaces();
}

}  // namespace ladle::zeph::inline logging
