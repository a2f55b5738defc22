#include "game/universe/load_failure.hpp"

#include "foundation/errors/errors.hpp"

namespace ladle::universe {

void Report(zeph::IErrorHandler& errors, LoadFailure failure, std::exception_ptr cause, std::string crashMessage,
            std::string worldId) {
  const char* advice =
      failure == LoadFailure::DiskFull
          ? FullDisk::advice
          : "To play this world we need to download new content. Please try again with a stable internet connection.";
  errors.FromException(cause, {.crashMessage = std::move(crashMessage),
                               .errorCode = int(failure),
                               .forceQuit = true,
                               .userMessage = advice,
                               .worldId = std::move(worldId)});
}

}  // namespace ladle::universe
