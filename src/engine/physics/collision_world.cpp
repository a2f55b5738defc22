/*
 * Answers ray, box and zone questions by walking one list of colliders kept in order of id,
 * without any spatial index. Adding or changing a collider also stores its upright bounds, which
 * box and zone questions compare first, so that the exact shape tests run only on near pairs.
 * Changes to anything but still colliders also set a flag, and sweep() works out meetings only
 * when it is set. It then compares them with those of the sweep before to tell who left and who
 * entered.
 */
#include "engine/physics/collision_world.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <tuple>
#include <utility>

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat3x3.hpp>

namespace ladle {
namespace {

/// Shapes that touch by less than this do not overlap, so that what stands side by side stays apart.
constexpr float skin = 1e-4f;

// The columns of the rotation are the box's edges, and their absolute parts, weighted by half
// size, add up to its reach. A half size of (2, 1, 1) turned 90 degrees about y reaches (1, 1, 2).
Bounds boundsOf(const Collider& collider) {
  if (collider.shape == Collider::Shape::Sphere) {
    return Bounds::around(collider.centre, glm::vec3(collider.halfSize.x));
  }
  auto turned = glm::mat3_cast(collider.rotation);
  auto reach = glm::abs(turned[0]) * collider.halfSize.x + glm::abs(turned[1]) * collider.halfSize.y +
               glm::abs(turned[2]) * collider.halfSize.z;
  return Bounds::around(collider.centre, reach);
}

// Works in the box's own frame, where clamping the sphere's centre gives the nearest point of the
// box. The conjugate undoes the rotation only if the quaternion has unit length. A centre inside
// the box is zero away and meets it, unless the radius is no more than the skin.
bool sphereMeetsBox(const Collider& sphere, const Collider& box) {
  auto seen = glm::conjugate(box.rotation) * (sphere.centre - box.centre);
  auto away = seen - glm::clamp(seen, -box.halfSize, box.halfSize);
  float radius = std::max(sphere.halfSize.x - skin, 0.f);
  return glm::dot(away, away) < radius * radius;
}

/// Two boxes are apart exactly when a gap shows along one of their edges or along a direction square to two of them.
bool boxMeetsBox(const Collider& a, const Collider& b) {
  auto turnA = glm::mat3_cast(a.rotation), turnB = glm::mat3_cast(b.rotation);
  auto between = b.centre - a.centre;
  auto gapAlong = [&](const glm::vec3& axis) {
    float length = glm::dot(axis, axis);
    // Their cross product is then nearly zero, and rounding could pass for a gap. The edges
    // themselves are tested as axes anyway.
    if (length < 1e-6f) return false;  // the two edges are parallel
    float reach = 0;
    for (int i = 0; i < 3; ++i) {
      reach += a.halfSize[i] * std::abs(glm::dot(turnA[i], axis)) + b.halfSize[i] * std::abs(glm::dot(turnB[i], axis));
    }
    // The axis is not normalised, so both distance and reach grow with its length, and the skin
    // must too. Unit boxes whose centres are 1 apart have reach 1, and 1 > 0.9999 counts as a gap.
    return std::abs(glm::dot(between, axis)) > reach - skin * std::sqrt(length);
  };
  for (int i = 0; i < 3; ++i) {
    if (gapAlong(turnA[i]) || gapAlong(turnB[i])) return false;
  }
  // Runs through each pair of edges: i = 5 takes edge 1 of a and edge 2 of b.
  for (int i = 0; i < 9; ++i) {
    if (gapAlong(glm::cross(turnA[i / 3], turnB[i % 3]))) return false;
  }
  return true;
}

bool meet(const Collider& a, const Collider& b) {
  using Shape = Collider::Shape;
  if (a.shape == Shape::Box) return b.shape == Shape::Box ? boxMeetsBox(a, b) : sphereMeetsBox(b, a);
  if (b.shape == Shape::Box) return sphereMeetsBox(a, b);
  return glm::distance(a.centre, b.centre) < a.halfSize.x + b.halfSize.x - skin;
}

/// How far along the ray it enters the collider from outside.
std::optional<float> enters(const Ray& ray, const Collider& collider) {
  auto from = ray.origin - collider.centre;
  if (collider.shape == Collider::Shape::Sphere) {
    // Distance to the point of the ray nearest the centre; this holds only for a direction of unit
    // length.
    float ahead = -glm::dot(from, ray.direction);
    auto aside = from + ray.direction * ahead;
    // Square of half the chord, negative when the ray misses. With radius 5, passing 3 aside, it
    // is 16; if the nearest point is 10 ahead, the ray enters at 10 - 4 = 6.
    float half = collider.halfSize.x * collider.halfSize.x - glm::dot(aside, aside);
    if (half < 0) return {};
    float distance = ahead - std::sqrt(half);
    return distance >= 0 ? std::optional(distance) : std::nullopt;
  }
  auto inward = glm::conjugate(collider.rotation);
  from = inward * from;
  auto direction = inward * ray.direction;
  // The ray is inside the box once it has entered all three pairs of faces and left none, so the
  // latest entry and the earliest exit count. From 5 before a face pair of half size 1, head on,
  // these are 4 and 6.
  float in = -INFINITY, out = INFINITY;
  for (int i = 0; i < 3; ++i) {
    // A ray along these faces never crosses them: it misses if it starts outside them, and
    // otherwise they set no limit. This also avoids dividing by zero.
    if (std::abs(direction[i]) < 1e-7f) {
      if (std::abs(from[i]) > collider.halfSize[i]) return {};
      continue;
    }
    float middle = -from[i] / direction[i], half = collider.halfSize[i] / std::abs(direction[i]);
    in = std::max(in, middle - half);
    out = std::min(out, middle + half);
  }
  return in >= 0 && in <= out ? std::optional(in) : std::nullopt;
}

// The layer must be below 32, as a longer shift is undefined.
bool canBeHit(const Collider& collider, LayerMask layers) {
  return collider.enabled && collider.kind != Collider::Kind::Zone && (layers >> collider.layer & 1);
}

/// What is in `some` and not in `others`; both by rising body and zone.
void addMissing(const std::vector<Crossing>& some, const std::vector<Crossing>& others, Crossing::Way way,
                std::vector<Crossing>& result) {
  // Tags stay out of the key, so a changed tag alone is no crossing.
  auto key = [](const Crossing& crossing) { return std::tie(crossing.body, crossing.zone); };
  auto other = others.begin();
  for (auto& one : some) {
    while (other != others.end() && key(*other) < key(one)) ++other;
    if (other != others.end() && key(*other) == key(one)) continue;
    // The copy keeps the tags from `some`, so a leaving carries those of the last meeting found,
    // even if the collider is gone.
    result.push_back(one);
    result.back().way = way;
  }
}

}  // namespace

// Ids start at 1, which leaves 0 for None, and appending keeps the list sorted for the binary
// search in entry().
ColliderId CollisionWorld::add(Collider collider) {
  ColliderId id{++lastId_};
  stir(collider);
  auto bounds = boundsOf(collider);
  entries_.push_back({id, bounds, std::move(collider)});
  return id;
}

void CollisionWorld::remove(ColliderId id) {
  auto* gone = entry(id);
  if (!gone) return;
  // Must come before erasing, which ends the entry that `gone` points to.
  stir(gone->collider);
  entries_.erase(entries_.begin() + (gone - entries_.data()));
}

void CollisionWorld::change(ColliderId id, Collider collider) {
  auto* changed = entry(id);
  if (!changed) return;
  // Both the old and the new kind count: a zone that becomes still must still let go of whoever
  // was inside.
  stir(changed->collider);
  stir(collider);
  changed->bounds = boundsOf(collider);
  changed->collider = std::move(collider);
}

void CollisionWorld::place(ColliderId id, const glm::vec3& centre, const glm::quat& rotation) {
  auto* placed = entry(id);
  if (!placed) return;
  placed->collider.centre = centre;
  placed->collider.rotation = rotation;
  placed->bounds = boundsOf(placed->collider);
  stir(placed->collider);
}

void CollisionWorld::setEnabled(ColliderId id, bool enabled) {
  auto* changed = entry(id);
  if (!changed || changed->collider.enabled == enabled) return;
  changed->collider.enabled = enabled;
  stir(changed->collider);
}

CollisionWorld::Entry* CollisionWorld::entry(ColliderId id) {
  // Relies on rising ids. The pointer goes stale when the list grows or shrinks.
  auto place = std::lower_bound(entries_.begin(), entries_.end(), id,
                                [](const Entry& entry, ColliderId id) { return entry.id < id; });
  return place != entries_.end() && place->id == id ? &*place : nullptr;
}

const Collider* CollisionWorld::find(ColliderId id) const {
  auto* found = const_cast<CollisionWorld*>(this)->entry(id);
  return found ? &found->collider : nullptr;
}

Bounds CollisionWorld::bounds(ColliderId id) const {
  auto* found = const_cast<CollisionWorld*>(this)->entry(id);
  return found ? found->bounds : Bounds();
}

std::vector<RayHit> CollisionWorld::castAll(const Ray& ray, LayerMask layers) const {
  std::vector<RayHit> hits;
  for (auto& [id, bounds, collider] : entries_) {
    if (!canBeHit(collider, layers)) continue;
    if (auto distance = enters(ray, collider)) {
      hits.push_back({id, collider.owner, *distance, ray.origin + ray.direction * *distance});
    }
  }
  // Equal distances fall back to the id, which keeps the order the same from run to run.
  std::sort(hits.begin(), hits.end(),
            [](auto& a, auto& b) { return std::tie(a.distance, a.collider) < std::tie(b.distance, b.collider); });
  return hits;
}

std::optional<RayHit> CollisionWorld::cast(const Ray& ray, LayerMask layers) const {
  auto hits = castAll(ray, layers);
  return hits.empty() ? std::nullopt : std::optional(hits.front());
}

bool CollisionWorld::isOccupied(const Bounds& box, LayerMask layers) const {
  Collider asked;
  asked.centre = box.centre();
  asked.halfSize = box.size() * 0.5f;
  for (auto& [id, bounds, collider] : entries_) {
    // The bounds of a turned box hold more than the box does, so an overlap here only leads on to
    // the exact test.
    if (!bounds.overlaps(box) || collider.kind != Collider::Kind::Still || !canBeHit(collider, layers)) continue;
    if (meet(asked, collider)) return true;
  }
  return false;
}

// Bodies in the outer loop and zones in the inner one, both by id, give the order that
// addMissing() needs. Layers play no part here.
std::vector<Crossing> CollisionWorld::meetings() const {
  std::vector<const Entry*> zones;
  for (auto& entry : entries_) {
    if (entry.collider.enabled && entry.collider.kind == Collider::Kind::Zone) zones.push_back(&entry);
  }
  std::vector<Crossing> found;
  for (auto& [id, bounds, collider] : entries_) {
    if (!collider.enabled || collider.kind != Collider::Kind::Moving) continue;
    for (auto* zone : zones) {
      if (!bounds.overlaps(zone->bounds) || !meet(collider, zone->collider)) continue;
      found.push_back({Crossing::Way::Enter, id, zone->id, collider.tag, zone->collider.tag});
    }
  }
  return found;
}

const std::vector<Crossing>& CollisionWorld::sweep() {
  crossings_.clear();
  if (!std::exchange(stirred_, false)) return crossings_;
  auto now = meetings();
  addMissing(inside_, now, Crossing::Way::Leave, crossings_);
  addMissing(now, inside_, Crossing::Way::Enter, crossings_);
  // Replaced only after both comparisons, which need the old meetings. A body that went from zone
  // 3 to zone 4 gives a leaving of 3, then an entering of 4; one that came and went between two
  // sweeps gives nothing.
  inside_ = std::move(now);
  return crossings_;
}

}  // namespace ladle
