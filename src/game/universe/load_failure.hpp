#pragma once
#include <exception>
#include <stdexcept>
#include <string>

#include "foundation/forward.hpp"
#include "game/startup/loading/full_disk.hpp"
#include "kernel/class.hpp"

namespace ladle::universe {

/// A failure of one of the universe's own classes, whose name it bears.
class UniverseException : public std::runtime_error {
 public:
  template <class Raiser>
  UniverseException(const Raiser& raiser, const std::string& message)
      : std::runtime_error("<b>Universe: " + std::string(classOf(raiser).name) + " Failure</b> : " + message) {}
};

/// Why a world could not be loaded: the error code that the player sees.
enum class LoadFailure {
  Download = 124,
  InitialLoader = 127,
  Unexpected = 128,
  Scene = 129,
  RemoteManifest = 130,
  NotInManifest = 131,
  AssetProvider = 133,
  Universe = 134,
  DiskFull = FullDisk::errorCode,
};

/// Thrown when a world can't begin for want of its content, which is neither on the device nor to be had now. Nothing
/// of it has been told yet: a journey Report()s it, while a start goes to another of the player's restaurants first.
struct ContentMissing : std::runtime_error {
  ContentMissing(LoadFailure failure, const std::string& message, std::string worldId, std::exception_ptr cause)
      : runtime_error(message), failure(failure), worldId(std::move(worldId)), cause(std::move(cause)) {}
  LoadFailure failure;
  std::string worldId;
  std::exception_ptr cause;
};

/// As fatal: the dialog's button begins the game anew, in the world that the player was in last. Where the cause is a
/// SaveOutOfReach, it says that instead.
void Report(zeph::IErrorHandler& errors, LoadFailure failure, std::exception_ptr cause, std::string crashMessage,
            std::string worldId);
void Report(zeph::IErrorHandler& errors, const ContentMissing& missing);

}  // namespace ladle::universe
