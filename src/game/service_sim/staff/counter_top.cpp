/*
 * Sets up a station for its cook and shows the props of the dish he makes there. Occupy ties a
 * counter top to a station and asks the CookManager for a cook, who later finds his props through
 * PropsFor.
 */
#include "game/service_sim/staff/counter_top.hpp"

#include "engine/motion/animator.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/view/particle_view.hpp"
#include "game/presentation/effects/drop_in.hpp"
#include "game/service_sim/staff/cook_manager.hpp"

namespace ladle::world {

FIELDS(CookAnimation, recipeCategory_, parentObject_, food_, followsCook_)
FIELDS(CookPoint, workbench_, cookObjets_, waterParticles_)
FIELDS(CookPointBinder, manualList_, targetList_, onlyChildrenOfSelf_)
FIELDS(CounterTop, yellingPoints_, cookPoint_, saladPoint_)

void CookAnimation::ActivateObjects(const Object& cook, float haste) {
  if (followsCook_) {
    glm::vec3 place = parentObject_->localPosition();
    // Only x follows him, in the parent's space: props at (0, 1, 0.2) with the cook at local x =
    // 1.5 go to (1.5, 1, 0.2).
    place.x = parentObject_->parent()->toLocal(cook.position()).x;
    parentObject_->setLocalPosition(place);
  }
  parentObject_->setActive(true);
  if (auto* animator = parentObject_->get<Animator>()) animator->setSpeed(haste);
}

void CookAnimation::ShowFood(const std::string& mesh) {
  if (food_ && !mesh.empty()) food_->setMesh(mesh);
}

CookAnimation* CookPoint::PropsFor(RecipeAnimationCategory category) const {
  for (auto* props : cookObjets_->getAllBelow<CookAnimation>())
    if (props->CheckCookObject(category)) return props;
  return nullptr;
}

ParticleView& CookPoint::WaterParticles() const {
  return *waterParticles_;
}

void CounterTop::Inject(CookManager& cooks) {
  cooks_ = cooks;
}

void CounterTop::Occupy(world::CookPoint& station, Arrival arrival) {
  station_ = station;
  object().setPosition(station.object().position());
  object().setRotation(station.object().rotation());
  station.Workbench().setActive(true);
  if (arrival == Arrival::JustBought) DropIn(station.Workbench());
  // Comes last, because the manager may make the cook within this call and reads the position of
  // CookPoint then.
  cooks_->RequestNewCook(*this, arrival);
}

}  // namespace ladle::world
