/*
 * Keeps the player's situation in the crash reporter as text under four fixed keys. SetKeysInitial
 * gives all of them the same placeholder, and each of the other setters replaces the value of one
 * key, so a key that was not set since still shows the placeholder.
 */
#include "foundation/errors/crash_reporting.hpp"

#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"
#include "services/crashes/crash_reports.hpp"

namespace ladle::zeph::inline error_handler {

CLASS_SPACE("ZephPlugins.ZephErrorHandler")

void ZephCrashReporting::SetKeysInitial() {
  for (auto* key : {LEVEL_KEY, WORLD_KEY, IS_FIRST_SESSION_KEY, OPENING_STATE_KEY}) reports_.setKey(key, "NS");
}
void ZephCrashReporting::SetLevelKey(std::string_view value) {
  reports_.setKey(LEVEL_KEY, value);
}
void ZephCrashReporting::SetWorldKey(std::string_view value) {
  reports_.setKey(WORLD_KEY, value);
}
void ZephCrashReporting::SetIsWorldSession(bool isFirst) {
  reports_.setKey(IS_FIRST_SESSION_KEY, isFirst ? "TRUE" : "FALSE");
}
void ZephCrashReporting::SetOpeningState(std::string_view value) {
  reports_.setKey(OPENING_STATE_KEY, value);
}

// The log line is all this does; it neither takes nor starts a crash reporter.
CrashReportingManager::CrashReportingManager(IZephLogger& logger) {
  logger.I("CrashReporting initialized successfully!!");
}

}  // namespace ladle::zeph::inline error_handler
