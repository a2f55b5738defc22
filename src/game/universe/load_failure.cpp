#include "game/universe/load_failure.hpp"

#include "foundation/errors/errors.hpp"

namespace ladle::universe {

void Report(zeph::IErrorHandler& errors, LoadFailure failure, std::exception_ptr cause, std::string crashMessage,
            std::string worldId) {
  errors.FromException(
      cause,
      {.crashMessage = std::move(crashMessage),
       .errorCode = int(failure),
       .forceQuit = true,
       .userMessage =
           "To play this world we need to download new content. Please try again with a stable internet connection.",
       .worldId = std::move(worldId)});
}

}  // namespace ladle::universe
