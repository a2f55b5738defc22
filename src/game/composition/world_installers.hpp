#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/scene_installer.hpp"
#include "game/data/forward.hpp"
#include "game/economy/accessors/recipe_theme_accessor.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/saving/save_settings.hpp"
#include "kernel/describe.hpp"

/// The core of a world's container, in the order of scenes/rules/10-Core.json. Where a line stands in its installer
/// decides when that object is initialised. Subsystems on top of the core bring installers of their own.
namespace ladle::world {

inline namespace installers {

/// The content and the save.
class DataInstaller final : public SceneInstaller {
 public:
  INJECT(DataInstaller, (universe::IWorldManager * world, Named<std::string*, "RegistratorGlobalIdentity"> identity,
                         Content* content));
  void Install(Container& container) override;

 private:
  DESCRIBED(DataInstaller);
  std::string flowGraphTriggerData_ = "graph-triggers/";  // a folder
  Content* content_ = nullptr;
  universe::IWorldManager* world_ = nullptr;
  std::string* identity_ = nullptr;
};

/// What reads the save for views, systems and each other.
class AccessorInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(AccessorInstaller);
};

/// What changes the save.
class ControllerInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(ControllerInstaller);
};

/// What keeps the world going.
class SystemInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(SystemInstaller);
  const SessionInfo* session_ = nullptr;
  SaveSettings saving_;
  WANTS(SystemInstaller, maybe(session_));
};

/// What the world's screens have in common.
class UserInterfaceInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(UserInterfaceInstaller);
  std::vector<RecipeTheme> recipeThemes_;
};

}  // namespace installers

inline namespace events {

/// The signals that are heard within the world.
class WorldEventInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(WorldEventInstaller);
};

}  // namespace events

}  // namespace ladle::world
