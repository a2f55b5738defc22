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

/// Why a world can't be opened. Nothing of it has been told yet: a journey Report()s it, while a start goes to another
/// of the player's restaurants first.
struct WorldUnavailable : std::runtime_error {
  WorldUnavailable(LoadFailure failure, const std::string& message, std::string worldId, std::exception_ptr cause)
      : runtime_error(message), failure(failure), worldId(std::move(worldId)), cause(std::move(cause)) {}
  LoadFailure failure;
  std::string worldId;
  std::exception_ptr cause;
};

/// As fatal: the dialog's button begins the game anew, in the world that the player was in last. Where the cause is a
/// SaveOutOfReach, it says that instead.
void Report(zeph::IErrorHandler& errors, const WorldUnavailable& world);
/// The same after a journey, from which that button leads back, and says so.
void ReportJourney(zeph::IErrorHandler& errors, const WorldUnavailable& world);
/// For those who look into it: the player goes on in another world.
void ReportQuietly(zeph::IErrorHandler& errors, const WorldUnavailable& world);

}  // namespace ladle::universe
