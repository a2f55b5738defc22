#pragma once
#include <functional>
#include <memory>
#include <string>

#include <glm/vec3.hpp>

#include "game/data/forward.hpp"
#include "game/data/values/time_stamp.hpp"
#include "game/data/values/world_session_identifier.hpp"
#include "kernel/event.hpp"

namespace ladle::universe {

/// What a world is made of. What belongs to the universe is one object for all loaded worlds.
struct DataForWorld {
  std::shared_ptr<const ladle::UniverseData> UniverseData;
  std::shared_ptr<const ladle::EconomicData> EconomicData;
  std::shared_ptr<const ladle::MissionData> MissionData;
  std::shared_ptr<const ladle::VisualData> VisualData;
  std::shared_ptr<PersistentStateData> StateData;
  std::shared_ptr<PersistentUniverseStateData> UniverseStateData;
  std::shared_ptr<const PersistentStateData> InitialStateData{};  // of a new player; only while an old save is mended
};

/// What a loaded world knows of itself.
class IWorldManager {
 public:
  virtual ~IWorldManager() = default;

  virtual const WorldSessionIdentifier& Identifier() const = 0;
  const std::string& WorldIdentifier() const { return Identifier().worldIdentifier; }
  const std::string& UserIdentifier() const { return Identifier().userIdentifier; }
  /// Its place among those that are loaded.
  virtual int WorldIndex() const = 0;
  /// Where its scene's origin stands: worlds that are alive together are kept apart.
  virtual glm::vec3 GetGlobalWorldCenter() const = 0;
  /// Its initial loaders are through.
  virtual bool LoadingComplete() const = 0;
  /// Its save came from another version of the content, and was mended.
  virtual bool PortRequired() const = 0;
  virtual const DataForWorld& Data() const = 0;
  virtual IWorldBoundDataSaver& DataSaver() = 0;

  /// The player is in this world now.
  virtual bool IsActive() const = 0;
  virtual void SetActive(bool value) = 0;
  /// Calls back at once, and whenever it changes.
  virtual Subscription BindToWorldState(std::function<void(bool isActive)> callback) = 0;

  /// When the player was here before, as the save said when it was loaded.
  virtual TimeStamp PreviousLoadLastLogOutTimeStamp() const = 0;

  bool IsEventPopupShownInSession = false;
};

/// Mends the save of a world whose content has changed since. Fixers are made and called before anything else of the
/// world is made, so their constructors ask for data and services only; whatever reads the save they take as a Lazy.
class IWorldDataFixer {
 public:
  virtual ~IWorldDataFixer() = default;
  virtual void FixData() = 0;
};

/// Brings what a subsystem has saved to its present form: after all fixers, before anything is initialised.
class ISystemVersion {
 public:
  virtual ~ISystemVersion() = default;
  virtual void CheckVersion() = 0;
};

}  // namespace ladle::universe
