#pragma once
#include <vector>

#include "engine/scene/scene_installer.hpp"
#include "game/economy/accessors/recipe_theme_accessor.hpp"
#include "game/world_core/saving/save_settings.hpp"
#include "kernel/describe.hpp"

namespace ladle::inline data {
struct SessionInfo;
}
namespace ladle::universe {
class IWorldManager;
}

/// What a world's container is made of. Each world's scene has one of each, in the order in which they stand here. A
/// new controller, accessor or system takes one line in its installer; where it stands decides when it is initialised.
namespace ladle::world {

inline namespace installers {

/// The content and the save.
class DataInstaller final : public SceneInstaller {
 public:
  INJECT(DataInstaller, (universe::IWorldManager * world, Named<std::string*, "RegistratorGlobalIdentity"> identity));
  void Install(Container& container) override;

 private:
  DESCRIBED(DataInstaller);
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
  INJECT(SystemInstaller, (const SessionInfo* session));
  void Install(Container& container) override;

 private:
  DESCRIBED(SystemInstaller);
  const SessionInfo* session_ = nullptr;
  SaveSettings saving_;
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
