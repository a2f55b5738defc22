/*
 * Seats passengers and lets them out by making them children of the seat or place and moving them
 * to its origin, with a hop if it can be seen.
 */
#include "game/boosts/shows/passenger.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "game/agents/movement.hpp"

namespace ladle::world {

namespace {

void hopOnto(Object& passenger, Object& parent) {
  constexpr float height = 1.1f;
  constexpr double time = 0.4;
  need<Movement>(passenger).TeleportToLocation(passenger.position());  // ends a hop or a slide
  // With either of them hidden there is no hop to see, so he is put in place at once.
  if (!passenger.isActive() || !parent.isActive()) {
    passenger.setParent(&parent, Object::Keep::LocalPose);
    return passenger.setLocalPose({});
  }
  passenger.setParent(&parent);
  passenger.setLocalScale(glm::vec3(1));
  passenger.setLocalEuler({0, 0, 0});
  jumpLocalTo(passenger, glm::vec3(0), height, 1, time);
}

}  // namespace

void TakeSeat(Object& passenger, Object* seat) {
  need<Movement>(passenger).ChangeMobility(false);
  if (seat) hopOnto(passenger, *seat);
  passenger.setActive(seat);
}

void GetOut(Object& passenger, Object& place) {
  // Hopping comes before showing him: a passenger who was hidden appears at the place without a
  // hop.
  hopOnto(passenger, place);
  passenger.setActive(true);
  need<Movement>(passenger).ChangeMobility(true);
}

}  // namespace ladle::world
