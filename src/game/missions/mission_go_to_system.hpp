#pragma once
#include <string>

#include "engine/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/missions/forward.hpp"
#include "game/presentation/camera/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/injected.hpp"

namespace ladle::world::inline missions {

enum class MissionGoToType { None, Recipe, Product, WorldRegistrator };
ENUM(MissionGoToType, None, Recipe, Product, WorldRegistrator)

/// The "Go" of a mission: closes what is open, and takes the player to where the mission is done.
class MissionGoToSystem final {
 public:
  INJECTED(MissionGoToSystem,
           (IUICanvasManager & canvases, const CanvasUIsAccessor& screens, ProductContextAccessor& products,
            ProductLineContextAccessor& lines, const UnlockReadyAccessor& ready, const UnlockTimerAccessor& timers,
            CameraManager& camera, const universe::IWorldManager& world));

  static bool CanUseGoTo(const QuorMissionBase& mission);
  MissionGoToType MissionGoTo(const QuorMissionBase& mission);

  void GoToRecipe(const std::string& recipe);
  /// To its line's panel, or else to the place where that line can be bought.
  void GoToProduct(const std::string& product);
  void GoToRegistrator(const std::string& key);

 private:
  void GoToLockedLine(const ProductLineAccessor& line);
  bool IsOnItsWay(const ProductLineAccessor& line) const;
  Object* Place(const std::string& key) const;

  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  ProductContextAccessor& products_;
  ProductLineContextAccessor& lines_;
  const UnlockReadyAccessor& ready_;
  const UnlockTimerAccessor& timers_;
  CameraManager& camera_;
  const universe::IWorldManager& world_;
};

}  // namespace ladle::world::inline missions
