#pragma once
#include <string>

#include "game/missions/forward.hpp"
#include "game/presentation/camera/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline ui {
class ProductGuide;
}

namespace ladle::world::inline missions {

enum class MissionGoToType { None, Recipe, Product, WorldRegistrator };
ENUM(MissionGoToType, None, Recipe, Product, WorldRegistrator)

/// The "Go" of a mission: closes what is open, and takes the player to where the mission is done.
class MissionGoToSystem final {
 public:
  INJECTED(MissionGoToSystem, (IUICanvasManager & canvases, const CanvasUIsAccessor& screens, ProductGuide& guide,
                               CameraManager& camera, const universe::IWorldManager& world));

  static bool CanUseGoTo(const QuorMissionBase& mission);
  MissionGoToType MissionGoTo(const QuorMissionBase& mission);

  void GoToRecipe(const std::string& recipe);
  /// To its line's panel, or else to the place of the next line to build.
  void GoToProduct(const std::string& product);
  void GoToRegistrator(const std::string& key);

 private:
  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  ProductGuide& guide_;
  CameraManager& camera_;
  const universe::IWorldManager& world_;
};

}  // namespace ladle::world::inline missions
