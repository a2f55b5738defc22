/*
 * Announces itself on the console when made. Both queries for stored logs throw rather than give
 * an empty answer, so a caller must be ready for that.
 */
#include "foundation/logging/debug_logger.hpp"

#include <stdexcept>

#include "kernel/console.hpp"

namespace ladle::zeph::inline logging {

DebugLogger::DebugLogger() {
  console::info("<color=#57A64A>Debug Logger Initialized.</color>");
}

std::string DebugLogger::GetLastLog() {
  throw std::logic_error("Not implemented yet. Make proper implementation to the class 'DebugLogger'.");
}
std::map<std::string, std::string> DebugLogger::GetLastLogs(int) {
  throw std::logic_error("");
}

}  // namespace ladle::zeph::inline logging
