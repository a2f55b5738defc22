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

void Report(zeph::IErrorHandler& errors, LoadFailure failure, std::exception_ptr cause, std::string crashMessage,
            std::string worldId) {
  const char* advice =
      failure == LoadFailure::DiskFull
          ? FullDisk::advice
          : "To play this world we need to download new content. Please try again with a stable internet connection.";
  errors.FromException(cause, {.crashMessage = std::move(crashMessage),
                               .errorCode = codeOf(failure, cause),
                               .forceQuit = true,
                               .userMessage = advice,
                               .worldId = std::move(worldId)});
}

void Report(zeph::IErrorHandler& errors, const ContentMissing& missing) {
  Report(errors, missing.failure, missing.cause, missing.what(), missing.worldId);
}

}  // namespace ladle::universe
