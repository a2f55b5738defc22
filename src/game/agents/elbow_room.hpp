#pragma once
#include <vector>

#include <glm/vec3.hpp>

#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "kernel/describe.hpp"

namespace ladle {
class CollisionWorld;
class PathGrid;
}  // namespace ladle

namespace ladle::world {

/// Somebody on his feet, as others see him who want to pass.
struct Walker {
  glm::vec3 place{0};               // on his way
  glm::vec3 velocity{0}, dodge{0};  // he is seen so far beside it while he passes somebody

  /// How far off his way he must be to clear the other where they will be nearest. He keeps the side that he has begun
  /// on.
  glm::vec3 DodgeFor(const Walker& other, float room) const;
  /// A step towards that. Ways keep well clear of walls and furniture, so there is room beside them where two must
  /// pass, as in the doorway.
  void Dodge(const glm::vec3& wanted, const PathGrid& ground, const CollisionWorld& furniture, float delta);
};

/// Makes one of the staff, or a visitor, step aside for others like him. Guests make way for him by themselves. To the
/// rules he stays where he is: only what is seen of him moves.
class ElbowRoom final : public Component {
 public:
  /// All of the scene. They may be standing.
  static const std::vector<const ElbowRoom*>& AllOf(Scene& scene);

  const Walker& Self() const { return self_; }
  /// Between his middle and another's.
  float Room() const { return room_; }

 private:
  DESCRIBED(ElbowRoom);
  void enabled() override;
  void disabled() override;
  void lateUpdate() override;

  std::vector<Ref<Object>> seen_;  // what steps aside
  float room_ = 1.2f;

  const PathGrid* ground_ = nullptr;
  const CollisionWorld* furniture_ = nullptr;  // as fresh as the ground, whose scans bring it up to date
  Walker self_;
  std::vector<glm::vec3> homes_;  // of what is seen, below its parent
};

}  // namespace ladle::world
