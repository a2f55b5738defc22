/*
 * Passes the log lines of development builds on to the common logger, on the loop's thread. A call
 * from another thread is posted there and runs later.
 */
#include "foundation/logging/develop_logger.hpp"

#include "kernel/loop.hpp"

namespace ladle::zeph::inline logging {

ZephDevelopLogger::ZephDevelopLogger(IZephLogger& logger, BuildKind build)
    : logger_(logger), build_(build), self_(this) {}

void ZephDevelopLogger::DevelopLog(LogType type, std::string_view logText, LogArguments arguments,
                                   std::exception_ptr exception) {
  if (build_ != BuildKind::Development) return;
  // Owns a copy of the text, as the caller's view may be gone when the loop runs this. The logger
  // may be gone too, hence the test of self.
  auto forward = [self = self_, type, text = std::string(logText), arguments, exception] {
    if (self) self->Forward(type, text, arguments, exception);
  };
  Loop::isHere() ? forward() : Loop::post(forward);
}

void ZephDevelopLogger::Forward(LogType type, const std::string& text, LogArguments arguments,
                                const std::exception_ptr& exception) {
  switch (type) {
    // D takes no exception, so debug lines go out through I, which keeps theirs.
    case LogType::DEBUG:
    case LogType::INFO:
      return logger_.I(text, std::move(arguments), exception);
    case LogType::WARNING:
      return logger_.W(text, std::move(arguments), exception);
    case LogType::ERROR:
      return logger_.E(text, std::move(arguments), exception);
  }
  logger_.E("Invalid Log Type: {0}", {int(type)});
}

}  // namespace ladle::zeph::inline logging
