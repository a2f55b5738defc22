#pragma once
#include <string>

#include "game/data/values/world_session_identifier.hpp"
#include "kernel/task.hpp"

namespace ladle::universe {

/// The only one who loads, enters and unloads worlds. Several can be alive at once; the player is in the active one.
/// Its tasks are the universe's, so a button may start the switch that ends its own world:
///
///   universe_->SwitchWorld("ItalyWorld").forget();
///
/// What goes wrong is reported to the player and never thrown. A world's name stands for the present player's.
class IUniverseManager {
 public:
  virtual ~IUniverseManager() = default;

  /// Saves the active world, loads and enters the new one, and unloads the old. When the new one cannot be loaded, the
  /// player stays where he is.
  virtual Task<> SwitchWorld(WorldSessionIdentifier newWorld) = 0;
  /// Beside those that are alive, and not active. False when it failed, or is alive already.
  virtual Task<bool> LoadWorld(WorldSessionIdentifier world, bool isInitialLoad) = 0;
  /// It is not active afterwards.
  virtual Task<> ReloadWorld(WorldSessionIdentifier world) = 0;
  /// Saves it first.
  virtual Task<> UnloadWorld(WorldSessionIdentifier world) = 0;
  /// Does nothing for one that is not alive.
  virtual void SetActiveWorld(const WorldSessionIdentifier& world) = 0;

  Task<> SwitchWorld(std::string newWorld) { return SwitchWorld(SessionOf(std::move(newWorld))); }
  Task<bool> LoadWorld(std::string world) { return LoadWorld(SessionOf(std::move(world)), true); }
  Task<> ReloadWorld(std::string world) { return ReloadWorld(SessionOf(std::move(world))); }
  Task<> UnloadWorld(std::string world) { return UnloadWorld(SessionOf(std::move(world))); }
  void SetActiveWorld(std::string world) { SetActiveWorld(SessionOf(std::move(world))); }

  virtual bool ActiveWorldExists() const = 0;
  /// Named "Universe" when there is none.
  virtual WorldSessionIdentifier GetActiveWorld() const = 0;
  /// Of those that are alive.
  virtual int GetLoadedWorldCount() const = 0;
  /// How often it was asked to load in this session.
  virtual int GetWorldCount(const std::string& world) const = 0;
  /// "USWorld_2", as analytics calls the second of those times.
  std::string WithWorldCount(const std::string& world) const {
    return world + "_" + std::to_string(GetWorldCount(world));
  }

  // Handed on to the savers of the worlds that are loaded.
  virtual void SaveTimeStamp() = 0;
  virtual void SetLockSaveTimeStamp(bool locked) = 0;

 protected:
  virtual WorldSessionIdentifier SessionOf(std::string world) const = 0;
};

}  // namespace ladle::universe
