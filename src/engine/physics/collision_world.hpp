#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include <glm/ext/quaternion_float.hpp>
#include <glm/vec3.hpp>

#include "engine/physics/bounds.hpp"
#include "engine/space/ray.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// Names a collider in its world; never used twice.
enum class ColliderId : std::uint32_t { None };

/// One bit for each of 32 layers.
using LayerMask = std::uint32_t;
inline constexpr LayerMask everyLayer = ~LayerMask(0);

/// A solid shape somewhere in the world, or a zone that notices who is inside.
struct Collider {
  enum class Shape : std::uint8_t { Box, Sphere };
  /// Still things stand in people's way. Moving ones enter and leave zones. Zones are air to everything else.
  enum class Kind : std::uint8_t { Still, Moving, Zone };
  friend ENUM(Kind, Still, Moving, Zone);

  glm::vec3 centre{0};
  glm::quat rotation{1, 0, 0, 0};
  glm::vec3 halfSize{0.5f};  // of a sphere, x is the radius
  Shape shape = Shape::Box;
  Kind kind = Kind::Still;
  bool enabled = true;
  std::uint8_t layer = 0;
  std::string tag;
  void* owner = nullptr;  // never looked into
};

struct RayHit {
  ColliderId collider;
  void* owner;
  float distance;
  glm::vec3 point;
};

/// A moving collider came into a zone or left it. Either may have been removed since; the tags are those it had.
struct Crossing {
  enum class Way : std::uint8_t { Enter, Leave };
  Way way;
  ColliderId body, zone;
  std::string bodyTag, zoneTag;
};

/// The colliders of one loaded scene. Nothing here moves by itself: owners tell where their colliders are. Answers come
/// in the order in which colliders were added, so the same run gives the same answers.
class CollisionWorld {
 public:
  ColliderId add(Collider collider);
  /// Harmless when it has gone already, like all that follows.
  void remove(ColliderId id);
  void change(ColliderId id, Collider collider);
  void place(ColliderId id, const glm::vec3& centre, const glm::quat& rotation);
  void setEnabled(ColliderId id, bool enabled);

  /// Good until a collider is added or removed; none when this one has gone.
  const Collider* find(ColliderId id) const;
  /// The upright box round a collider, enabled or not; an empty one when it has gone.
  Bounds bounds(ColliderId id) const;

  /// The first thing that a ray without end meets. Whatever the ray starts in is not met.
  std::optional<RayHit> cast(const Ray& ray, LayerMask layers = everyLayer) const;
  /// All that it meets, nearest first.
  std::vector<RayHit> castAll(const Ray& ray, LayerMask layers = everyLayer) const;

  /// Whether something still reaches into the box.
  bool isOccupied(const Bounds& box, LayerMask layers = everyLayer) const;

  /// Who entered and left zones since the last sweep; call it each fixed step. Who is switched off, or removed, leaves.
  /// The answer is good until the next sweep, whatever is done about it.
  const std::vector<Crossing>& sweep();

 private:
  struct Entry {
    ColliderId id;
    Bounds bounds;
    Collider collider;
  };
  Entry* entry(ColliderId id);
  void stir(const Collider& changed) { stirred_ |= changed.kind != Collider::Kind::Still; }
  std::vector<Crossing> meetings() const;

  std::vector<Entry> entries_;  // ids rise
  std::uint32_t lastId_ = 0;
  bool stirred_ = false;          // a moving collider or a zone changed since the last sweep
  std::vector<Crossing> inside_;  // an entering for each body in each zone
  std::vector<Crossing> crossings_;
};

}  // namespace ladle
