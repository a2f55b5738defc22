/*
 * Moves what is seen of a walking character aside when others come near, while its object stays on
 * its way. Enabled components enter a list kept by the scene. Late in each frame each one works
 * out its velocity, adds up the dodges it needs from the others, takes a limited step towards the
 * sum and shifts its seen parts by the result.
 */
#include "game/agents/elbow_room.hpp"

#include <algorithm>

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/scene/scene.hpp"
#include "engine/world/box_collider.hpp"
#include "engine/world/path_walker.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world {

FIELDS(ElbowRoom, seen_, room_)

namespace {

constexpr float tiny = 0.001f;
constexpr float girth = 0.9f;
constexpr float foresight = 0.15f;  // seconds
constexpr float widestDodge = 1, dodgeSpeed = 2.5f;

struct Passers {
  explicit Passers(Scene&) {}
  std::vector<const ElbowRoom*> all;
};

glm::vec3 atMost(const glm::vec3& step, float most) {
  float length = glm::length(step);
  return length > most ? step * (most / length) : step;
}

}  // namespace

glm::vec3 Walker::DodgeFor(const Walker& other, float room) const {
  glm::vec3 apart = place + dodge - other.place - other.dodge, closing = velocity - other.velocity;
  // Beyond twice the room nobody matters: with 1.2 that is 2.4 units.
  if (glm::dot(apart, apart) > 4 * room * room) return glm::vec3(0);
  // Looks ahead to where the two are nearest, at most 0.15 seconds. One unit apart and closing at
  // 4, they will be 0.4 apart, so a room of 1.2 asks for a dodge of 0.8. The tiny term avoids
  // dividing by zero when neither moves against the other.
  apart += closing * std::clamp(-glm::dot(apart, closing) / (glm::dot(closing, closing) + tiny), 0.f, foresight);
  if (glm::length(apart) < tiny) apart = glm::vec3(closing.z + tiny, 0, -closing.x) * tiny;  // head on: to his right
  glm::vec3 away = glm::normalize(apart);
  // His present dodge is taken out again, so the answer is the whole offset from his way and not
  // an addition to it.
  return away * std::max(room - glm::dot(apart - dodge, away), 0.f);
}

void Walker::Dodge(const glm::vec3& wanted, const PathGrid& ground, const CollisionWorld& furniture, float delta) {
  if (wanted == dodge) return;
  auto isFree = [&](const glm::vec3& aside) {
    glm::vec3 feet = place + aside;
    if (ground.isGround(feet)) return true;
    Bounds body{feet + glm::vec3(-girth / 2, 0.2f, -girth / 2), feet + glm::vec3(girth / 2, 1, girth / 2)};
    return !furniture.isOccupied(body, Colliders::layer("Default"));
  };
  float most = dodgeSpeed * delta;
  glm::vec3 change = atMost(wanted, widestDodge) - dodge;
  // The way back is not eased: its last step lands exactly on zero, which the comparison at the
  // top needs to come to rest.
  if (wanted != glm::vec3(0)) change *= std::min(delta * 8, 1.f);  // or he would tremble between two others
  glm::vec3 next = dodge + atMost(change, most);
  // A blocked step is not taken. If even the present dodge has become blocked, he draws back
  // towards his way.
  if (isFree(next))
    dodge = next;
  else if (!isFree(dodge))
    dodge -= atMost(dodge, most);
}

const std::vector<const ElbowRoom*>& ElbowRoom::AllOf(Scene& scene) {
  return scene.part<Passers>().all;
}

void ElbowRoom::enabled() {
  scene().part<Passers>().all.push_back(this);
  self_ = {.place = object().position()};
  // Taken only the first time, since on a later enabling the parts may still be standing aside.
  if (homes_.empty())
    for (auto& thing : seen_) homes_.push_back(thing->localPosition());
}

void ElbowRoom::disabled() {
  std::erase(scene().part<Passers>().all, this);
}

void ElbowRoom::lateUpdate() {
  const glm::vec3 place = object().position();
  const auto delta = float(Loop::current().clock().delta());
  const bool isWalking = place != self_.place;
  // One who has just stopped still gets through once more, so that the others no longer read his
  // old velocity.
  if (delta <= 0 || (!isWalking && self_.dodge == glm::vec3(0) && self_.velocity == glm::vec3(0))) return;
  self_.velocity = (place - self_.place) / delta;
  self_.place = place;

  glm::vec3 wanted(0);
  // Who stands wants no dodge, and so drifts back to his place.
  if (isWalking)
    for (const ElbowRoom* other : AllOf(scene()))
      if (other != this) wanted += self_.DodgeFor(other->self_, std::max(room_, other->room_));
  if (wanted == self_.dodge) return;
  if (!furniture_) {
    ground_ = &scene().part<Ground>().grid();
    furniture_ = &scene().part<Colliders>().world();
  }
  self_.Dodge(wanted, *ground_, *furniture_, delta);
  // The dodge is in world directions, but the parts are placed in the character's own, so his
  // rotation is undone first.
  const glm::vec3 aside = glm::conjugate(object().rotation()) * self_.dodge;
  for (std::size_t i = 0; i < seen_.size(); ++i) seen_[i]->setLocalPosition(homes_[i] + aside);
}

}  // namespace ladle::world
