#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include <glm/vec3.hpp>

#include "engine/physics/collision_world.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// Gives its object a solid box, or makes it a zone that notices who walks in. It moves with the object.
class BoxCollider final : public Component {
 public:
  using Kind = Collider::Kind;

  Kind kind() const { return kind_; }
  void setKind(Kind kind);
  const glm::vec3& centre() const { return centre_; }
  const glm::vec3& size() const { return size_; }
  /// In the object's own space.
  void setBox(const glm::vec3& centre, const glm::vec3& size);
  /// The upright box round it in the world.
  Bounds bounds() const;

 private:
  friend class Colliders;
  DESCRIBED(BoxCollider);
  void enabled() override;
  void disabled() override;
  void afterRead() { changed(); }
  Collider collider() const;
  void changed();

  Kind kind_ = Kind::Still;
  glm::vec3 centre_{0}, size_{1};
  ColliderId id_ = ColliderId::None;
  unsigned poseVersion_ = 0;
};

/// A component beside a zone, or beside a moving collider, that is told when the two meet and part.
class ZoneListener {
 public:
  virtual void entered(BoxCollider& other) = 0;
  virtual void left(BoxCollider& other) { (void)other; }

 protected:
  ~ZoneListener() = default;
};

/// The colliders of a scene: a part of it.
class Colliders {
 public:
  explicit Colliders(Scene& scene);

  /// Where everything is now.
  const CollisionWorld& world();

  struct Hit {
    BoxCollider* collider;
    float distance;
    glm::vec3 point;
  };
  /// What a ray meets, nearest first.
  std::vector<Hit> castAll(const Ray& ray, LayerMask layers = everyLayer);
  std::optional<Hit> cast(const Ray& ray, LayerMask layers = everyLayer);

  /// The bit of an object's layer. There are up to 32 layers, made as they are named.
  static LayerMask layer(std::string_view name);

 private:
  friend class BoxCollider;
  void follow(BoxCollider& collider);
  void tellCrossings();

  CollisionWorld world_;
  std::vector<BoxCollider*> still_, moving_;
  Subscription step_;
};

}  // namespace ladle
