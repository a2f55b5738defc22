#include "game/service_sim/staff/arrival.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/prefab/prefab.hpp"
#include "engine/view/particle_view.hpp"
#include "foundation/logging/logger.hpp"
#include "game/service_sim/staff/staff_looks.hpp"

namespace ladle::world {

Component* MakeStaff(const zeph::Asset<Prefab>& prefab, const std::string& address, Object& parent,
                     zeph::IZephLogger& logger, std::string_view type, Component* (*find)(Object&)) {
  if (prefab) {
    Object& made = prefab->make(parent.scene(), &parent);
    if (Component* found = find(made)) return found;
    made.destroy();
  }
  logger.E("The template loaded from {0} has no {1} component", {address, type});
  return nullptr;
}

void Welcome(Object& person, int number, Arrival arrival) {
  auto* looks = person.getBelow<StaffLooks>();
  if (!looks) return;
  looks->Wear(number);
  if (arrival == Arrival::JustBought) DropIn(looks->object());
}

void DropIn(Object& thing) {
  glm::vec3 place = thing.localPosition();
  thing.setLocalPosition(place + glm::vec3(0, 1.5f, 0));
  Sequence(thing)
      .append(moveLocalTo(thing, place, 0.22).ease(Ease::InQuad))
      .call([&thing] {
        if (Object* dust = thing.find("Dust")) dust->get<ParticleView>()->play();
      })
      .append(scaleTo(thing, {1.15f, 0.8f, 1.15f}, 0.08))
      .append(scaleTo(thing, {1, 1, 1}, 0.27).ease(Ease::OutBack))
      .play(thing.scene());
}

}  // namespace ladle::world
