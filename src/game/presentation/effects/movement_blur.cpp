/*
 * Leaves copies of the target's meshes along its way and fades them out. Each late update first
 * ages the copies and destroys those long out of use, then spawns new ones between the last pose
 * and the present one. Spawn takes a switched-off copy before it builds another, and resets last_
 * and sinceLast_, from which the next update measures.
 */
#include "game/presentation/effects/movement_blur.hpp"

#include <algorithm>

#include <glm/gtc/quaternion.hpp>

#include "engine/scene/scene.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world {

FIELDS(MovementBlur, target_, colour_, fadeoutTime_, spawnIntervalInUnits_, destructionTimer_,
       maximumTimeBetweenSpawns_)

Pose MovementBlur::PoseOf(const Object& object) {
  const glm::mat4& matrix = object.matrix();
  return {
      object.position(), object.rotation(), {glm::length(matrix[0]), glm::length(matrix[1]), glm::length(matrix[2])}};
}

void MovementBlur::enabled() {
  last_ = PoseOf(*target_);
  sinceLast_ = 0;
}

void MovementBlur::disabled() {
  for (BlurCopy& ghost : std::exchange(copies_, {}))
    if (ghost.root) ghost.root->destroy();
}

void MovementBlur::lateUpdate() {
  const auto delta = float(Loop::current().clock().delta());
  sinceLast_ += delta;
  for (BlurCopy& ghost : copies_) {
    ghost.age += delta;
    if (ghost.root->isOn()) Fade(ghost);
    if (ghost.age > fadeoutTime_ + destructionTimer_) ghost.root->destroy();
  }
  std::erase_if(copies_, [](const BlurCopy& ghost) { return !ghost.root; });

  // The start is copied, because each Spawn below overwrites last_.
  const Pose from = last_, now = PoseOf(*target_);
  const float distance = glm::distance(from.position, now.position);
  // With an interval of 0.7 and a way of 2, ghosts are left at 0.7 and 1.4, and the remaining 0.6
  // counts towards the next update. If delta is 0.02, they begin at ages 0.013 and 0.006, as if
  // left at the right moment. An interval of 0 would never get anywhere, hence the check on way.
  for (float way = spawnIntervalInUnits_; way > 0 && way < distance; way += spawnIntervalInUnits_) {
    float share = way / distance;
    Spawn({glm::mix(from.position, now.position, share), glm::slerp(from.rotation, now.rotation, share),
           glm::mix(from.scale, now.scale, share)},
          delta * (1 - share));
  }
  if (sinceLast_ >= maximumTimeBetweenSpawns_) Spawn(now, 0);
}

void MovementBlur::Spawn(const Pose& pose, float age) {
  auto idle = std::ranges::find_if(copies_, [](const BlurCopy& ghost) { return !ghost.root->isOn(); });
  BlurCopy& ghost = idle != copies_.end() ? *idle : copies_.emplace_back();
  if (!ghost.root) {
    ghost.root = scene().add("Ghost");
    Copy(*target_, *ghost.root, ghost);
  }
  for (auto& piece : ghost.pieces) {
    piece.copy->setActive(piece.original && piece.original->isOn());
    // The root stands directly in the scene and takes the pose in the world; the pieces below it
    // repeat the local poses of their originals.
    if (piece.original) piece.copy->setLocalPose(piece.copy == ghost.root ? pose : piece.original->localPose());
  }
  ghost.age = age;
  Fade(ghost);
  last_ = pose;
  sinceLast_ = 0;
}

void MovementBlur::Copy(Object& original, Object& copy, BlurCopy& ghost) const {
  MeshView* view = nullptr;
  if (auto* look = original.get<MeshView>(); look && !look->mesh().empty()) {
    view = &copy.add<MeshView>();
    view->setMesh(look->mesh());
    view->setFlash({colour_.r, colour_.g, colour_.b, 1});
  }
  ghost.pieces.push_back({original, copy, view});
  for (auto& child : original.children())
    if (child->getBelow<MeshView>()) Copy(*child, copy.addChild(child->name()), ghost);
}

void MovementBlur::Fade(BlurCopy& ghost) const {
  // Switching the root off is also what marks the ghost as free for Spawn.
  if (ghost.age >= fadeoutTime_) return ghost.root->setActive(false);
  // At half of fadeoutTime_ an alpha of 0.5 has come down to 0.25.
  for (auto& piece : ghost.pieces)
    if (piece.view) piece.view->setColour(Colour().faded(colour_.a * (1 - ghost.age / fadeoutTime_)));
}

}  // namespace ladle::world
