#pragma once
#include "engine/forward.hpp"
#include "foundation/errors/errors.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/container.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline error_handler {

class ErrorHandler final : public Lifetime, public IErrorHandler {
 public:
  INJECTED(ErrorHandler, (IZephLogger & logger, IAnalyticsManager& analyticsManager, CrashReporter& crashes,
                          Stage& stage, StringTables& texts));

  void FromException(std::exception_ptr exception, const ErrorReport& report) override;
  void LogMilestone(const std::string& milestoneDescription) override;
  Task<> Alert(std::string message, std::string buttonText, std::string title) override;
  Task<> AlertNoConnection() override;

 private:
  void OpenDialog(const ErrorReport& report);

  IZephLogger& logger_;
  IAnalyticsManager& analyticsManager_;
  CrashReporter& crashes_;
  Stage& stage_;
  StringTables& texts_;
};

/// Offers IErrorHandler and SessionReloader, and declares SessionReloadStarted: for the project's container.
class ZephErrorHandlerInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

/// Offers ZephCrashReporting.
class ZephCrashReportingInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::zeph::inline error_handler
