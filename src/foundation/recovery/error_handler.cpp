#include "foundation/recovery/error_handler.hpp"

#include "engine/device/string_tables.hpp"
#include "engine/scene/stage.hpp"
#include "foundation/errors/crash_reporting.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/crash_ui.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "kernel/console.hpp"
#include "kernel/signals.hpp"
#include "services/crashes/crash_reports.hpp"
#include "services/online/analytics.hpp"

namespace ladle::zeph::inline error_handler {

ErrorHandler::ErrorHandler(IZephLogger& logger, IAnalyticsManager& analyticsManager, CrashReporter& crashes,
                           Stage& stage, StringTables& texts)
    : logger_(logger), analyticsManager_(analyticsManager), crashes_(crashes), stage_(stage), texts_(texts) {}

void ErrorHandler::FromException(std::exception_ptr exception, const ErrorReport& report) {
  std::string message = exception ? console::describe(exception) : "";
  if (exception) {
    crashes_.log(message);
    crashes_.report(exception);
  }
  analyticsManager_.TrackCustomAnalyticsEvent(
      "Progression_Initial_Error", WithCurrency::No, WithWorldId::No,
      {{"content", std::int64_t(report.errorCode)}, {"world_id", report.worldId}});

  std::string line = "[" + std::to_string(report.errorCode) + "] " + report.crashMessage + " \n\t" + message;
  if (report.forceQuit) {
    if (exception) logger_.E(line + " \n\t " + report.userMessage);
    OpenDialog(report);
  } else if (exception) {
    logger_.W(line);
  }
}

void ErrorHandler::OpenDialog(const ErrorReport& report) {
  CrashUI* dialog = stage_.get<CrashUIManager>();
  if (report.dummyUI || !dialog) {  // the regular one comes with the content, which may be what is missing
    if (auto* dummy = stage_.get<CrashUIDummyScript>()) dialog = dummy;
  }
  if (dialog) dialog->ActivateCrashUI(report.errorCode, report.userMessage, report.buttonKey);
}

void ErrorHandler::LogMilestone(const std::string& milestoneDescription) {
  crashes_.log("[LOG.MILESTONE] " + milestoneDescription);
}

Task<> ErrorHandler::Alert(std::string message, std::string buttonText, std::string title) {
  auto* dialog = stage_.get<CrashUIManager>();
  if (!dialog) co_return;
  dialog->ActivateCustomCrashUI(
      {.message = std::move(message), .buttonText = std::move(buttonText), .title = std::move(title)});
  co_await dialog->WaitUntilClosed();
}

Task<> ErrorHandler::AlertNoConnection() {
  return Alert(texts_.text("Common", "CUI_NoConnection"), texts_.text("Common", "CUI_Retry"), {});
}

void ZephErrorHandlerInstaller::Install(Container& container) {
  container.signals().declare<SessionReloadStarted>(Audience::Optional);
  container.bind<SessionReloader>().atStart();
  container.bind<ErrorHandler>().asInterfaces().atStart();
}

void ZephCrashReportingInstaller::Install(Container& container) {
  container.bind<ZephCrashReporting>();
  container.bind<CrashReportingManager>().atStart();
}

}  // namespace ladle::zeph::inline error_handler
