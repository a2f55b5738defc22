#include "engine/world/path_walker.hpp"

#include "engine/scene/scene.hpp"
#include "engine/world/box_collider.hpp"
#include "engine/world/crowd.hpp"

namespace ladle {

using Walkers = PhaseList<PathWalker, Phase::Paths>;

FIELDS(PathWalker, speed_)

Ground::Ground(Scene& scene)
    : grid_([&colliders = scene.part<Colliders>()](const Bounds& box) {
        return colliders.world().isOccupied(box, Colliders::layer("Default"));
      }) {}

void PathWalker::created() {
  follower_.setSpeed(speed_);
  reached_ = follower_.reached.add([this] { Completion<>(arrival_).set(); });
}
void PathWalker::enabled() {
  follower_.setGrid(&scene().part<Ground>().grid());
  scene().part<Walkers>().add(*this);
  scene().part<Crowd>().walkers.push_back(&object());
}
void PathWalker::disabled() {
  scene().part<Walkers>().remove(*this);
  std::erase(scene().part<Crowd>().walkers, &object());
}

Completion<> PathWalker::goTo(const glm::vec3& destination) {
  std::exchange(arrival_, Completion<>()).cancel();
  follower_.setDestination(destination);
  return arrival_;
}

glm::vec3 PathWalker::position() const {
  return object().position();
}
float PathWalker::yaw() const {
  return yawOf(object().forward());
}
void PathWalker::setPlace(const glm::vec3& position, float yaw) {
  object().setPosition(position);
  object().setRotation(fromEuler({0, yaw, 0}));
}

}  // namespace ladle
