#include "engine/world/box_collider.hpp"

#include <algorithm>
#include <bit>

#include <glm/glm.hpp>

#include "engine/scene/scene.hpp"
#include "kernel/console.hpp"
#include "kernel/loop.hpp"

namespace ladle {

FIELDS(BoxCollider, kind_, centre_, size_)

void BoxCollider::setKind(Kind kind) {
  bool wasActive = isActive();
  if (wasActive) disabled();
  kind_ = kind;
  if (wasActive) enabled();
}

void BoxCollider::setBox(const glm::vec3& centre, const glm::vec3& size) {
  centre_ = centre;
  size_ = size;
  changed();
}

void BoxCollider::changed() {
  if (id_ != ColliderId::None) scene().part<Colliders>().world_.change(id_, collider());
}

Collider BoxCollider::collider() const {
  Pose pose = toPose(object().matrix());
  Collider made;
  made.centre = object().toWorld(centre_);
  made.rotation = pose.rotation;
  made.halfSize = glm::abs(size_ * pose.scale) / 2.f;
  made.kind = kind_;
  made.layer = std::uint8_t(std::countr_zero(Colliders::layer(object().layer())));
  made.tag = object().tag();
  made.owner = const_cast<BoxCollider*>(this);
  return made;
}

Bounds BoxCollider::bounds() const {
  CollisionWorld alone;
  return alone.bounds(alone.add(collider()));
}

void BoxCollider::enabled() {
  auto& all = scene().part<Colliders>();
  id_ = all.world_.add(collider());
  poseVersion_ = object().poseVersion();
  (kind_ == Kind::Moving ? all.moving_ : all.still_).push_back(this);
}

void BoxCollider::disabled() {
  auto& all = scene().part<Colliders>();
  all.world_.remove(std::exchange(id_, ColliderId::None));
  std::erase(kind_ == Kind::Moving ? all.moving_ : all.still_, this);
}

Colliders::Colliders(Scene&) {
  step_ = Loop::current().on(Phase::FixedStep, [this] { tellCrossings(); });
}

LayerMask Colliders::layer(std::string_view name) {
  static std::vector<std::string> names;
  auto known = std::find(names.begin(), names.end(), name);
  if (known == names.end()) {
    if (names.size() == 32) {
      console::error("there are more than 32 layers; \"" + std::string(name) + "\" counts as \"" + names[0] + "\"");
      return 1;
    }
    known = names.insert(known, std::string(name));
  }
  return LayerMask(1) << (known - names.begin());
}

void Colliders::follow(BoxCollider& collider) {
  unsigned version = collider.object().poseVersion();
  if (version == std::exchange(collider.poseVersion_, version)) return;
  world_.change(collider.id_, collider.collider());
}

const CollisionWorld& Colliders::world() {
  for (auto* list : {&still_, &moving_})
    for (BoxCollider* collider : *list) follow(*collider);
  return world_;
}

std::vector<Colliders::Hit> Colliders::castAll(const Ray& ray, LayerMask layers) {
  std::vector<Hit> hits;
  for (auto& hit : world().castAll(ray, layers))
    hits.push_back({static_cast<BoxCollider*>(hit.owner), hit.distance, hit.point});
  return hits;
}

std::optional<Colliders::Hit> Colliders::cast(const Ray& ray, LayerMask layers) {
  auto hit = world().cast(ray, layers);
  if (!hit) return std::nullopt;
  return Hit{static_cast<BoxCollider*>(hit->owner), hit->distance, hit->point};
}

void Colliders::tellCrossings() {
  for (BoxCollider* collider : moving_) follow(*collider);
  auto& crossings = world_.sweep();
  if (crossings.empty()) return;
  struct Meeting {
    bool isEntering;
    Ref<BoxCollider> body, zone;
  };
  auto find = [this](ColliderId id) {
    const Collider* collider = world_.find(id);
    return Ref<BoxCollider>(collider ? static_cast<BoxCollider*>(collider->owner) : nullptr);
  };
  std::vector<Meeting> meetings;
  for (auto& crossing : crossings)
    meetings.push_back({crossing.way == Crossing::Way::Enter, find(crossing.body), find(crossing.zone)});
  for (auto& meeting : meetings) {
    for (auto [own, other] : {std::pair(meeting.zone, meeting.body), std::pair(meeting.body, meeting.zone)}) {
      if (!own || !other) continue;  // who was removed leaves silently
      for (std::size_t i = 0; i < own->object().components().size() && own && other; ++i) {
        auto* listener = dynamic_cast<ZoneListener*>(own->object().components()[i].get());
        if (!listener) continue;
        try {
          meeting.isEntering ? listener->entered(*other) : listener->left(*other);
        } catch (...) {
          console::report(std::current_exception(), "crossing into \"" + own->object().path() + "\"");
        }
      }
    }
  }
}

}  // namespace ladle
