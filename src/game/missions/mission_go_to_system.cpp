/*
 * Takes the player to the place where a mission is done, chosen by the interfaces that the mission
 * implements. MissionGoTo tries recipe, product and world position in that order, and hands the
 * mission's key to the matching GoTo method. Each of those closes the open canvases before it
 * opens a panel or moves the camera, so that its own result is not closed with the rest.
 */
#include "game/missions/mission_go_to_system.hpp"

#include "foundation/scenes/registrator.hpp"
#include "game/missions/kinds/mission_places.hpp"
#include "game/missions/kinds/quor_mission.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/production/ui/product_guide.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"

namespace ladle::world::inline missions {

static constexpr char openType[] = "MissionGo";
static constexpr float placeZoom = 10, cameraSpeed = 5;

MissionGoToSystem::MissionGoToSystem(IUICanvasManager& canvases, const CanvasUIsAccessor& screens, ProductGuide& guide,
                                     CameraManager& camera, const universe::IWorldManager& world)
    : canvases_(canvases), screens_(screens), guide_(guide), camera_(camera), world_(world) {}

bool MissionGoToSystem::CanUseGoTo(const QuorMissionBase& mission) {
  return dynamic_cast<const IGoToMission*>(&mission);
}

// The first match wins: a mission with both a recipe and a product goes to the recipe. With none
// of the three interfaces the answer is None, and the open canvases stay as they are.
MissionGoToType MissionGoToSystem::MissionGoTo(const QuorMissionBase& mission) {
  if (auto* about = dynamic_cast<const IRecipeMission*>(&mission)) {
    GoToRecipe(about->RecipeIdentifier());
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
  guide_.GoTo(product, openType);
}

void MissionGoToSystem::GoToRegistrator(const std::string& key) {
  canvases_.CloseAllCanvases(true);
  // The key is looked up within the present world. Without such a place the camera stays where it
  // is, though the canvases are closed and MissionGoTo still answers WorldRegistrator.
  if (zeph::Registrator* place = zeph::Registrator::Get(key, world_.WorldIdentifier()))
    camera_.CameraLockActivated(place->object(), placeZoom, std::nullopt, cameraSpeed);
}

}  // namespace ladle::world::inline missions
