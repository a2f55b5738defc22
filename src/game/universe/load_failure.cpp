#include "game/universe/load_failure.hpp"

#include "foundation/errors/errors.hpp"
#include "game/data/saves/persistent_user_data_loader.hpp"

namespace ladle::universe {

static int codeOf(LoadFailure failure, const std::exception_ptr& cause) {
  try {
    if (cause) std::rethrow_exception(cause);
  } catch (const SaveOutOfReach&) {
    return SaveOutOfReach::errorCode;
  } catch (...) {  // whatever it is, the caller knows what it means
  }
  return int(failure);
}

static zeph::ErrorReport reportOf(const WorldUnavailable& world) {
  const char* advice =
      world.failure == LoadFailure::DiskFull
          ? FullDisk::advice
          : "To play this world we need to download new content. Please try again with a stable internet connection.";
  return {.crashMessage = world.what(),
          .errorCode = codeOf(world.failure, world.cause),
          .forceQuit = true,
          .userMessage = advice,
          .worldId = world.worldId};
}

void Report(zeph::IErrorHandler& errors, const WorldUnavailable& world) {
  errors.FromException(world.cause, reportOf(world));
}

void ReportJourney(zeph::IErrorHandler& errors, const WorldUnavailable& world) {
  zeph::ErrorReport report = reportOf(world);
  report.buttonKey = "CUI_Back";
  errors.FromException(world.cause, report);
}

void ReportQuietly(zeph::IErrorHandler& errors, const WorldUnavailable& world) {
  zeph::ErrorReport report = reportOf(world);
  report.forceQuit = false;
  errors.FromException(world.cause, report);
}

}  // namespace ladle::universe
