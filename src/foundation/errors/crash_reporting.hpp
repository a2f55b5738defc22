#pragma once
#include <string_view>

#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::zeph::inline error_handler {

/// What crash reports say of the player's situation.
class ZephCrashReporting {
 public:
  static constexpr const char *LEVEL_KEY = "Level", *WORLD_KEY = "World", *IS_FIRST_SESSION_KEY = "IsFirstSession",
                              *OPENING_STATE_KEY = "OpeningState";

  INJECTED(ZephCrashReporting, (CrashReporter & reports)) : reports_(reports) {}

  /// Nothing is known yet.
  void SetKeysInitial();
  void SetLevelKey(std::string_view value);
  void SetWorldKey(std::string_view value);
  void SetIsWorldSession(bool isFirst);
  /// How far the start, or the loading of a world, has come.
  void SetOpeningState(std::string_view value);

 private:
  CrashReporter& reports_;
};

/// Notes in the log that there are crash reports.
struct CrashReportingManager {
  INJECTED(CrashReportingManager, (IZephLogger & logger));
};

}  // namespace ladle::zeph::inline error_handler
