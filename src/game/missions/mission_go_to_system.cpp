#include "game/missions/mission_go_to_system.hpp"

#include "foundation/scenes/registrator.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/missions/kinds/mission_places.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/unlock_popup_data.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline missions {

static constexpr char openType[] = "MissionGo";
static constexpr float lineZoom = 12, placeZoom = 10, cameraSpeed = 5;

MissionGoToSystem::MissionGoToSystem(IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                                     ProductContextAccessor& products, ProductLineContextAccessor& lines,
                                     const UnlockReadyAccessor& ready, const UnlockTimerAccessor& timers,
                                     CameraManager& camera, const universe::IWorldManager& world)
    : canvases_(canvases),
      screens_(screens),
      products_(products),
      lines_(lines),
      ready_(ready),
      timers_(timers),
      camera_(camera),
      world_(world) {}

bool MissionGoToSystem::CanUseGoTo(const QuorMissionBase& mission) {
  return dynamic_cast<const IGoToMission*>(&mission);
}

MissionGoToType MissionGoToSystem::MissionGoTo(const QuorMissionBase& mission) {
  if (auto* about = dynamic_cast<const IRecipeMission*>(&mission)) {
    GoToRecipe(about->RecipeIdentifier());
    return MissionGoToType::Recipe;
  }
  if (auto* about = dynamic_cast<const ICategoryMission*>(&mission)) {
    GoToRecipe(about->RecipeOfCategory());
    return MissionGoToType::Recipe;
  }
  if (auto* about = dynamic_cast<const IProductMission*>(&mission)) {
    GoToProduct(about->ProductIdentifier());
    return MissionGoToType::Product;
  }
  if (auto* about = dynamic_cast<const IWorldPositionMission*>(&mission)) {
    GoToRegistrator(about->RegistratorKey());
    return MissionGoToType::WorldRegistrator;
  }
  return MissionGoToType::None;
}

void MissionGoToSystem::GoToRecipe(const std::string& recipe) {
  canvases_.CloseAllCanvases(true);
  canvases_.RequestCanvas(screens_.MenuUIIdentifier(), RecipeContextUIData{openType, recipe});
}

void MissionGoToSystem::GoToProduct(const std::string& product) {
  canvases_.CloseAllCanvases(true);
  const ProductLineAccessor& line = lines_.Get(products_.Get(product).BelongingProductLine());
  if (!line.IsUnlocked()) return GoToLockedLine(line);
  canvases_.RequestCanvas(screens_.ProductLineUIIdentifier(),
                          ProductLineContextData{line.Identifier(), openType, product});
}

void MissionGoToSystem::GoToLockedLine(const ProductLineAccessor& line) {
  const int index = lines_.GetProductLineIndex(line.Identifier());
  Object* place = Place("productLinePosition" + toText(index));
  if (!place) return;
  if (!IsOnItsWay(line))
    canvases_.RequestCanvas(
        screens_.UnlockUIIdentifier(),
        UnlockPopupCanvasData{UnlockableType::ProductLineUnlock, line.Identifier(), index, line.UnlockPrice()});
  // Only the popup ends a stable lock.
  if (canvases_.IsCanvasOpen(screens_.UnlockUIIdentifier()))
    camera_.CameraStableLock(*place, lineZoom, std::nullopt, cameraSpeed);
  else
    camera_.CameraLockActivated(*place, lineZoom, std::nullopt, cameraSpeed);
}

bool MissionGoToSystem::IsOnItsWay(const ProductLineAccessor& line) const {
  const std::string key = UnlockableEventKeyGenerator::Generate(UnlockType::ProductLine, line.Identifier());
  auto timers = timers_.GetSavedTimers();
  return ready_.HasIdentifier(key) ||
         std::any_of(timers.begin(), timers.end(), [&](const EventInfo& timer) { return timer.Identifier == key; });
}

void MissionGoToSystem::GoToRegistrator(const std::string& key) {
  canvases_.CloseAllCanvases(true);
  if (Object* place = Place(key)) camera_.CameraLockActivated(*place, placeZoom, std::nullopt, cameraSpeed);
}

Object* MissionGoToSystem::Place(const std::string& key) const {
  zeph::Registrator* registrator = zeph::Registrator::Get(key, world_.WorldIdentifier());
  return registrator ? &registrator->object() : nullptr;
}

}  // namespace ladle::world::inline missions
